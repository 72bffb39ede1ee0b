/*
 * Renders the freight dialog as HTML strings and turns its taps into orders. The views read the
 * game's state from phone.m.freight and the player's choices from phone.chosen.freight: tab,
 * offer, target, army, open question and the time until which orders are held back. Taps either
 * change those choices or send an order through one shared guard. Views and sending taps both get
 * the army from crewOf, so the one highlighted is the one that leaves. A refresh of offers and a
 * recall take two taps, the first of which just opens the question.
 */
import './panel.css';
import { capitalized, inEnglish, spelled } from '../../../../shared/typography.ts';
import { armyName, operations } from '../../phone/kit/armies.ts';
import { coords, isMarch, player, until } from '../../phone/kit/board.ts';
import { art } from '../../phone/kit/heroes.ts';
import { icon } from '../../phone/kit/icons.ts';
import { button, go, meter, panel, row, tiny } from '../../phone/kit/markup.ts';
import { locateSector, scrollTop } from '../../phone/kit/navigation.ts';
import { control, unavailable } from '../../phone/kit/orders.ts';
import type { Phone, Screens, Tap } from '../../phone/kit/phone.ts';
import { howTo, picture, plaque } from '../../phone/kit/pieces.ts';
import { clock, esc, n, t } from '../../phone/kit/text.ts';
import { sentOut } from '../../phone/war/departure.ts';
import type { ArenaMatch } from '../league/records.ts';
import { picturesAt, picturesOf } from '../league/renderer.ts';
import { alert, type FreightTab, ownTruck, select, trucks } from './panel.ts';
import type { Cargo, FreightOffer, FreightTruckView, RaidRefusal } from './records.ts';
import { DUEL, MIN_HQ, RAIDER_GRADE, REROLLS, REST, ROBBERY, TOO_LATE, TOP_GRADE, TROOPS } from './tables.ts';

type Texts = readonly [fr: string, en: string];

/**
 * Indexed by grade, 0 to TOP_GRADE. RAIDER_GRADE lies beyond the end, so it may select a picture
 * but must not reach gradeName.
 */
const GRADES: Texts[] = [
  ['Vivres', 'Supplies'],
  ['Métaux', 'Metals'],
  ['Cristaux', 'Crystals'],
  ['Pièces', 'Parts'],
  ['Prestige', 'Prestige'],
];

/** Goods in the order in which they are shown. */
const CARGO: [good: keyof Cargo, icon: string, name: Texts][] = [
  ['food', 'food', ['Vivres', 'Food']],
  ['metal', 'metal', ['Métal', 'Metal']],
  ['cores', 'cores', ['Cristaux', 'Crystals']],
  ['tickets', 'gift', ['Billets', 'Tickets']],
  ['parts', 'gear', ['Pièces', 'Parts']],
];

/**
 * The type demands a text for every refusal except the empty one, which means that the truck may
 * be intercepted.
 */
const REASONS: Record<Exclude<RaidRefusal, ''>, Texts> = {
  self: ['Ton camion', 'Your truck'],
  ally: ['Allié', 'Ally'],
  truce: ['Trêve', 'Truce'],
  busy: ['Occupé', 'Busy'],
  late: ['Trop proche de l’arrivée', 'Near destination'],
  hit: ['Déjà attaqué', 'Already challenged'],
};

/** An order that has just left is not repeated within this time, ms. */
const ANSWER = 650;

/**
 * Grades count from 0 but are shown from 1: grade 0 reads "Supplies · 1/5".
 */
const gradeName = (grade: number): string => `${t(...GRADES[grade]!)} · ${grade + 1}/${TOP_GRADE + 1}`;
/**
 * Escaped here, so callers put the result into markup as it is and must not escape it again.
 */
const ownerName = (phone: Phone, { owner }: { owner: string }): string => esc(player(phone, owner)?.name);
/**
 * The pending value is a moment on the performance clock, not a duration, and must not be compared
 * with the game's time in phone.v.
 */
const isBusy = ({ chosen }: Phone): boolean => performance.now() < chosen.freight.pending;
/**
 * A duel counts even without a truck of one's own in view; underway has a branch for that case.
 */
const running = ({ m }: Phone): boolean => Boolean(m.freight.own || m.freight.fight);
/**
 * The empty reason passes through as an empty string, which lets callers use the result as a
 * condition. A reason without an entry in REASONS reads as unavailable.
 */
const refusal = (reason: RaidRefusal): string =>
  reason && (Object.hasOwn(REASONS, reason) ? t(...REASONS[reason]) : t('Indisponible', 'Unavailable'));

/**
 * Amounts are rounded up after the share is applied: 7 metal at 0.3 gives 2.1 and shows 3. Goods
 * that are absent or zero are left out, and the order is that of CARGO rather than of the loot's
 * keys.
 */
function goods(loot: Cargo, share = 1): string {
  const list = CARGO.filter(([good]) => (loot[good] ?? 0) > 0).map(
    ([good, sign, name]) =>
      `<span class="ft-good">${icon(sign)}<b>${n(Math.ceil(share * loot[good]!))}</b><small>${t(...name)}</small></span>`,
  );
  return `<div class="ft-cargo">${list.join('')}</div>`;
}

// Who drives.

interface Crew {
  /**
   * Can be set while reason is not empty, for instance during the rest period, so both must be
   * looked at before sending.
   */
  army: number | null;
  /** Why nobody can leave; empty when somebody can. */
  reason: string;
}

const waitText = (phone: Phone): string => {
  const { ready } = phone.m.freight;
  // Empty once the moment has come, which crewOf takes as no wait at all.
  return ready > phone.v.time ? `${t('Prochain départ', 'Next departure')} · ${until(phone, ready)}` : '';
};

/**
 * Settles which army would go and what holds it back. It is worked out anew on each call, so an
 * army that has become busy since the last drawing is noticed.
 */
function crewOf(phone: Phone): Crew {
  const { m, chosen } = phone;
  const free = m.freight.teams.filter(({ blocked }) => !blocked).map(({ army }) => army);
  // The player's own choice comes first, then the current formation if it is free, then the first
  // free army. With army 0 busy and 1 and 2 free, formation 0 leads to army 1.
  const wanted = chosen.freight.army ?? (free.includes(m.formation) ? m.formation : free[0]);
  // A chosen army that is busy gives null instead of being swapped for another, so the player does
  // not send heroes he did not pick.
  const army = wanted !== undefined && free.includes(wanted) ? wanted : null;
  // The first obstacle found is the one shown. The order runs from the headquarters level through
  // rest and troops to the army, so the player is not asked to pick an army while something else
  // still prevents departure.
  const reason = () => {
    if (m.buildings.hq < MIN_HQ) return t(`Améliore le QG au niveau ${MIN_HQ}.`, `Upgrade HQ to level ${MIN_HQ}.`);
    const wait = waitText(phone);
    if (wait) return wait;
    if (m.available < TROOPS)
      return t(
        `Il faut ${spelled(TROOPS)} soldats disponibles.`,
        `${capitalized(inEnglish(TROOPS))} available troops required.`,
      );
    if (army !== null) return '';
    return free.length
      ? t('Choisis une autre armée.', 'Choose another army.')
      : t('Aucune armée disponible.', 'No army available.');
  };
  return { army, reason: reason() };
}

const warning = (text: string): string => (text ? `<p class="vr-note danger">${text}</p>` : '');

/** The armies, and whom the chosen one brings. */
function chooser(phone: Phone, { army, reason }: Crew, raid = false): string {
  const { m } = phone;
  const list = m.freight.teams.map(({ army: id, blocked, power }) =>
    button('ftArmy', `${armyName(phone, id)}<small>${blocked ? t('Occupée', 'Busy') : `⚡ ${n(power)}`}</small>`, {
      id,
      pressed: id === army,
      disabled: blocked,
    }),
  );
  const team = m.freight.teams.find((entry) => entry.army === army);
  // The squad comes from the full army list, because the team entries used here give just the
  // number, state, power and travel time.
  const squad = army === null ? [] : (m.armies[army]?.squad ?? []);
  // The travel time is shown for interceptions; a delivery already shows its duration in the
  // banner and on the button.
  const delay = raid && team ? ` · ≈ ${team.eta} s` : '';
  return `
    ${tiny(t('Choisir une armée', 'Choose an army'))}
    <div class="vr-three">${list.join('')}</div>
    ${squad.length ? row(`<div class="vr-squad">${squad.map((hero) => art(hero)).join('')}</div>`, `${TROOPS} ${t('soldats', 'troops')}${delay}`) : ''}
    ${warning(reason)}
  `;
}

const edit = ({ army }: Crew): string =>
  army === null ? '' : button('editTeam', t('Modifier cette équipe', 'Edit this squad'), { id: army, look: 'vr-wide' });

/** The order that sends them, always in view. */
const dispatch = (phone: Phone, action: string, id: string, text: string, { army, reason }: Crew): string => {
  // All three tests are needed: an order may just have left, a reason may stand although an army
  // is free, and without an army there is nothing to send.
  const disabled = isBusy(phone) || Boolean(reason) || army === null;
  return `<div class="vr-sticky">${control(phone, action, text, { id, disabled })}</div>`;
};

// Pieces.

interface Banner {
  /**
   * Picture to show. It differs from grade for an interceptor, which has its own picture but is
   * described by the grade of the truck it follows.
   */
  cell: number;
  note: string;
  grade: number;
  tile: number;
}

const banner = (phone: Phone, { cell, note, grade, tile }: Banner): string =>
  plaque(
    `<span class="ft-road">${picture('freight', cell)}</span>`,
    `<small>${note}</small><b>${gradeName(grade)}</b>${button('ftMap', `Destination · ${coords(phone, tile)} ↗`, { id: tile, look: 'ft-map' })}`,
  );

/**
 * The figures come from the tables, so the text follows a change of the rules: a ROBBERY of 0.3
 * reads as 30 %.
 */
const rules = ({ m }: Phone): string =>
  howTo(
    t(
      `Une seule mission à la fois. ${capitalized(spelled(TROOPS))} soldats et les héros choisis restent mobilisés. Ils rentrent sans pertes. Après la mission, attends ${REST} s avant le départ suivant.`,
      `Run one mission at a time. ${capitalized(inEnglish(TROOPS))} troops and your chosen heroes stay busy until they return without casualties. Wait ${REST} seconds between missions.`,
    ),
    t(
      `Un camion peut subir un seul duel. Il dure au plus ${DUEL} s. Si l’intercepteur gagne, il prend ${100 * ROBBERY} % de chaque ressource, arrondis au supérieur. Le camion livre le reste.`,
      `Each truck faces at most one duel lasting up to ${DUEL} seconds. A winning interceptor takes ${100 * ROBBERY}% of each resource, rounded up. The truck delivers the rest.`,
    ),
    go('building', `Garage · ${m.buildings.garage ?? 0}`, 'garage'),
    t('Le garage accélère tes livraisons.', 'The garage speeds up deliveries.'),
  );

/** A question that costs something, asked once more before the order leaves. */
const question = (text: string, yes: string): string =>
  `<p class="vr-note">${text}</p><div class="vr-two">${button('ftCancel', t('Annuler', 'Cancel'))}${yes}</div>`;

// Delivering.

function refresh(phone: Phone): string {
  const { refreshAt, rerolls } = phone.m.freight;
  // Applies to the question and to its confirmation, so an open question cannot be confirmed once
  // no refresh is left.
  const disabled = isBusy(phone) || rerolls < 1;
  const ask = () =>
    control(phone, 'ftAsk', `${t('Relancer gratuitement', 'Refresh for free')} · ${rerolls}/${REROLLS}`, {
      id: 'roll',
      look: 'vr-wide',
      disabled,
    });
  const sure = () =>
    question(
      t('Remplacer les trois offres avec une relance gratuite ?', 'Replace all three offers with a free refresh?'),
      control(phone, 'ftRoll', t('Remplacer', 'Replace'), { look: 'vr-go', disabled }),
    );
  return panel(`
    ${row(t('Nouvelles offres', 'New offers'), `<span class="vr-gold">${until(phone, refreshAt)}</span>`)}
    ${phone.chosen.freight.confirm === 'roll' ? sure() : ask()}
  `);
}

function shownOffer({ m, chosen }: Phone): FreightOffer | undefined {
  const { offers } = m.freight;
  // On equal grades the earlier offer stays: grades 2, 4, 4 give the second one. An empty board
  // gives undefined.
  const best = offers.reduce<FreightOffer | undefined>((top, o) => (top && top.grade >= o.grade ? top : o), undefined);
  // A chosen id that is no longer on the board falls back to the best offer, so a new board needs
  // no clean-up of the old choice.
  return offers.find(({ id }) => id === chosen.freight.offer) ?? best;
}

/** The reason that holds back an offer: that of the crew, or the season's end. */
function crewFor(phone: Phone, offer: FreightOffer): Crew {
  const crew = crewOf(phone);
  // One second of margin, and strictly more: a trip of 120 s needs over 121 s left. Otherwise the
  // season's end replaces whatever reason the crew had.
  if (phone.v.left > offer.seconds + 1) return crew;
  return { ...crew, reason: t('La saison se termine avant la livraison.', 'The season ends before delivery.') };
}

function deliver(phone: Phone): string {
  const offer = shownOffer(phone);
  // With no offer there is nothing to dispatch, but the refresh panel with its countdown must stay
  // reachable.
  if (!offer) return refresh(phone) + rules(phone);
  const crew = crewFor(phone, offer);
  const cards = phone.m.freight.offers.map(({ id, grade, tile }) =>
    button('ftOffer', `${picture('freight', grade)}<b>${coords(phone, tile)}</b><small>${gradeName(grade)}</small>`, {
      id,
      pressed: id === offer.id,
    }),
  );
  const { grade, tile, seconds, loot } = offer;
  return `
    <div class="vr-three ft-offers">${cards.join('')}</div>
    ${banner(phone, { cell: grade, note: `${t('Trajet', 'Travel')} · ${clock(seconds)}`, grade, tile })}
    ${panel(`
      ${tiny(t('À la livraison', 'On delivery'))}${goods(loot)}
      ${chooser(phone, crew)}
      ${edit(crew)}
    `)}
    ${refresh(phone)}
    ${rules(phone)}
    ${dispatch(phone, 'ftSend', offer.id, `${t('Envoyer le camion', 'Dispatch truck')} · ${clock(seconds)}`, crew)}
  `;
}

// Intercepting.

/** The trucks of others: those that may be intercepted first, then by their delivery. */
const prey = (phone: Phone): FreightTruckView[] =>
  trucks(phone)
    .filter(({ owner }) => owner !== phone.m.id)
    .toSorted((a, b) => Number(Boolean(a.reason)) - Number(Boolean(b.reason)) || a.end - b.end);

/** Inside the main front each city has its roads to itself. */
const quiet = ({ embedded }: Phone): string =>
  embedded
    ? t(
        'Aucun camion en route. Dans le monde, personne n’intercepte les convois des autres.',
        'No other trucks on the road. In the world nobody intercepts the convoys of others.',
      )
    : t(
        'Aucun camion en route. Les départs des autres commandants apparaîtront ici.',
        'No other trucks on the road. New departures will appear here.',
      );

function intercept(phone: Phone): string {
  const list = prey(phone);
  // When the chosen truck has gone, the first of the list takes its place. As prey sorts by
  // refusal first, that is one open to interception whenever there is one.
  const truck = list.find(({ id }) => id === phone.chosen.freight.target) ?? list[0];
  if (!truck) return `<p class="vr-empty">${picture('freight', RAIDER_GRADE)}<br>${quiet(phone)}</p>${rules(phone)}`;
  const cards = list.map((one) =>
    button(
      'ftTarget',
      `${picture('freight', one.grade)}<span class="vr-flex"><b>${ownerName(phone, one)} · ${coords(phone, one.tile)}</b><small>${refusal(one.reason) || `⚡ ${n(one.power)}`}</small></span><time>${until(phone, one.end)}</time>`,
      { id: one.id, look: 'ft-target', pressed: one.id === truck.id },
    ),
  );
  const owner = ownerName(phone, truck);
  // Worked out for every target, but shown and used just for a truck without a refusal; otherwise
  // that refusal replaces the chooser and the button is left out.
  const crew = crewOf(phone);
  return `
    <div class="vr-stack">${cards.join('')}</div>
    ${banner(phone, { cell: truck.grade, note: `${owner} · ⚡ ${n(truck.power)}`, grade: truck.grade, tile: truck.tile })}
    ${panel(`
      ${tiny(t('Butin en cas de victoire', 'Loot on victory'))}${goods(truck.loot, ROBBERY)}
      ${tiny(t(`Le départ doit avoir lieu plus de ${TOO_LATE} s avant la livraison.`, `Depart more than ${TOO_LATE} seconds before delivery.`))}
      ${truck.reason ? warning(refusal(truck.reason)) : chooser(phone, crew, true) + edit(crew)}
    `)}
    ${rules(phone)}
    ${truck.reason ? '' : dispatch(phone, 'ftRaid', truck.id, `${t('Intercepter', 'Intercept')} · ${owner}`, crew)}
  `;
}

// Under way.

const mission = (phone: Phone) =>
  operations(phone).find((order) => isMarch(order) && (order.kind === 'freight' || order.kind === 'intercept'));

/** The mission may still be called back. */
function recallable(phone: Phone): boolean {
  // Used for drawing the button and again when the order is sent, so both follow the same rule.
  const march = mission(phone);
  const truck = ownTruck(phone);
  // Both the march and its truck must be in view, and once the duel has begun neither side can
  // turn back.
  if (!march || !isMarch(march) || !truck || phone.m.freight.fight) return false;
  // An interceptor may turn back until contact. A missing contact counts as 0 and therefore
  // forbids it.
  if (march.kind === 'intercept') return (truck.contact ?? 0) > phone.v.time;
  // A carrier may turn back as long as nobody is after it and its one duel has not been used up.
  return truck.raider === null && !truck.spent;
}

function recall(phone: Phone): string {
  const march = mission(phone);
  // The whole panel disappears, even with the question open, as soon as a recall stops being
  // possible.
  if (!march || !recallable(phone)) return '';
  const ask = () => control(phone, 'ftAsk', t('Rappeler l’armée', 'Recall army'), { id: 'recall', look: 'vr-wide' });
  const sure = () =>
    question(
      t(
        `Le rappel annule la récompense et déclenche le délai de ${REST} s. Continuer ?`,
        `Recalling forfeits the reward and starts the ${REST}-second wait. Continue?`,
      ),
      control(phone, 'ftRecall', t('Rappeler', 'Recall'), {
        id: march.army,
        look: 'vr-danger',
        disabled: isBusy(phone),
      }),
    );
  return panel(phone.chosen.freight.confirm === 'recall' ? sure() : ask());
}

function underway(phone: Phone): string {
  const { v, m } = phone;
  const { fight } = m.freight;
  // The live duel can be opened from here even when the truck itself is not found.
  const play = fight
    ? control(phone, 'lgCargo', `▶ ${t('Jouer le duel en direct', 'Play the live duel')}`, { id: fight.id })
    : '';
  const truck = ownTruck(phone);
  if (!truck) return play || t('Mission en cours', 'Mission in progress');
  // ownTruck can return a truck that belongs to somebody else; then the player is the one chasing
  // it.
  const raider = truck.owner !== m.id;
  // Contact still lies ahead. Once it has passed, the chase notice goes away although raider may
  // remain set.
  const inbound = truck.raider !== null && truck.contact !== null && truck.contact > v.time;
  const march = mission(phone);
  const status = () => {
    if (raider) return 'Interception';
    // Robbed has to be tested before spent: a robbed truck is spent too and would otherwise be
    // called protected.
    if (truck.robbed) return t('Cargaison réduite', 'Reduced cargo');
    return truck.spent ? t('Cargaison protégée', 'Cargo protected') : t('Livraison en cours', 'Delivery underway');
  };
  // An interceptor's bar runs to the contact first and, after that, to the truck's arrival.
  const end = raider && inbound ? truck.contact! : truck.end;
  // Without a march the start is now, so the bar stands at zero.
  const start = march && isMarch(march) ? march.start : v.time;
  // Start 100, end 200 and time 150 give 0.5. The lower bound of 1 prevents a division by zero;
  // the style below limits the result to between 0 and 100 %.
  const part = (v.time - start) / Math.max(1, end - start);
  const owner = ownerName(phone, truck);
  const chase = () => `<p class="vr-note danger ft-chase">
    ${picture('freight', RAIDER_GRADE)}<span class="vr-flex"><b>${esc(player(phone, truck.raider)?.name)} → ${owner}</b>
    <small>Contact · <time>${until(phone, truck.contact!)}</time></small></span></p>`;
  return `
    ${play}
    ${banner(phone, { cell: raider ? RAIDER_GRADE : truck.grade, note: status(), grade: truck.grade, tile: truck.tile })}
    ${inbound ? chase() : ''}
    ${panel(`
      ${row(`<b>${march ? armyName(phone, march.army) : owner}</b>`, `${t('Livraison', 'Delivery')} · <span class="vr-gold">${until(phone, truck.end)}</span>`)}
      <div class="ft-way" style="--part:${Math.min(100, Math.max(0, 100 * part)).toFixed(1)}%">${meter(part)}${picture('freight', raider ? RAIDER_GRADE : truck.grade)}</div>
      ${tiny(`${t('Transporteur', 'Carrier')} · ${owner}`)}
      ${tiny(raider ? t('Butin possible', 'Potential loot') : t('Cargaison restante', 'Remaining cargo'))}
      ${goods(truck.loot, raider ? ROBBERY : 1)}
    `)}
    ${recall(phone)}
    ${rules(phone)}
  `;
}

// The book.

function duel({ id, names, winner }: ArenaMatch): string {
  // Winner 0 or 1 is an index into names, while 2 means a draw and must be handled before that
  // lookup.
  const result = winner === 2 ? t('Égalité', 'Draw') : `${t('Victoire', 'Victory')} · ${esc(names[winner ?? 0])}`;
  return button('lgCargo', `<span class="vr-flex">▶ ${names.map(esc).join(' / ')}<small>${result}</small></span>`, {
    id,
    look: 'vr-launch',
  });
}

function log(phone: Phone): string {
  const { delivered, raids, replays, history } = phone.m.freight;
  // An entry without an English text is shown in French rather than as an empty row.
  const lines = history.map(({ fr, en }) => row(esc(t(fr, en || fr))));
  return `
    <div class="vr-two ft-book">
      <section class="vr-panel">${picture('freight', 0)}<b>${n(delivered)}</b>${tiny(t('Livraisons', 'Deliveries'))}</section>
      <section class="vr-panel">${picture('freight', RAIDER_GRADE)}<b>${n(raids)}</b>${tiny('Raids')}</section>
    </div>
    ${replays.map(duel).join('')}
    ${panel(lines.length ? `<div class="vr-rows">${lines.join('')}</div>` : t('Tes trajets seront consignés ici.', 'Your trips will be recorded here.'))}
  `;
}

const locked = (phone: Phone): string => `
  ${plaque(
    `<span class="ft-road">${picture('freight', 3)}</span>`,
    `<b>${t('Transports routiers', 'Road freight')}</b><small>${t(`Déblocage au QG ${MIN_HQ}`, `Unlock at HQ ${MIN_HQ}`)}</small>`,
  )}
  ${button('building', t('Améliorer le QG', 'Upgrade HQ'), { id: 'hq', look: 'vr-go vr-wide' })}
  ${rules(phone)}
`;

function home(phone: Phone): string {
  const { m } = phone;
  // The freight state may be absent, and the views called below read it without a test of their
  // own.
  if (!m.freight) return '';
  const { tab } = phone.chosen.freight;
  const away = running(phone);
  const names: [FreightTab, string][] = [
    ['offers', away ? t('En route', 'On route') : t('Livrer', 'Deliver')],
    ['raid', t('Intercepter', 'Intercept')],
    ['log', t('Carnet', 'Log')],
  ];
  const tabs = names.map(([id, text]) => button('ftTab', text, { id, pressed: id === tab }));
  // The log needs no headquarters level, and a running mission is shown before the level is
  // tested, so neither can be hidden behind the locked page.
  const body = () => {
    if (tab === 'log') return log(phone);
    if (tab === 'offers' && away) return underway(phone);
    if (m.buildings.hq < MIN_HQ) return locked(phone);
    return tab === 'raid' ? intercept(phone) : deliver(phone);
  };
  const back = button('ftTab', t('Voir ma mission', 'View my mission'), { id: 'offers', look: 'vr-wide' });
  // On the other tabs a running mission stays in reach: an alert takes the place of the link back
  // when there is one.
  return `<nav class="vr-tabs">${tabs.join('')}</nav>${away && tab !== 'offers' ? alert(phone) || back : ''}${body()}`;
}

export const dialogs: Screens['dialogs'] = { ftHome: home };

export const ahead: Screens['ahead'] = { ftHome: picturesAt('arenas') };

export const fights: Screens['fights'] = {
  // Outside a live duel there are no pictures to name, and a missing freight state counts the
  // same.
  ftHome: ({ m }) => (m.freight?.fight ? picturesOf(m.freight.fight) : []),
};

// Taps.

/** Sends an order once, and shows the dialog from its top. False when the order has lost its subject. */
const sends =
  (order: (phone: Phone, id: string) => boolean): Tap =>
  (phone, id): void | false => {
    // The order runs last, since it is what sends; it returns false before sending when its
    // subject is gone.
    if (isBusy(phone) || unavailable(phone) || !order(phone, id)) return false;
    // Set after success, so a refused tap does not hold back the next one. An order sent at 1000
    // ms blocks others until 1650 ms.
    Object.assign(phone.chosen.freight, { pending: performance.now() + ANSWER, confirm: '' });
    scrollTop(phone);
  };

export const taps: Screens['taps'] = {
  ftQuick: select,
  ftMap: (phone, sector) => locateSector(phone, Number(sector)),
  ftTab(phone, id) {
    // An open question is dropped with the change of tab, so it is not still waiting for its
    // second tap when the player returns.
    Object.assign(phone.chosen.freight, { tab: id, confirm: '' });
    scrollTop(phone);
  },
  ftOffer: (phone, offer) => void Object.assign(phone.chosen.freight, { offer, confirm: '' }),
  ftTarget: (phone, target) => void Object.assign(phone.chosen.freight, { target, confirm: '' }),
  // Tap ids arrive as text, while crewOf compares army numbers strictly, hence the conversion.
  ftArmy: (phone, id) => void (phone.chosen.freight.army = Number(id)),
  // Any id other than roll opens the recall question.
  ftAsk: (phone, id) => void (phone.chosen.freight.confirm = id === 'roll' ? 'roll' : 'recall'),
  ftCancel: (phone) => void (phone.chosen.freight.confirm = ''),
  ftRoll: sends((phone) => {
    phone.send({ type: 'freightRoll' });
    // The old id belongs to the board being replaced; with an empty choice shownOffer picks the
    // best of the new one.
    phone.chosen.freight.offer = '';
    return true;
  }),
  ftRecall: sends((phone, id) => {
    // Asked again at the tap, because a raider may have set out since the button was drawn.
    if (!recallable(phone)) return false;
    phone.send({ type: 'recall', army: Number(id) });
    return true;
  }),
  ftSend: sends((phone, id) => {
    const { army } = crewOf(phone);
    // The button carries the id it was drawn with, so the offer must still be on the current
    // board.
    if (army === null || !phone.m.freight.offers.some((offer) => offer.id === id)) return false;
    phone.send({ type: 'freightSend', id, army });
    return true;
  }),
  ftRaid: sends((phone, id) => {
    const { army } = crewOf(phone);
    // The truck is looked up afresh: it may have arrived or gained a refusal since the list was
    // drawn.
    const truck = trucks(phone).find((one) => one.id === id && !one.reason);
    if (army === null || !truck) return false;
    phone.send({ type: 'freightRaid', id, army });
    sentOut(phone, army, truck.tile, id);
    // The first tab turns into the mission view once the interception is running, so the player
    // lands where it will appear.
    phone.chosen.freight.tab = 'offers';
    return true;
  }),
};
