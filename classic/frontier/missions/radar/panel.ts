import type { PanelContext } from '../../phone/kit/context.ts';
import { banner, picture, rows } from '../../phone/kit/pieces.ts';
import { sectorName } from '../../ground/geography.ts';
import { BRANCHES, HEROES } from '../../ground/vocabulary.ts';
import { firstFreeArmy, own } from '../../phone/kit/display.ts';
import type { GoalPieces } from '../journal/goal-panel.ts';
import { type RadarBoard, type RadarSignal, reward } from './rules.ts';
import { CLUES, SEASON_MARGIN, SIGNALS, type SignalOption, type SignalReward, TROOPS_PER_RANK } from './tables.ts';

type Mission = RadarBoard['active'][number];

/** Incidents around the home that an army can answer; the journal shows this page as one of its dialogs. */
export function radarPhone(ui: PanelContext, pieces: GoalPieces) {
  const { t } = ui;
  /** The army that would answer; −1 until the page has shown. */
  let army = -1;

  const signalTitle = ({ kind }: RadarSignal): string => ui.label(SIGNALS[kind]);
  const sector = (tile: number): string => sectorName(tile, ui.v.w);

  /** Hero branches of an army. */
  const branchesOf = (index: number): string[] =>
    ui.m.armies[index].squad.map((hero) => own(HEROES, hero)?.branch ?? '');

  const gains = (loot: SignalReward): string =>
    pieces.loot(loot, loot.xp ? `<b>+${loot.xp} XP ${t('par héros', 'per hero')}</b>` : '');

  function antenna(): string {
    return ui.panel(`
      <h3>${t('Antenne hors ligne', 'Antenna offline')}</h3>
      <p>${t(
        'Construis le radar pour repérer des signaux privés sur la carte. Résous trois incidents pour localiser un observatoire perdu.',
        'Build the radar to find private signals on the map. Solve three incidents to locate a lost observatory.',
      )}</p>
      ${ui.button('msGo', t('Construire le radar', 'Build radar'), 'vr-go vr-wide', false, 'radar')}
    `);
  }

  const clues = ({ clues: found, left }: RadarBoard): string =>
    ui.panel(`
      ${ui.row(`<b>${t('Indices', 'Clues')} · ${found}/${CLUES}</b>`, `<span class="vr-gold">${ui.clock(left)}</span>`)}
      ${ui.meter(found / CLUES)}
      ${ui.tiny(
        t(
          'Trois indices révèlent un observatoire. Les autres signaux changent toutes les quatre minutes. Une mission en cours se poursuit.',
          'Three clues reveal an observatory. Other signals change every four minutes. Active missions continue.',
        ),
      )}
    `);

  function chooser(): string {
    const choice = ({ army: index }: { army: number }) =>
      ui.button(
        'msSignalArmy',
        `<b>${ui.armyName(index)}</b><small>${ui.sortie.formation(index)}</small>`,
        '',
        false,
        index,
        `aria-pressed="${index === army}"`,
      );
    return ui.panel(`
      <h3>${t('Choisis ton équipe', 'Choose a team')}</h3>
      <div class="vr-three">${ui.m.armies.map(choice).join('')}</div>
      <div class="vr-squad">${ui.m.armies[army].squad.map((hero) => ui.art(hero)).join('')}</div>
      ${ui.tiny(
        t(
          'Une branche assortie ajoute 35 % de ressources et d’expérience, puis 4 XP par héros. Les billets sont fixes. Sur place, tu peux changer d’objectif une fois.',
          'A matching branch adds 35% resources and experience, then 4 XP per hero. Tickets are fixed. On site, you may switch objectives once.',
        ),
      )}
    `);
  }

  /** Why the chosen army cannot answer a signal. */
  function obstacle(need: number): string {
    if (ui.m.armies[army].blocked) return t('Armée occupée', 'Army busy');
    if (ui.m.available < need) return t('Effectif insuffisant', 'Too few troops');
    return ui.v.left < SEASON_MARGIN ? t('Fin de saison', 'Season ending') : '';
  }

  function offerAction({ id, rank }: RadarSignal, choice: number): string {
    const need = rank * TROOPS_PER_RANK;
    const reason = obstacle(need);
    const text = reason || `${t('Envoyer', 'Send')} · ${need}`;
    return ui.control('msSignal', text, reason !== '', `${id}|${choice}`, 'vr-blue vr-wide');
  }

  function missionAction(mission: Mission, choice: number): string {
    if (mission.choice === choice) return `<b class="vr-good">✓ ${t('Ordre retenu', 'Current order')}</b>`;
    if (mission.kindOfMarch !== 'survey' || mission.changed) return '';
    return ui.control(
      'msRedirect',
      t('Changer d’objectif', 'Switch objective'),
      false,
      `${mission.id}|${choice}`,
      'vr-wide',
    );
  }

  function signalCard(signal: RadarSignal, mission?: Mission): string {
    const { kind, rank, tile } = signal;
    const branches = branchesOf(mission?.army ?? army);
    const option = (order: SignalOption, choice: number) => {
      const match = branches.includes(order.branch);
      return `
        <div class="ms-order">
          ${ui.row(`<b>${ui.label(order)}</b>`, `<small${match ? ' class="vr-good"' : ''}>${ui.label(BRANCHES[order.branch])}${match ? ' ✓' : ''}</small>`)}
          ${gains(reward({ kind, rank, choice }, branches))}
          ${mission ? missionAction(mission, choice) : offerAction(signal, choice)}
        </div>
      `;
    };
    const underway = ({ army: index, kindOfMarch, end }: Mission) => {
      const state = kindOfMarch === 'signal' ? t('Arrivée', 'Arrival') : t('Sur place', 'On site');
      return ui.row(
        `<b>${ui.armyName(index)} · ${state}</b>`,
        `<span class="vr-gold">${ui.clock(end - ui.v.time)}</span>`,
      );
    };
    return `
      ${banner(picture('signals', 3, 2, kind), `<div>${ui.title(`${'◆'.repeat(rank)} · ${sector(tile)}`, signalTitle(signal))}</div>`)}
      ${ui.panel(`
        ${ui.row(t(SIGNALS[kind].story, SIGNALS[kind].storyEn), ui.button('msSignalMap', `${sector(tile)} ›`, '', false, tile))}
        ${mission ? underway(mission) : ''}
        ${SIGNALS[kind].options.map(option).join('')}
      `)}
    `;
  }

  function transmissions({ cleared, recent }: RadarBoard): string {
    const results = recent.map(({ kind, choice, loot }) =>
      ui.row(ui.label(SIGNALS[kind].options[choice]), `<span>${gains(loot)}</span>`),
    );
    return ui.panel(`
      <h3>${t('Dernières transmissions', 'Recent transmissions')}</h3>
      ${rows(ui.row(t('Signaux résolus', 'Signals resolved'), `<b>${ui.n(cleared)}</b>`), ...results)}
    `);
  }

  const order = (type: 'signal' | 'redirect', key: string): void => {
    const [id, choice] = key.split('|');
    ui.send({ type, id, army, choice: Number(choice) });
  };

  return {
    page(): string {
      if (!ui.m.buildings.radar) return antenna();
      if (army < 0) army = firstFreeArmy(ui);
      const board = ui.m.radarBoard;
      return `
        ${clues(board)}
        ${board.active.map((mission) => signalCard(mission, mission)).join('')}
        ${board.offers.length ? chooser() : ''}
        ${board.offers.map((offer) => signalCard(offer)).join('')}
        ${transmissions(board)}
      `;
    },
    click(action: string, id: string): boolean {
      switch (action) {
        case 'msSignalArmy':
          army = Number(id);
          return true;
        case 'msSignalMap':
          ui.focusMap(Number(id));
          return true;
        case 'msSignal':
          order('signal', id);
          return true;
        case 'msRedirect':
          order('redirect', id);
          return true;
        default:
          return false;
      }
    },
    reset() {
      army = -1;
    },
  };
}
