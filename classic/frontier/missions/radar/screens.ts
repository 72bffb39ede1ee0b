/*
 * Draws the radar dialog and turns its taps into orders. The page shows an offline notice without
 * a radar; otherwise it lists clues, missions under way, the team chooser, open offers and past
 * results. The chosen army lives in `phone.chosen.radar`, and both the reward previews and the
 * send buttons depend on it. Buttons pack a signal id and a choice into one string, which the tap
 * handlers split again before sending.
 */
import { inEnglish, spelled } from '../../../../shared/typography.ts';
import { sectorName } from '../../ground/geography.ts';
import { BRANCHES, HEROES } from '../../ground/vocabulary.ts';
import { armyName, firstFreeArmy } from '../../phone/kit/armies.ts';
import { art } from '../../phone/kit/heroes.ts';
import { own } from '../../phone/kit/lookups.ts';
import { button, meter, panel, row, tiny, title } from '../../phone/kit/markup.ts';
import { showSector } from '../../phone/kit/navigation.ts';
import { control } from '../../phone/kit/orders.ts';
import type { Phone, Screens } from '../../phone/kit/phone.ts';
import { banner, picture, rows } from '../../phone/kit/pieces.ts';
import { clock, label, n, t } from '../../phone/kit/text.ts';
import { loot } from '../journal/goal-panel.ts';
import { type RadarBoard, type RadarSignal, reward } from './rules.ts';
import {
  CLUES,
  MATCH,
  PERIOD,
  SEASON_MARGIN,
  type SignalOption,
  type SignalReward,
  SIGNALS,
  TROOPS_PER_RANK,
} from './tables.ts';

type Mission = RadarBoard['active'][number];

const signalTitle = ({ kind }: RadarSignal): string => label(SIGNALS[kind]);
const sector = (phone: Phone, tile: number): string => sectorName(tile, phone.v.w);

/** Hero branches of an army. */
const branchesOf = (phone: Phone, index: number): string[] =>
  phone.m.armies[index]!.squad.map((hero) => own(HEROES, hero)?.branch ?? '');

/**
 * XP is passed apart from the stocks because it goes to each hero; the text is left out when there
 * is none.
 */
const gains = (lootText: SignalReward): string =>
  loot(lootText, lootText.xp ? `<b>+${lootText.xp} XP ${t('par héros', 'per hero')}</b>` : '');

function antenna(): string {
  return panel(`
    <h3>${t('Antenne hors ligne', 'Antenna offline')}</h3>
    <p>${t(
      'Construis le radar pour repérer des signaux privés sur la carte. Résous trois incidents pour localiser un observatoire perdu.',
      'Build the radar to find private signals on the map. Solve three incidents to locate a lost observatory.',
    )}</p>
    ${button('msGo', t('Construire le radar', 'Build radar'), { id: 'radar', look: 'vr-go vr-wide' })}
  `);
}

/**
 * The clock counts down to the next ordinary board, not to the observatory, which stays on offer
 * until it is resolved.
 */
const clues = ({ clues: found, left }: RadarBoard): string =>
  panel(`
    ${row(`<b>${t('Indices', 'Clues')} · ${found}/${CLUES}</b>`, `<span class="vr-gold">${clock(left)}</span>`)}
    ${meter(found / CLUES)}
    ${tiny(
      t(
        `Trois indices révèlent un observatoire. Les autres signaux changent toutes les ${spelled(PERIOD / 60)} minutes. Une mission en cours se poursuit.`,
        `Three clues reveal an observatory. Other signals change every ${inEnglish(PERIOD / 60)} minutes. Active missions continue.`,
      ),
    )}
  `);

/**
 * Needs a chosen army of 0 or more, since −1 would find no squad; `page` sees to that before
 * calling it. Busy armies are marked but can still be picked, and `obstacle` then explains why
 * they cannot go.
 */
function chooser(phone: Phone): string {
  const choice = ({ army: index, blocked }: { army: number; blocked: boolean }) =>
    button('msSignalArmy', `<b>${armyName(phone, index)}${blocked ? ' · …' : ''}</b>`, {
      id: index,
      pressed: index === phone.chosen.radar.army,
    });
  // Rounding hides floating-point residue in 1.35 − 1, so the text says 35.
  return panel(`
    <h3>${t('Choisis ton équipe', 'Choose a team')}</h3>
    <div class="vr-three">${phone.m.armies.map(choice).join('')}</div>
    <div class="vr-squad">${phone.m.armies[phone.chosen.radar.army]!.squad.map((hero) => art(hero)).join('')}</div>
    ${tiny(
      t(
        `Une branche assortie ajoute ${Math.round(100 * (MATCH.factor - 1))} % de ressources et d’expérience, puis ${MATCH.xp} XP par héros. Les billets sont fixes. Sur place, tu peux changer d’objectif une fois.`,
        `A matching branch adds ${Math.round(100 * (MATCH.factor - 1))}% resources and experience, then ${MATCH.xp} XP per hero. Tickets are fixed. On site, you may switch objectives once.`,
      ),
    )}
  `);
}

/** Why the chosen army cannot answer a signal. */
function obstacle(phone: Phone, need: number): string {
  // The first reason found wins, and an empty string means the signal can be sent. The limits
  // match those in `answer`, which checks again when the order arrives.
  const { army } = phone.chosen.radar;
  if (phone.m.armies[army]!.blocked) return t('Armée occupée', 'Army busy');
  if (phone.m.available < need) return t('Effectif insuffisant', 'Too few troops');
  return phone.v.left < SEASON_MARGIN ? t('Fin de saison', 'Season ending') : '';
}

/** An order's name, and the signal that it answers. */
const purpose = (phone: Phone, { kind, tile }: RadarSignal, choice: number): string =>
  `${label(SIGNALS[kind]!.options[choice])} · ${sector(phone, tile)}`;

function offerAction(phone: Phone, signal: RadarSignal, choice: number): string {
  const { id, rank } = signal;
  // A rank 2 signal needs 10 soldiers, the same product that `answer` sends.
  const need = rank * TROOPS_PER_RANK;
  const reason = obstacle(phone, need);
  const text = reason || `${t('Envoyer', 'Send')} · ${need}`;
  // Signal ids are built with colons, so `|` can separate the id from the choice.
  return control(phone, 'msSignal', text, {
    id: `${id}|${choice}`,
    look: 'vr-blue vr-wide',
    disabled: reason !== '',
    about: purpose(phone, signal, choice),
  });
}

/**
 * Marks the order being carried out. The other option gets a button just while the army is on site
 * and has not switched yet; on the way, or after a switch, it stays blank. `order` in the rules
 * refuses the same cases.
 */
function missionAction(phone: Phone, mission: Mission, choice: number): string {
  if (mission.choice === choice) return `<b class="vr-good">✓ ${t('Ordre retenu', 'Current order')}</b>`;
  if (mission.kindOfMarch !== 'survey' || mission.changed) return '';
  return control(phone, 'msRedirect', t('Changer d’objectif', 'Switch objective'), {
    id: `${mission.id}|${choice}`,
    look: 'vr-wide',
    about: purpose(phone, mission, choice),
  });
}

/**
 * Serves offers and missions alike. With a mission, branches come from the army that was sent;
 * without one, from the army picked in the chooser, so the previews change with that pick.
 */
function signalCard(phone: Phone, signal: RadarSignal, mission?: Mission): string {
  const { kind, rank, tile } = signal;
  const branches = branchesOf(phone, mission?.army ?? phone.chosen.radar.army);
  // The preview calls the same `reward` as the payout, so rank, branch bonus and rounding agree
  // with it.
  const option = (order: SignalOption, choice: number) => {
    const match = branches.includes(order.branch);
    return `
      <div class="ms-order">
        ${row(`<b>${label(order)}</b>`, `<small${match ? ' class="vr-good"' : ''}>${label(BRANCHES[order.branch])}${match ? ' ✓' : ''}</small>`)}
        ${gains(reward({ kind, rank, choice }, branches))}
        ${mission ? missionAction(phone, mission, choice) : offerAction(phone, signal, choice)}
      </div>
    `;
  };
  // `end` belongs to the current stage: arrival while travelling, completion once on site.
  const underway = ({ army: index, kindOfMarch, end }: Mission) => {
    const state = kindOfMarch === 'signal' ? t('Arrivée', 'Arrival') : t('Sur place', 'On site');
    return row(
      `<b>${armyName(phone, index)} · ${state}</b>`,
      `<span class="vr-gold">${clock(end - phone.v.time)}</span>`,
    );
  };
  return `
    ${banner(picture('signals', kind), `<div>${title(`${'◆'.repeat(rank)} · ${sector(phone, tile)}`, signalTitle(signal))}</div>`)}
    ${panel(`
      ${row(t(SIGNALS[kind]!.story, SIGNALS[kind]!.storyEn), button('msSignalMap', `${sector(phone, tile)} ›`, { id: tile }))}
      ${mission ? underway(mission) : ''}
      ${SIGNALS[kind]!.options.map(option).join('')}
    `)}
  `;
}

function transmissions({ cleared, recent }: RadarBoard): string {
  // `loot` here is the stored result, hiding the imported function of that name. Amounts come from
  // the log and are not worked out again.
  const results = recent.map(({ kind, choice, loot }) =>
    row(label(SIGNALS[kind]!.options[choice]), `<span>${gains(loot)}</span>`),
  );
  return panel(`
    <h3>${t('Dernières transmissions', 'Recent transmissions')}</h3>
    ${rows(row(t('Signaux résolus', 'Signals resolved'), `<b>${n(cleared)}</b>`), ...results)}
  `);
}

/**
 * `choice` must become a number, since the rules compare it strictly with 0 and 1; a malformed key
 * gives NaN and is refused. The army is sent with a redirect too, where the rules ignore it.
 */
const order = (phone: Phone, type: 'signal' | 'redirect', key: string): void => {
  const { army } = phone.chosen.radar;
  const [id = '', choice] = key.split('|');
  phone.send({ type, id, army, choice: Number(choice) });
};

function page(phone: Phone): string {
  if (!phone.m.buildings.radar) return antenna();
  // −1 marks an army not chosen yet. It is replaced before any card is drawn, because cards and
  // chooser index the armies with it; later draws keep the player's pick.
  if (phone.chosen.radar.army < 0) phone.chosen.radar.army = firstFreeArmy(phone);
  const board = phone.m.radarBoard;
  return `
    ${clues(board)}
    ${board.active.map((mission) => signalCard(phone, mission, mission)).join('')}
    ${board.offers.length ? chooser(phone) : ''}
    ${board.offers.map((offer) => signalCard(phone, offer)).join('')}
    ${transmissions(board)}
  `;
}

export const dialogs: Screens['dialogs'] = { msRadar: page };

/**
 * The keys must equal the action names given to the buttons above. Ids arrive as text, so army and
 * tile numbers are converted here.
 */
export const taps: Screens['taps'] = {
  msSignalArmy(phone, id) {
    phone.chosen.radar.army = Number(id);
  },
  msSignalMap: (phone, id) => showSector(phone, Number(id)),
  msSignal: (phone, id) => order(phone, 'signal', id),
  msRedirect: (phone, id) => order(phone, 'redirect', id),
};
