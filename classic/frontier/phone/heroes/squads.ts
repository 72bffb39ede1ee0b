import { formationEffects, type FormationEffects } from '../../numbers/armies.ts';
import { separateFormations } from '../../numbers/preset-separation.ts';
import { BONDS, BRANCHES, BUILDINGS, HEROES } from '../../ground/vocabulary.ts';
import { PLACE_NEEDS } from '../../progression/formations/rules.ts';
import type { Shell } from '../kit/state.ts';

/** Squads, their bonuses and their editor. */
export interface SquadsScreen {
  /** The bonuses of a list of heroes; with the rules behind them when `teach` is set. */
  synergy(heroes: string[], teach?: boolean): string;
  /** Front and support rows; `cell` gives the markup of a place. */
  rankBoard(cell: (place: number) => string): string;
  /** What the next place in a squad needs. */
  nextSlot(): string;
  squads(): string;
  resolveSharedHeroes(): string;
  teamEditor(): string;
  bonds(): string;
  bondCard(bond: number): string;
  /** Faces in two rows. */
  miniRanks(heroes: string[]): string;
  /** A squad's faces: one row while it is short, else two. */
  faces(heroes: string[]): string;
  /** A face and a name. */
  mini(hero: string): string;
  editButton(army: number): string;
  /** Opens the editor on an army, with these heroes or its own. */
  editTeam(army: number, heroes?: string[]): void;
  /** The edited squad with this hero in the chosen place. */
  previewTeam(hero: string): string[];
  previewRank(effects: FormationEffects): number;
}

const FRONT = 2;
const MOST_SLOTS = 5;

const total = (bonuses: readonly { percent: number }[]): number =>
  bonuses.reduce((sum, { percent }) => sum + percent, 0);

export function squadsScreen(shell: Shell): SquadsScreen {
  const { t, n, state } = shell;

  const slots = () => shell.m.formationSize || 3;
  const owned = (hero: string) => shell.m.heroes[hero] > 0;
  const name = (hero: string) => shell.label(HEROES[hero]);
  const mini = (hero: string) => `${shell.art(hero)}<b>${name(hero)}</b>`;

  const faceRow = (heroes: string[]) =>
    heroes.length ? `<span class="vr-faces">${heroes.map((hero) => shell.art(hero)).join('')}</span>` : '';
  const miniRanks = (heroes: string[]) =>
    `<span class="vr-ranks">${faceRow(heroes.slice(0, FRONT))}${faceRow(heroes.slice(FRONT))}</span>`;

  const teaching = () =>
    shell.tiny(
      t(
        'Place les Gardes devant pour +6 % de protection chacun. En soutien, chaque héros Assaut ajoute 6 % de puissance et chaque héros Exploration ajoute 10 % de collecte. Réunis 2, 3, 4 ou 5 héros de la même branche pour un bonus supplémentaire de 10, 25, 35 ou 45 %.',
        'Place Guards up front for +6% protection each. In support, each Assault hero adds 6% power and each Exploration hero adds 10% gathering. Match 2, 3, 4 or 5 heroes in a branch for an extra 10, 25, 35 or 45%.',
      ),
    );

  const bondsHelp = () =>
    `<p>${t(
      'Réunis deux héros liés dans la même armée pour +12 % de puissance ou les trois pour +30 %. Ce bonus se cumule avec celui de leur branche.',
      'Deploy two bonded heroes together for +12% power or all three for +30%. This stacks with branch bonuses.',
    )}</p>`;

  function synergy(heroes: string[], teach = false): string {
    const effects = formationEffects(heroes);
    const power = t('puissance', 'power');
    const bonus = (title: string, percent: number, effect: string) =>
      `<span>${title} · <b>+${percent} %</b> ${effect}</span>`;
    const lines = [
      ...effects.bonds.map(({ index, percent }) => bonus(shell.label(BONDS[index]), percent, power)),
      ...effects.branches.map(({ branch, percent }) =>
        bonus(shell.label(BRANCHES[branch]), percent, t(BRANCHES[branch].effectFr, BRANCHES[branch].effectEn)),
      ),
    ];
    const places = [
      [effects.front, t('protection', 'protection')],
      [effects.attack, power],
      [effects.gather, t('collecte', 'gathering')],
    ].filter(([percent]) => percent);
    if (places.length) {
      const text = places.map(([percent, effect]) => `+${percent} % ${effect}`).join(' · ');
      lines.push(`<small>${t('Placement', 'Position')} · ${text}</small>`);
    }
    return (lines.length ? `<span class="vr-synergy">${lines.join('')}</span>` : '') + (teach ? teaching() : '');
  }

  function rankBoard(cell: (place: number) => string): string {
    const row = (title: string, hint: string, from: number, to: number) => {
      const cells = Array.from({ length: to - from }, (_, i) => cell(from + i));
      return `<div class="vr-rank"><p><b>${title}</b><small>${hint}</small></p>${cells.join('')}</div>`;
    };
    return `<div class="vr-board">
      ${row(t('Avant', 'Front'), t('Garde +6 %', 'Guard +6%'), 0, FRONT)}
      ${row(t('Soutien', 'Support'), t('Assaut +6 %<br>Exploration +10 %', 'Assault +6%<br>Exploration +10%'), FRONT, slots())}
    </div>`;
  }

  function nextSlot(): string {
    const size = slots();
    if (size >= MOST_SLOTS) return '';
    const { hq, command } = PLACE_NEEDS[size];
    const blocking = shell.m.buildings.hq < hq ? 'hq' : 'command';
    const needs = `${t('QG', 'HQ')} ${hq} · ${shell.label(BUILDINGS.command)} ${command}`;
    return shell.panel(`
      ${shell.tiny(`${t('Place supplémentaire', 'Extra hero slot')} · ${size + 1}`)}
      ${shell.row(needs, shell.button('building', t('Développer', 'Upgrade'), '', false, blocking))}
    `);
  }

  /** Proposes who stays where, when two armies list the same hero. */
  function resolveSharedHeroes(): string {
    const listed = shell.m.formations.flat();
    if (new Set(listed).size === listed.length) return '';
    const why = t(
      'Un héros partagé empêche deux armées de partir ensemble.',
      'Two armies sharing a hero cannot deploy together.',
    );
    const away = [...shell.operations(), ...shell.m.worldTeams].map(({ army }) => army);
    const split = separateFormations(shell.m, away);
    if (!split) return shell.tiny(`${why} ${t('Attends le retour des héros.', 'Wait for your heroes to return.')}`);
    return shell.panel(`
      <p>${why}</p>
      ${split.map((heroes, army) => shell.row(`<b>${shell.armyName(army)}</b>`, heroes.map(name).join(' · '))).join('')}
      ${shell.control('separate', t('Appliquer cette répartition', 'Apply this lineup'), false, '', 'vr-wide vr-blue')}
    `);
  }

  const editButton = (army: number) =>
    shell.button('editTeam', t('Composer cette armée', 'Edit this squad'), 'vr-wide', shell.occupied(army), army);

  function squads(): string {
    const { formation, formations, squad, power } = shell.m;
    const occupied = shell.occupied(formation);
    const tabs = formations.map((heroes, army) => {
      const active = army === formation;
      const label = `<b>${army + 1}</b> · ${heroes.length}/${slots()}`;
      return shell.control('formation', label, active, army, active ? 'on' : '');
    });
    const place = (i: number) =>
      squad[i]
        ? shell.button('selectHero', mini(squad[i]), 'vr-place', false, squad[i])
        : shell.button('editTeam', '＋', 'vr-place', occupied, formation, `aria-label="${t('Ajouter', 'Add')}"`);
    return `
      ${resolveSharedHeroes()}
      ${shell.panel(`
        ${shell.row(`<h3>${t('Escouades', 'Squads')}</h3>`, `<b>⚡ ${n(power)}</b>`)}
        <div class="vr-tabs">${tabs.join('')}</div>
        ${rankBoard(place)}
        ${editButton(formation)}
        ${synergy(squad, true)}
        ${
          occupied
            ? `<p class="vr-note">${t(
                'Cette escouade est en mission. Choisis une autre formation.',
                'This squad is deployed. Select another formation.',
              )}</p>`
            : ''
        }
      `)}
      ${nextSlot()}
    `;
  }

  function previewTeam(hero: string): string[] {
    const { ids, slot } = state.lineup!;
    const team = [...ids];
    const place = Math.min(slot, team.length);
    const old = team.indexOf(hero);
    if (old >= 0) {
      if (place === team.length) team.splice(old, 1);
      else team[old] = team[place];
    }
    // After a removal the free place lies one further than the list's end.
    team[place] = hero;
    return team.filter(Boolean);
  }

  const previewRank = (effects: FormationEffects) =>
    effects.front + effects.attack + effects.gather + total(effects.bonds) + total(effects.branches);

  /** Owned heroes, those first who would serve the chosen place best. */
  function candidates(): { hero: string; effects: FormationEffects }[] {
    return Object.keys(HEROES)
      .filter(owned)
      .map((hero) => ({ hero, effects: formationEffects(previewTeam(hero)) }))
      .sort(
        (a, b) =>
          Number(shell.deployed(a.hero)) - Number(shell.deployed(b.hero)) ||
          previewRank(b.effects) - previewRank(a.effects) ||
          shell.m.heroes[b.hero] - shell.m.heroes[a.hero],
      );
  }

  function candidateStatus(hero: string): string {
    const { ids, army } = state.lineup!;
    if (shell.deployed(hero)) return t('En mission', 'Deployed');
    if (ids.includes(hero)) return `${t('Place ', 'Slot ')}${ids.indexOf(hero) + 1}`;
    const others = shell.m.formations.flatMap((heroes, i) => (i !== army && heroes.includes(hero) ? [i + 1] : []));
    return others.length ? `${t('Armée ', 'Army ')}${others.join('/')}` : t('Libre', 'Free');
  }

  function candidate(hero: string, { bonds, branches }: FormationEffects): string {
    const { ids, slot, army, pending } = state.lineup!;
    const bond = bonds.length ? `<b class="vr-good">${t('Lien', 'Bond')} +${total(bonds)} %</b>` : '';
    const gains = branches.map(
      ({ branch, percent }) => `<small>${shell.label(BRANCHES[branch])} +${percent} %</small>`,
    );
    const label = `${shell.art(hero)}
      <span class="vr-flex"><b>${name(hero)}</b> · ${shell.level(shell.m.heroes[hero])}<small>${candidateStatus(hero)}</small></span>
      <span class="vr-bonus">${bond}${gains.join('')}</span>`;
    const off = shell.occupied(army) || !!pending || shell.deployed(hero);
    return shell.button('teamPick', label, `vr-candidate${ids[slot] === hero ? ' on' : ''}`, off, hero);
  }

  function teamEditor(): string {
    const { lineup } = state;
    if (!lineup) return '';
    const ranked = candidates();
    const effects = new Map(ranked.map((entry) => [entry.hero, entry.effects]));
    const card = (hero: string) => candidate(hero, effects.get(hero)!);
    return `
      ${shell.squadEditor.head(lineup)}
      ${shell.squadEditor.roster(lineup, [...effects.keys()], card)}
      ${nextSlot()}
      ${teaching()}
      ${bondsHelp()}
    `;
  }

  function bondCard(index: number): string {
    const bond = BONDS[index];
    const here = bond.heroes.filter(owned);
    const usable = here.filter((hero) => !shell.deployed(hero)).length;
    const shown = state.dialog === 'selectHero' ? state.hero : '';
    const member = (hero: string) => {
      const status = owned(hero) ? shell.stars(hero) : `<small>${t('À recruter', 'Not owned')}</small>`;
      return shell.button('relatedHero', mini(hero) + status, owned(hero) ? '' : 'missing', hero === shown, hero);
    };
    const build = `${t('Préparer une équipe', 'Build squad')} · ${usable === 3 ? '+30 %' : '+12 %'}`;
    return shell.panel(`
      ${shell.row(`<h3>${shell.label(bond)}</h3>`, `<b>${here.length} / 3</b>`)}
      <div class="vr-bond">${bond.heroes.map(member).join('')}</div>
      ${usable >= 2 ? shell.button('bondTeam', build, 'vr-wide', false, index) : ''}
    `);
  }

  function bonds(): string {
    const order = BONDS.map((bond, index) => ({ index, here: bond.heroes.filter(owned).length }));
    order.sort((a, b) => b.here - a.here);
    return bondsHelp() + order.map(({ index }) => bondCard(index)).join('');
  }

  return {
    synergy,
    rankBoard,
    nextSlot,
    squads,
    resolveSharedHeroes,
    teamEditor,
    bonds,
    bondCard,
    miniRanks,
    faces: (heroes) => (heroes.length > 3 ? miniRanks(heroes) : faceRow(heroes)),
    mini,
    editButton,
    editTeam(army, heroes = shell.m.formations[army]) {
      state.lineup = shell.squadEditor.start(army, [...heroes], state.dialog !== 'teamEditor');
      shell.open('teamEditor');
      shell.scrollTop();
    },
    previewTeam,
    previewRank,
  };
}
