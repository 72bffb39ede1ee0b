/*
 * Renders the headquarters defence dialogs as HTML strings from the private view in `phone.m`, and
 * turns taps into `garrison` commands. The overview links to the priority list and the stance
 * choice, and both lead back to it. Nothing here edits the garrison: a change shows once the phone
 * holds a new view. Editing buttons are disabled while `fixed` holds, but the tap handlers do not
 * test it again; `order` in the rules is what refuses edits during a siege.
 */
import './panel.css';
import type { SeatPrivate } from '../../engine/snapshots.ts';
import { HEROES } from '../../ground/vocabulary.ts';
import { armyName, deployed, squadSize } from '../../phone/kit/armies.ts';
import { art, heroName, unspoken } from '../../phone/kit/heroes.ts';
import { line } from '../../phone/kit/icons.ts';
import { button, go, panel, pair, row, title } from '../../phone/kit/markup.ts';
import { unavailable } from '../../phone/kit/orders.ts';
import type { Phone, Screens } from '../../phone/kit/phone.ts';
import { crop, howTo, rows, strip } from '../../phone/kit/pieces.ts';
import { desc, label, levelName, n, t } from '../../phone/kit/text.ts';
import { eraFor } from '../../progression/eras/rules.ts';
import { dressed } from '../../events/laurels/rules.ts';
import { SIEGE_SKILLS } from '../siege/tables.ts';
import { headings, names } from './panel.ts';
import { type StanceId, STANCES } from './tables.ts';

type Garrison = SeatPrivate['garrison'];

/** From this headquarters level on, heroes lead the soldiers at home. */
const LEADERSHIP = 4;
/** Heroes of the bench that the overview names. */
const NEXT = 3;

/**
 * The record type demands a symbol for every stance, so adding a stance to `StanceId` fails to
 * compile until it has one here.
 */
const SYMBOLS: Record<StanceId, string> = { balanced: '◇', shelter: '⬟', counter: '➤', reserve: '◆' };

/**
 * The hero needs an entry in `SIEGE_SKILLS`: the `!` only quiets the compiler, and a missing entry
 * would throw when `kind` is read.
 */
const kindWord = (hero: string): string =>
  ({ burst: t('Impact', 'Damage'), heal: t('Soin', 'Heal'), shield: t('Bouclier', 'Shield') })[
    SIEGE_SKILLS[hero]!.kind
  ];

/**
 * Two separate reasons close the controls: a siege on the headquarters, or orders being
 * unavailable on this phone. Only the first also brings up the notice from `lock`.
 */
const fixed = (phone: Phone): boolean => phone.m.garrison.locked || unavailable(phone);
const stanceName = (id: StanceId): string => `${SYMBOLS[id]} ${label(STANCES[id])}`;

/**
 * Deployment is tested first, so a favourite who is away reads as deployed although it keeps its
 * place in the priority list.
 */
function status(phone: Phone, hero: string): string {
  if (deployed(phone, hero)) return `<span class="gs-away">${t('En mission', 'Deployed')}</span>`;
  return phone.m.garrison.priority.includes(hero) ? t('Prioritaire', 'Preferred') : t('Automatique', 'Automatic');
}

/** `place` numbers the card; a full one tells what the hero's power does. */
function card(phone: Phone, hero: string, place = 0, full = false): string {
  const skill = SIEGE_SKILLS[hero]!;
  // Zero, the default, leaves the number out. Lists therefore pass their index plus one, so that
  // the first card reads "1.".
  const number = place ? `${place}. ` : '';
  const power = full ? `<small>${label(skill)} · ${desc(skill)}</small>` : '';
  return `<span class="gs-card">${unspoken(art(hero, '', dressed(phone.m, hero)))}<span>
    <b>${number}${heroName(hero)} · ${levelName(phone.m.heroes[hero] ?? 0)}</b>
    <small>${status(phone, hero)} · ${kindWord(hero)}</small>${power}</span></span>`;
}

/**
 * Gives an empty string when unlocked, so each dialog can put it in its markup without a
 * condition.
 */
const lock = ({ locked }: Garrison): string =>
  locked
    ? `<p class="vr-note danger">${t('Siège en cours. Tu pourras modifier les priorités et la posture après le combat. Les mouvements de tes armées restent pris en compte.', 'Siege in progress. Edit priorities and stance after the battle. Troop movements still affect your defense.')}</p>`
    : '';

/** Nobody marches on the city of a commander of the main front. */
const peace = ({ embedded }: Phone): string =>
  embedded
    ? `<p class="vr-note">${t('Dans le monde, personne n’assiège ta cité. Tes terres se défendent par les garnisons que tu y envoies.', 'In the world nobody besieges your city. Your lands are held by the garrisons that you send there.')}</p>`
    : '';

// The overview.

/** The fortress that attackers will stand before. */
const fortress = ({ m }: Phone): string =>
  crop(`siege-era-${eraFor(m.buildings.hq ?? 1)}`, [0.4, 0.04, 0.6, 0.46], [1, 1], 'gs-walls');

function strength(phone: Phone): string {
  const { m } = phone;
  const { power, parts } = m.garrison;
  // Below level 4 the heroes' share is left out of the strip rather than shown as zero, and a
  // missing headquarters counts as level 0. At exactly level 4 the entry appears.
  const heroes: [number, string][] =
    (m.buildings.hq ?? 0) >= LEADERSHIP ? [[parts.leadership, t('Héros', 'Heroes')]] : [];
  return `<section class="gs-hero">
    ${fortress(phone)}
    <div class="gs-power"><small>${t('Défense de départ', 'Starting defense')}</small><b>${n(power)}</b>
      <span>${n(m.available)} ${t('soldats sur place', 'troops at home')}</span></div>
    ${strip([parts.walls, 'Fortifications'], [parts.troops, t('Troupes', 'Troops')], ...heroes, [parts.allies, t('Renforts', 'Guards')])}
  </section>`;
}

/**
 * Shows the line-up as the engine worked it out, with absent heroes already passed over. The cards
 * are numbered by place in that line, which can differ from the place in the priority list.
 */
function onDuty(phone: Phone): string {
  const { active, bench } = phone.m.garrison;
  const none = t(
    'Tes fortifications et tes soldats peuvent tenir sans héros. Aucun pouvoir local ne sera déclenché.',
    'Walls and troops can hold without heroes. No local hero powers will trigger.',
  );
  // Built even for an empty bench, but placed in the panel only when somebody is on it. With a
  // bench of five, the first three are named.
  const next = `<p>${t('Prochains remplaçants', 'Next substitutes')} · <b>${bench.slice(0, NEXT).map(heroName).join(' · ')}</b></p>`;
  return panel(`
    ${title(t('Si une attaque arrive maintenant', 'If attacked now'), `${t('Défenseurs en poste', 'On duty')} · ${active.length}/${squadSize(phone)}`)}
    ${active.length ? rows(...active.map((hero, i) => card(phone, hero, i + 1, true))) : `<p>${none}</p>`}
    ${bench.length ? next : ''}
    ${go('gsHeroes', headings().gsHeroes)}
  `);
}

function preview(phone: Phone): string {
  const { m } = phone;
  // The index ties three things together: the army, its name and its entry in `after`. Filtering
  // or sorting the armies before this step would pair them with the wrong forecast.
  const line = (army: SeatPrivate['armies'][number], i: number) => {
    // A missing forecast becomes an empty list, which `names` turns into its "No heroes available"
    // text.
    const after = m.garrison.after[i] ?? [];
    const text = army.blocked ? t('Formation indisponible', 'Formation unavailable') : names(after);
    return row(`<b>${armyName(phone, i)}</b><br>${text}`);
  };
  return panel(`
    ${title(t('Prévision par armée', 'Preview by army'), t('Qui reste si je pars ?', 'Who stays if I leave?'))}
    ${rows(...m.armies.map(line))}
    <p class="vr-tiny">${t('Les héros agissent par leurs pouvoirs. La valeur de départ inclut les fortifications, les soldats sur place, leur commandement et les renforts stationnés. Les alliés en route comptent à leur arrivée.', 'Heroes contribute through their powers. Starting strength includes fortifications, local troops, their leadership and stationed guards. Incoming allies count on arrival.')}</p>
  `);
}

/**
 * Notices come before the two columns, so a player reads why editing is closed before reaching the
 * links. The stance is only displayed here; choosing one happens in its own dialog.
 */
function home(phone: Phone): string {
  const { garrison } = phone.m;
  const explanation = t(
    'Dès le QG 4, les héros en poste renforcent aussi tes soldats locaux. Ce bonus augmente avec le QG, le commandement et la tour. Il ne s’applique pas aux renforts alliés.',
    'From HQ 4, heroes on duty also strengthen local troops. This bonus grows with HQ, command and tower levels. Allied guards do not receive it.',
  );
  const stance = panel(`
    ${title(headings().gsStance, stanceName(garrison.stance))}
    <p>${desc(STANCES[garrison.stance])}</p>
    ${go('gsStance', t('Comparer les postures', 'Compare stances'))}
  `);
  return `${strength(phone)}${peace(phone)}${lock(garrison)}<p class="vr-tiny">${explanation}</p>${pair(
    onDuty(phone) + stance,
    go('prHomeGuard', t('Coopération du QG', 'HQ cooperation')) + preview(phone),
  )}`;
}

// Priorities.

function preferred(phone: Phone): string {
  const { priority } = phone.m.garrison;
  const disabled = fixed(phone);
  const line = (hero: string, i: number) => {
    const name = heroName(hero);
    // `end` switches off the arrow that would leave the list, a move that `order` refuses as well.
    // With three favourites the first cannot go up and the third cannot go down; a lone favourite
    // has both arrows off.
    const move = (action: string, sign: string, spoken: string, end: boolean) =>
      button(action, sign, { id: hero, disabled: disabled || end, spoken: `${spoken}${name}` });
    return `<div class="gs-choice">${card(phone, hero, i + 1)}<div>
      ${move('gsUp', '↑', t('Monter ', 'Move up '), i === 0)}
      ${move('gsDown', '↓', t('Descendre ', 'Move down '), i === priority.length - 1)}
      ${button('gsRemove', t('Retirer', 'Remove'), { id: hero, disabled, about: name })}
    </div></div>`;
  };
  const restore = t('Revenir au choix automatique', 'Restore automatic selection');
  const none = t(
    'Sélection automatique. Ajoute un héros ci-dessous pour le choisir en premier.',
    'Automatic selection. Add a hero below to give them first priority.',
  );
  // The clear button must carry the id `all`, because `command` rejects a `clear` with anything
  // else. It is left out when the list is empty, where there would be nothing to clear.
  return panel(`
    ${title(t('Liste privée', 'Private list'), `${headings().gsHeroes} · ${priority.length}/${squadSize(phone)}`)}
    ${priority.length ? rows(...priority.map(line)) + button('gsClear', restore, { id: 'all', look: 'vr-wide', disabled }) : `<p>${none}</p>`}
  `);
}

/**
 * Lists the owned heroes who are not yet favourites, including those who are deployed: being away
 * does not stop a hero from being preferred.
 */
function recruits(phone: Phone): string {
  const { m } = phone;
  const { priority } = m.garrison;
  // Mirrors the rule in `order`, which refuses an addition once the list has reached the size
  // limit. The cards stay visible but disabled, and the heading says to remove a favourite first.
  const full = priority.length >= squadSize(phone);
  // Sorted by level alone, with ties in catalogue order, whereas the automatic line-up also weighs
  // stars and skills. With equal skills, a level 5 hero without stars stands above a level 4 hero
  // with three stars here, yet ranks 5 against 10 there.
  const others = Object.keys(HEROES)
    .filter((hero) => (m.heroes[hero] ?? 0) > 0 && !priority.includes(hero))
    .sort((a, b) => m.heroes[b]! - m.heroes[a]!);
  if (!others.length) return '';
  const add = (hero: string) =>
    button('gsAdd', `${card(phone, hero)}${line('add')}`, {
      id: hero,
      look: 'vr-wide vr-open gs-add',
      disabled: full || fixed(phone),
    });
  const heading = full
    ? t('Retire un favori pour en ajouter un autre', 'Remove a favorite to make room')
    : t('Ajouter à la liste', 'Add to priority list');
  return panel(`
    ${title(t('Recrues disponibles', 'Your recruits'), heading)}
    <div class="vr-links">${others.map(add).join('')}</div>
  `);
}

const back = (): string => go('gsHome', headings().gsHome);

function heroes(phone: Phone): string {
  const { garrison } = phone.m;
  // This is the line that would fight at present, so a favourite who is away is missing from it
  // while still standing in the list beside it.
  const now = panel(`
    ${title(t('En poste maintenant', 'On duty now'), names(garrison.active))}
    <div class="vr-squad">${garrison.active.map((hero) => art(hero)).join('')}</div>
  `);
  const rules = howTo(
    t(
      'Les héros libres sont pris dans l’ordre de ta liste. Les places restantes suivent tes formations, puis le reste de ta collection selon le niveau, les étoiles et les compétences.',
      'Free heroes are picked in your chosen order. Empty slots use your formations first, then other recruits ranked by level, stars and skills.',
    ),
    t(
      'Un favori peut toujours partir. Son remplaçant lui rend sa place dès son retour. Les pouvoirs automatiques suivent l’ordre des défenseurs, en alternance avec les renforts.',
      'Favorites can still deploy and reclaim their place on return. Automatic powers follow defender order, alternating with guards.',
    ),
  );
  return lock(garrison) + pair(preferred(phone) + now, recruits(phone)) + rules + back();
}

// Stances.

function stances(phone: Phone): string {
  const { garrison } = phone.m;
  const { parts, power, stance } = garrison;
  // The share of the starting defence that does not come from allied guards: with 300 of 1200 from
  // allies it is 75%. `Math.max` keeps a power of zero from dividing by zero and gives 100%.
  // During a siege `modifier` works from the fighters still present, so the share there can move
  // away from this figure.
  const local = Math.round((1 - parts.allies / Math.max(1, power)) * 100);
  // The current stance stays tappable but is marked as pressed; `gsChoose` ignores a tap on it.
  const choose = (id: StanceId) =>
    button(
      'gsChoose',
      `<b>${stanceName(id)}</b><span>${desc(STANCES[id])}</span><i>${id === stance ? '✓ Active' : t('Adopter cette posture', 'Use this stance')}</i>`,
      { id, look: 'vr-wide gs-stance', pressed: id === stance, disabled: fixed(phone) },
    );
  return `${lock(garrison)}
    ${title(t('Réglage gratuit', 'Free choice'), t('Active dès le prochain siège', 'Applies at the next siege'))}
    <div class="gs-stances">${(Object.keys(STANCES) as StanceId[]).map(choose).join('')}</div>
    ${panel(`<p><b>${t('Part locale actuelle', 'Current local share')} · ${local} %</b></p>`)}
    ${howTo(t('La posture reste privée jusqu’au contact. Elle modifie uniquement les volées, sans changer les pouvoirs ni les PV de départ. Son effet diminue avec la part des renforts.', 'Your stance stays private until contact. It only affects volleys. Powers and initial HP stay unchanged. Reinforcements dilute its effect.'), t('Avec une part de 50 %, un bonus de 18 % devient 9 % avant arrondi et plafonds.', 'At a 50% share, an 18% bonus becomes 9% before rounding and caps.'))}
    ${back()}`;
}

/**
 * The keys must match the names that `go` and `launch` are given, and those in `headings`.
 */
export const dialogs: Screens['dialogs'] = { gsHome: home, gsHeroes: heroes, gsStance: stances };

/**
 * The ids come from the buttons above, and each message has the shape that `command` reads: type,
 * op and id.
 */
export const taps: Screens['taps'] = {
  gsUp: (phone, id) => phone.send({ type: 'garrison', op: 'up', id }),
  gsDown: (phone, id) => phone.send({ type: 'garrison', op: 'down', id }),
  gsRemove: (phone, id) => phone.send({ type: 'garrison', op: 'remove', id }),
  gsAdd: (phone, id) => phone.send({ type: 'garrison', op: 'add', id }),
  gsClear: (phone, id) => phone.send({ type: 'garrison', op: 'clear', id }),
  gsChoose(phone, id) {
    // `order` would refuse the stance already in force, so that tap is dropped before it costs a
    // message.
    if (id !== phone.m.garrison.stance) phone.send({ type: 'garrison', op: 'stance', id });
  },
};
