/*
 * Builds the markup of the squad screens: the panel with army tabs and places, the editor that
 * proposes heroes for one place, and the bond cards. A squad is a plain list of hero ids whose
 * index is the place, with the first two in front and the rest in support. The editor works on a
 * draft in `phone.chosen.heroes.lineup`, which `editTeam` sets before it opens the dialog. The
 * helpers that rank and draw candidates assume that this draft exists, so `teamEditor` returns
 * early without one. Buttons carry only an action name and an id, and their handling lies
 * elsewhere.
 */
import { owns, teamOf } from '../../ground/lookups.ts';
import { BONDS, BRANCHES, BUILDINGS, HEROES } from '../../ground/vocabulary.ts';
import { formationEffects, type FormationEffects, PLACE_PERCENT } from '../../numbers/armies.ts';
import { separateFormations } from '../../numbers/preset-separation.ts';
import { PLACE_NEEDS } from '../../progression/formations/rules.ts';
import { head, roster, start } from '../../progression/formations/screens.ts';
import { BOND_PERCENT } from '../../progression/paragons/tables.ts';
import { armyName, deployed, occupied, operations } from '../kit/armies.ts';
import { art, stars, unspoken } from '../kit/heroes.ts';
import { line } from '../kit/icons.ts';
import { button, panel, row, tiny } from '../kit/markup.ts';
import { openDialog, scrollTop } from '../kit/navigation.ts';
import { control } from '../kit/orders.ts';
import type { Phone } from '../kit/phone.ts';
import { label, levelName, n, t } from '../kit/text.ts';
import { synergy, teaching } from './synergy.ts';

const FRONT = 2;
/**
 * `nextSlot` stops at this size before it reads PLACE_NEEDS, so a higher limit also takes an entry
 * there for each size below it.
 */
const MOST_SLOTS = 5;

const total = (bonuses: readonly { percent: number }[]): number =>
  bonuses.reduce((sum, { percent }) => sum + percent, 0);

/**
 * A size of 0 or none counts as three places.
 */
const slots = (phone: Phone) => phone.m.formationSize || 3;
const owned = (phone: Phone, hero: string) => owns(phone.m, hero);
const name = (hero: string) => label(HEROES[hero]);
/** A face and a name. */
const mini = (hero: string): string => `${unspoken(art(hero))}<b>${name(hero)}</b>`;

const faceRow = (heroes: string[]) =>
  heroes.length ? `<span class="vr-faces">${heroes.map((hero) => art(hero)).join('')}</span>` : '';
/** Faces in two rows. */
const miniRanks = (heroes: string[]): string =>
  `<span class="he-ranks">${faceRow(heroes.slice(0, FRONT))}${faceRow(heroes.slice(FRONT))}</span>`;

const bondsHelp = () =>
  `<p>${t(
    `Réunis deux héros liés dans la même armée pour +${BOND_PERCENT.two} % de puissance ou les trois pour +${BOND_PERCENT.three} %. Ce bonus se cumule avec celui de leur branche.`,
    `Deploy two bonded heroes together for +${BOND_PERCENT.two}% power or all three for +${BOND_PERCENT.three}%. This stacks with branch bonuses.`,
  )}</p>`;

/** Front and support rows; `cell` gives the markup of a place. */
function rankBoard(phone: Phone, cell: (place: number) => string): string {
  // `from` is included and `to` is not. With three slots the front draws places 0 and 1, and
  // support draws 3 - 2 = 1 cell, place 2. This local `row` hides the imported one inside the
  // board.
  const row = (title: string, hint: string, from: number, to: number) => {
    const cells = Array.from({ length: to - from }, (_, i) => cell(from + i));
    return `<div class="he-rank"><p><b>${title}</b><small>${hint}</small></p>${cells.join('')}</div>`;
  };
  const { guard, assault, scout } = PLACE_PERCENT;
  return `<div class="he-board">
    ${row(t('Avant', 'Front'), t(`Garde +${guard} %`, `Guard +${guard}%`), 0, FRONT)}
    ${row(t('Soutien', 'Support'), t(`Assaut +${assault} %<br>Exploration +${scout} %`, `Assault +${assault}%<br>Exploration +${scout}%`), FRONT, slots(phone))}
  </div>`;
}

/** What the next place in a squad needs. */
function nextSlot(phone: Phone): string {
  const size = slots(phone);
  if (size >= MOST_SLOTS) return '';
  // The table is read by the present size, not by the place to be won: with 3 slots, entry 3 holds
  // the levels for place 4.
  const { hq, command } = PLACE_NEEDS[size]!;
  // While hq is too low the button leads there, even if command is too low as well; command comes
  // up once hq has reached its level.
  const blocking = phone.m.buildings.hq < hq ? 'hq' : 'command';
  const needs = `${t('QG', 'HQ')} ${hq} · ${label(BUILDINGS.command)} ${command}`;
  return panel(`
    ${tiny(`${t('Place supplémentaire', 'Extra hero slot')} · ${size + 1}`)}
    ${row(needs, button('building', t('Développer', 'Upgrade'), { id: blocking }))}
  `);
}

/** Proposes who stays where, when two armies list the same hero. */
export function resolveSharedHeroes(phone: Phone): string {
  // A set drops repeated ids, so a shorter set means a shared hero: [a, b] and [b, c] list four
  // entries but three different heroes, and the panel appears.
  const listed = phone.m.formations.flat();
  if (new Set(listed).size === listed.length) return '';
  const why = t(
    'Un héros partagé empêche deux armées de partir ensemble.',
    'Two armies sharing a hero cannot deploy together.',
  );
  // Armies on a march, in a lane battle or on a world detachment count as away. The proposal has
  // to respect them, and when none comes back the player is told to wait instead.
  const away = [...operations(phone), ...phone.m.worldTeams].map(({ army }) => army);
  const split = separateFormations(phone.m, away);
  if (!split) return tiny(`${why} ${t('Attends le retour des héros.', 'Wait for your heroes to return.')}`);
  return panel(`
    <p>${why}</p>
    ${split.map((heroes, army) => row(`<b>${armyName(phone, army)}</b>`, heroes.map(name).join(' · '))).join('')}
    ${control(phone, 'separate', t('Appliquer cette répartition', 'Apply this lineup'), { look: 'vr-wide vr-blue' })}
  `);
}

export const editButton = (phone: Phone, army: number): string =>
  button('editTeam', t('Composer cette armée', 'Edit this squad'), {
    id: army,
    look: 'vr-wide',
    disabled: occupied(phone, army),
  });

export function squads(phone: Phone): string {
  const { formation, formations, squad, power } = phone.m;
  // A boolean despite its name: it disables the empty places and brings up the note under the
  // board.
  const occupiedText = occupied(phone, formation);
  const tabs = formations.map((heroes, army) => {
    const active = army === formation;
    const label = `<b>${army + 1}</b> · ${heroes.length}/${slots(phone)}`;
    return control(phone, 'formation', label, { id: army, look: active ? 'on' : '', disabled: active });
  });
  // A filled place leads to its hero even while the squad is out. An empty one leads to the
  // editor, which is barred until the squad is back.
  const place = (i: number) =>
    squad[i]
      ? button('selectHero', mini(squad[i]), { id: squad[i], look: 'he-place' })
      : button('editTeam', line('add'), {
          id: formation,
          look: 'he-place',
          disabled: occupiedText,
          spoken: `${t('Ajouter', 'Add')} · ${i + 1}`,
        });
  return `
    ${resolveSharedHeroes(phone)}
    ${panel(`
      ${row(`<h3>${t('Escouades', 'Squads')}</h3>`, `<b>⚡ ${n(power)}</b>`)}
      <div class="vr-tabs">${tabs.join('')}</div>
      ${rankBoard(phone, place)}
      ${editButton(phone, formation)}
      ${synergy(squad, true)}
      ${
        occupiedText
          ? `<p class="vr-note">${t(
              'Cette escouade est en mission. Choisis une autre formation.',
              'This squad is deployed. Select another formation.',
            )}</p>`
          : ''
      }
    `)}
    ${nextSlot(phone)}
  `;
}

/** The edited squad with this hero in the chosen place. */
export function previewTeam(phone: Phone, hero: string): string[] {
  const { lineup } = phone.chosen.heroes;
  const { ids, slot } = lineup!;
  // The copy keeps the draft intact, since `candidates` tries out every owned hero against the
  // same list.
  const team = [...ids];
  // A slot past the end is pulled back to the first free place, so no gap arises: slot 4 in a
  // squad of two becomes place 2.
  const place = Math.min(slot, team.length);
  const old = team.indexOf(hero);
  if (old >= 0) {
    // A hero already in the squad must leave the old place, or would stand there twice. On a free
    // place the hero is taken out and added at the end; on a filled one the two trade places. From
    // [a, b, c], putting a in place 1 gives [b, a, c], and in place 3 gives [b, c, a].
    if (place === team.length) team.splice(old, 1);
    else team[old] = team[place]!;
  }
  // After a removal the free place lies one further than the list's end.
  team[place] = hero;
  // Closes the hole that a removal leaves: [b, c, hole, a] becomes [b, c, a].
  return team.filter(Boolean);
}

/**
 * A plain sum in which a percent of protection, power or gathering weighs the same: 10 in front
 * plus a bond of 15 ranks as 25. It serves for sorting only and is not shown.
 */
const previewRank = (effects: FormationEffects): number =>
  effects.front + effects.attack + effects.gather + total(effects.bonds) + total(effects.branches);

/** Owned heroes, those first who would serve the chosen place best. */
function candidates(phone: Phone): { hero: string; effects: FormationEffects }[] {
  // Heroes in the field sink to the end however well they fit, because they cannot be picked. The
  // others follow by the summed bonuses of the whole resulting squad, and equal sums by the higher
  // hero level.
  return Object.keys(HEROES)
    .filter((hero) => owned(phone, hero))
    .map((hero) => ({ hero, effects: formationEffects(previewTeam(phone, hero)) }))
    .sort(
      (a, b) =>
        Number(deployed(phone, a.hero)) - Number(deployed(phone, b.hero)) ||
        previewRank(b.effects) - previewRank(a.effects) ||
        phone.m.heroes[b.hero]! - phone.m.heroes[a.hero]!,
    );
}

function candidateStatus(phone: Phone, hero: string): string {
  const { lineup } = phone.chosen.heroes;
  const { ids, army } = lineup!;
  // The first match wins: being in the field hides the place in this draft, and that hides
  // membership of other armies.
  if (deployed(phone, hero)) return t('En mission', 'Deployed');
  if (ids.includes(hero)) return `${t('Place ', 'Slot ')}${ids.indexOf(hero) + 1}`;
  // Armies count from 0 but are shown from 1. While army 0 is edited, a hero listed in armies 1
  // and 2 reads "Army 2/3".
  const others = phone.m.formations.flatMap((heroes, i) => (i !== army && heroes.includes(hero) ? [i + 1] : []));
  return others.length ? `${t('Armée ', 'Army ')}${others.join('/')}` : t('Libre', 'Free');
}

function candidate(phone: Phone, hero: string, { bonds, branches }: FormationEffects): string {
  const { lineup } = phone.chosen.heroes;
  const { ids, slot, army, pending } = lineup!;
  const bond = bonds.length ? `<b class="vr-good">${t('Lien', 'Bond')} +${total(bonds)} %</b>` : '';
  const gains = branches.map(({ branch, percent }) => `<small>${label(BRANCHES[branch])} +${percent} %</small>`);
  const text = `${unspoken(art(hero))}
    <span class="vr-flex"><b>${name(hero)}</b> · ${levelName(phone.m.heroes[hero]!)}<small>${candidateStatus(phone, hero)}</small></span>
    <span class="he-bonus">${bond}${gains.join('')}</span>`;
  // Picking is barred for the whole list while the army is out or the draft has something pending,
  // and for a single hero who is in the field.
  const off = occupied(phone, army) || !!pending || deployed(phone, hero);
  return button('teamPick', text, { id: hero, look: `he-candidate${ids[slot] === hero ? ' on' : ''}`, disabled: off });
}

export function teamEditor(phone: Phone): string {
  const { lineup } = phone.chosen.heroes;
  if (!lineup) return '';
  const ranked = candidates(phone);
  // The map keeps the order of insertion, so its keys are the ranking, and each card reuses the
  // effects computed for the sort. `card` relies on its hero being in this map.
  const effects = new Map(ranked.map((entry) => [entry.hero, entry.effects]));
  const card = (hero: string) => candidate(phone, hero, effects.get(hero)!);
  return `
    ${head(phone, lineup)}
    ${roster(phone, lineup, [...effects.keys()], card)}
    ${nextSlot(phone)}
    ${teaching()}
    ${bondsHelp()}
  `;
}

export function bondCard(phone: Phone, index: number): string {
  const bond = BONDS[index]!;
  const here = bond.heroes.filter((hero) => owned(phone, hero));
  // Owned heroes count for the heading, but only those not in the field count for the button. With
  // three owned and one away it reads 3 / 3 and offers the bonus for two.
  const usable = here.filter((hero) => !deployed(phone, hero)).length;
  // In a hero's own dialog, that hero's button is disabled, as it would lead to the same page.
  const shown = phone.dialog === 'selectHero' ? phone.hero : '';
  const member = (hero: string) => {
    const status = owned(phone, hero) ? stars(phone, hero) : `<small>${t('À recruter', 'Not owned')}</small>`;
    return button('relatedHero', mini(hero) + status, {
      id: hero,
      look: owned(phone, hero) ? '' : 'missing',
      disabled: hero === shown,
    });
  };
  const build = `${t('Préparer une équipe', 'Build squad')} · +${usable === 3 ? BOND_PERCENT.three : BOND_PERCENT.two} %`;
  return panel(`
    ${row(`<h3>${label(bond)}</h3>`, `<b>${here.length} / 3</b>`)}
    <div class="he-bond">${bond.heroes.map(member).join('')}</div>
    ${usable >= 2 ? button('bondTeam', build, { id: index, look: 'vr-wide', about: label(bond) }) : ''}
  `);
}

export function bonds(phone: Phone): string {
  // The index is noted before sorting because `bondCard` and its button address a bond by its
  // position in BONDS. Bonds with equally many owned heroes keep their table order.
  const order = BONDS.map((bond, index) => ({ index, here: bond.heroes.filter((hero) => owned(phone, hero)).length }));
  order.sort((a, b) => b.here - a.here);
  return bondsHelp() + order.map(({ index }) => bondCard(phone, index)).join('');
}

/** A squad's faces: one row while it is short, else two. */
export const faces = (heroes: string[]): string => (heroes.length > 3 ? miniRanks(heroes) : faceRow(heroes));

/** Opens the editor on an army, with these heroes or its own. */
export function editTeam(phone: Phone, army: number, heroes: string[] = teamOf(phone.m, army)): void {
  // The list is copied so that the draft shares no array with the caller. The last argument is
  // read before `openDialog` runs and so tells whether the editor was not open until now.
  phone.chosen.heroes.lineup = start(phone, army, [...heroes], phone.dialog !== 'teamEditor');
  openDialog(phone, 'teamEditor');
  scrollTop(phone);
}
