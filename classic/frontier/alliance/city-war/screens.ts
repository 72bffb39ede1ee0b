/*
 * Builds the city offensive screens as HTML strings and handles their presses. The dialog's `page`
 * reads `phone.chosen.cityWar` and picks one of three views: a past result, a single city, or the
 * list of cities. The presses change that same state or send orders, so what a press stores
 * decides what the next drawing shows. Public facts come from `phone.v.cities`, while the seat's
 * own camp, awards and callable cities come from `phone.m.cities`. Other screens take the small
 * links from here, which are empty strings when there is nothing to show.
 */
import './panel.css';
import { tileOf } from '../../ground/lookups.ts';
import { objectiveTile } from '../../ground/geography.ts';
import { MAX_FORTIFICATION } from '../../numbers/economy/tables.ts';
import { coords, isMarch, playerName, until } from '../../phone/kit/board.ts';
import { button, launch, panel, row, tiny } from '../../phone/kit/markup.ts';
import { scrollTop, showSector } from '../../phone/kit/navigation.ts';
import { control, unavailable } from '../../phone/kit/orders.ts';
import type { Operation, Phone, Screens, Tap } from '../../phone/kit/phone.ts';
import { caption, more, picture, rows } from '../../phone/kit/pieces.ts';
import { afford } from '../../phone/kit/stocks.ts';
import { n, t } from '../../phone/kit/text.ts';
import { verdict } from '../../phone/kit/verdict.ts';
import { cover } from '../../territory/hub/pieces.ts';
import { cityName, regionAt, siteName } from '../../territory/hub/state.ts';
import { BONUS } from '../command-post/tables.ts';
import { reserve, tactics, vote } from './battle-screens.ts';
import { commit, deploy } from './deploy-screens.ts';
import { cityWarName, open, warAt } from './panel.ts';
import { GARRISON, MUSTER, SUPPORT, SUPPORT_REWARD, SUPPORTERS, TURN, WALL } from './tables.ts';
import type { CityOrders, CityWarPublicView, CityWarRow } from './view.ts';
import { foes, phaseLine, phaseName, resultName, sideName, table, tally } from './words-screens.ts';

/**
 * A log entry as everybody sees it. The public view strips the awards, so a seat's own losses and
 * gains must be looked up in `phone.m.cities.results`.
 */
type Result = CityWarPublicView['log'][number];

/** The seat's part in an offensive; nothing for onlookers. */
const campIn = ({ m }: Phone, war: CityWarRow | undefined): CityOrders | undefined =>
  m.cities.orders.find(({ id }) => id === war?.id);

// Ways to an offensive.

const onward = (text: string): string => `<span class="vr-flex">${text}</span> ›`;

/** The way to the list of all offensives. */
export const link = (_phone: Phone): string => launch('cwList', 'flag', cityWarName());

/** A link to the seat’s offensive that ends soonest, else empty. */
export function alert(phone: Phone): string {
  // `filter` returns a new array, so the sort leaves the order of the shared view alone. With ends
  // at 130 and 95, the one at 95 is taken; with no match `war` is undefined.
  const [war] = phone.v.cities.wars.filter((entry) => campIn(phone, entry)).sort((a, b) => a.end - b.end);
  if (!war) return '';
  // The id is the city's tile, not the offensive's own id, because `cwOpen` turns it into a number
  // and opens that city.
  return button('cwOpen', `${coords(phone, war.tile)} · ${phaseLine(phone, war)} ›`, {
    id: war.tile,
    look: 'vr-danger',
  });
}

/** A link to the offensive that a march belongs to, else empty. */
export function order(phone: Phone, operation: Operation): string {
  // A march is matched by its `cityId`. Other operations skip the search, and a march whose id
  // fits no running offensive also gives an empty string.
  const war = isMarch(operation) ? phone.v.cities.wars.find(({ id }) => id === operation.cityId) : undefined;
  if (!war) return '';
  return button('cwOpen', `${siteName(phone, war.tile)} · ${phaseName(war)} ›`, { id: war.tile });
}

/** A link for a city or the capital, else empty. */
export function sector(phone: Phone, id: number): string {
  // `open` and the city page work on objectives, so any other tile gets no link at all.
  if (!objectiveTile(phone.v.tiles[id])) return '';
  const war = warAt(phone, id);
  // A running offensive comes before the invitation to muster, since the link should then show its
  // phase and remaining time.
  if (war) return button('cwOpen', onward(phaseLine(phone, war)), { id, look: 'vr-danger vr-wide vr-open' });
  const text = phone.m.cities.sites.includes(id)
    ? t('Mobiliser plusieurs armées', 'Muster several armies')
    : cityWarName();
  return button('cwOpen', onward(text), { id, look: 'vr-wide vr-open' });
}

// The list.

function cityLink(phone: Phone, id: number): string {
  // The state line has three cases, tested in this order: a running offensive with its countdown,
  // a city in `sites` that the seat may call on now, and otherwise a plain invitation to look.
  const war = warAt(phone, id);
  const state = () => {
    if (war) return `<b class="vr-low">${phaseLine(phone, war)}</b>`;
    return phone.m.cities.sites.includes(id)
      ? `<span class="vr-good">${t('Mobilisation possible', 'Ready to muster')}</span>`
      : t('Voir le secteur', 'View sector');
  };
  const face = caption(picture('regions', regionAt(phone, id)), coords(phone, id), siteName(phone, id), state());
  return button('cwOpen', face, { id, look: 'vr-launch' });
}

function resultLink(phone: Phone, result: Result): string {
  const { id, season, tile } = result;
  // Coordinates are added only for the current season. A tile number from an earlier season is not
  // looked up on the present map.
  const place = season === phone.v.season ? ` · ${coords(phone, tile)}` : '';
  const text = `S${season} · ${foes(result)}<br><small>${resultName(result)}${place}</small>`;
  // Here the id is the result's own string id, unlike the tile numbers that `cwOpen` receives.
  return button('cwPast', onward(text), { id, look: 'vr-wide vr-open' });
}

function list(phone: Phone): string {
  const { log } = phone.v.cities;
  // Stays an empty string when the log is empty, which lets the page below drop the whole panel,
  // heading included.
  const past = log.map((result) => resultLink(phone, result)).join('');
  return `
    ${cover(
      'citadel-war',
      cityWarName(),
      t('Le front des villes', 'City front'),
      t('Deux formations ou plus · trois phases', 'Two or more formations · three phases'),
    )}
    ${phone.v.tarrowen.sites.map((id) => cityLink(phone, id)).join('')}
    ${past ? panel(`<h3>${t('Derniers résultats', 'Recent results')}</h3>${past}`) : ''}
  `;
}

// A past offensive.

function ownResult(phone: Phone, id: string): string {
  // Each private result carries the id of its offensive as `operation`, which ties it to the
  // public log entry. A seat without an award there sees no verdict.
  const own = phone.m.cities.results.find(({ operation }) => operation === id);
  if (!own) return '';
  const { victory, wounded, dead, loot, bonus } = own;
  // Loot is tested first, then the support reward. A victory with neither is explained as a reward
  // already claimed, and a defeat without gains gives an empty string.
  const gain = (): string => {
    if (loot) {
      const { food, metal, cores } = loot;
      return t(
        `+${n(food)} vivres, +${n(metal)} métal, +${n(cores)} cristaux`,
        `+${n(food)} food, +${n(metal)} metal, +${n(cores)} crystals`,
      );
    }
    if (bonus) {
      // `bonus` only tells that the reward was paid. The amounts come from the table: 10 crystals,
      // 40 points and 12 XP.
      const { cores, points, experience } = SUPPORT_REWARD;
      return t(
        `+${cores} cristaux, +${points} points et +${experience} XP`,
        `+${cores} crystals, +${points} points and +${experience} XP`,
      );
    }
    return victory ? t('Prime déjà reçue cette saison.', 'Reward already claimed this season.') : '';
  };
  const word = victory ? t('Ta victoire', 'Your victory') : t('Ta défaite', 'Your defeat');
  const losses = row(t('Blessés · pertes', 'Wounded · lost'), `<b>${n(wounded)} · ${n(dead)}</b>`);
  // An empty gain passes through `&&` as an empty string, so no blank paragraph is added below the
  // losses.
  return verdict({ won: victory, word }) + panel(losses + (gain() && `<p class="vr-good">${gain()}</p>`));
}

/**
 * An offensive without turns gets no battle panel. The tally would otherwise read 0 / 0 beside a
 * half-filled meter.
 */
const report = (phone: Phone, result: Result): string => `
  ${cover('citadel-war', `S${result.season}`, resultName(result), foes(result))}
  ${ownResult(phone, result.id)}
  ${result.turns.length ? panel(tally(result.turns) + table(result.turns)) : ''}
  ${button('cwList', onward(cityWarName()), { look: 'vr-wide vr-open' })}
`;

// A city.

function outposts(phone: Phone, city: number, war: CityWarRow | undefined, camp: CityOrders | undefined): string {
  // Tells whether the outposts strengthen the seat's formations. Before contact this hangs on the
  // alliance's running boost, and during the fight on the bonus recorded for the camp.
  const boost = phone.m.command?.boost;
  const text = () => {
    // In the fight the boost's own clock no longer matters: `postBonus` then comes from the
    // offensive, so a boost that has since run out still shows. Onlookers have no camp and read
    // nothing.
    if (war?.phase === 'fight') {
      return camp?.postBonus
        ? t(`Avant-postes · +${BONUS} % sur tes formations`, `Outposts · +${BONUS}% to your formations`)
        : '';
    }
    // Without a boost the first comparison is already true, because `city` is a number. The
    // right-hand side therefore reads `boost.end` only when a boost exists.
    if (boost?.tile !== city || boost.end <= phone.v.time) return '';
    const when = t(
      `Avant-postes · +${BONUS} % si le contact a lieu dans `,
      `Outposts · +${BONUS}% if contact occurs within `,
    );
    return when + until(phone, boost.end);
  };
  const line = text();
  return line && `<p class="vr-note good">${line}</p>`;
}

/**
 * Lists the columns of the seat's own camp. The strength of single columns is private, so callers
 * can pass only a camp that the seat belongs to.
 */
function columns(phone: Phone, { phase }: CityWarRow, { members, power }: CityOrders): string {
  const column = ({ id, army, count }: CityOrders['members'][number]) => {
    // The button carries the formation's index from 0, not the number shown in the row. It is
    // drawn for the seat's own formations and disappears once the fight starts.
    const recall = () =>
      control(phone, 'recall', t('Rappeler cette formation', 'Recall this formation'), { id: army, look: 'vr-wide' });
    // Formations count from 0 in the data and from 1 on the screen: army 0 of a player reads as 1.
    const name = `${playerName(phone, id)} · ${army + 1}`;
    return (
      row(name, `<b>${n(count)} ${t('soldats', 'troops')}</b>`) +
      (id === phone.m.id && phase !== 'fight' ? recall() : '')
    );
  };
  return `<div class="tw-part">
    ${row(t('Force alliée engagée', 'Allied army power'), `<b>${n(power)}</b>`)}
    ${members.map(column).join('')}
  </div>`;
}

/**
 * The cost is read from the seat's private view, and the same object feeds both the label and the
 * `afford` test, so the price shown is the one checked.
 */
function fortify(phone: Phone, city: number): string {
  const { food, metal } = phone.m.fortifyCost;
  const price = t(`${n(food)} vivres, ${n(metal)} métal`, `${n(food)} food, ${n(metal)} metal`);
  return control(phone, 'cwFortify', `${t('Fortifier', 'Fortify')} · ${price}`, {
    id: city,
    look: 'vr-wide',
    disabled: !afford(phone, phone.m.fortifyCost),
  });
}

/**
 * The public view reports the road as connected during a fight whatever its state, so the caller
 * leaves this line out in that phase.
 */
function roadLine({ connected }: CityWarRow): string {
  const [look, text] = connected
    ? [
        'vr-note',
        t(
          'La route est ouverte. Coupe-la avant le contact pour arrêter l’offensive.',
          'The road is open. Cut it before contact to stop the offensive.',
        ),
      ]
    : [
        'vr-note danger',
        t(
          'Route coupée ! Rétablis-la avant le départ et le contact.',
          'Road cut! Restore it before departure and contact.',
        ),
      ];
  return `<p class="${look}">${text}</p>`;
}

/**
 * Draws the panel of a running offensive for camp members and onlookers alike. Without a camp the
 * heading turns neutral and the list of columns is left out.
 */
function operation(phone: Phone, city: number, war: CityWarRow, camp: CityOrders | undefined): string {
  // `attackers` and `defenders` are numbers of columns. The ids of the two sides are in `attack`
  // and `defense`.
  const { leader, attackers, defenders, fort, wallBonus, phase } = war;
  const { owner, level } = tileOf(phone.v, city);
  const heading = () => {
    if (!camp) return t('Opération en cours', 'Operation in progress');
    return camp.camp === 'defense' ? t('Tu défends', 'Defending') : t('Ton camp attaque', 'Attacking');
  };
  // This depends on owning the tile, not on the camp. The button goes away at the top level and as
  // soon as the fight begins.
  const mayFortify = owner === phone.m.id && level < MAX_FORTIFICATION && phase !== 'fight';
  // Shown only while forming with fewer than two attacking columns. One column therefore brings
  // the warning, and a second one removes it.
  const lonely = t(
    'Il manque une deuxième formation offensive. Sans elle, la mobilisation sera annulée.',
    'A second attacking formation is needed or the muster will be cancelled.',
  );
  return panel(`
    <h3>${heading()}</h3>
    ${phase === 'forming' && attackers < 2 ? `<p class="vr-note danger">${lonely}</p>` : ''}
    ${rows(
      row(t('Responsable de l’offensive', 'Attack leader'), `<b>${playerName(phone, leader)}</b>`),
      row(t('Formations · attaque / défense', 'Formations · attack / defense'), `<b>${attackers} / ${defenders}</b>`),
      row(t('Force de la garnison', 'Garrison power'), `<b>${n(fort)}</b>`),
      row(t('Remparts · force des renforts', 'Walls · reinforcement power'), `<b>+${wallBonus} %</b>`),
    )}
    ${mayFortify ? fortify(phone, city) : ''}
    ${phase === 'fight' ? '' : roadLine(war)}
    ${camp ? columns(phone, war, camp) : ''}
  `);
}

function conditions(phone: Phone, city: number): string {
  // The share 0.09 becomes 9 for the text, and with three supporters the stated limit is 9 × 3 =
  // 27 %. Rounding keeps binary fractions out of the sentence.
  const percent = Math.round(100 * SUPPORT);
  const { cores, points, experience } = SUPPORT_REWARD;
  return more(
    t('Conditions de victoire', 'Victory conditions'),
    [
      t(
        `Les attaques en solo restent possibles depuis la carte. Une offensive demande au moins deux formations, à toi ou à tes alliés. Chaque commandant de plus ajoute ${percent} % de force, jusqu’à ${percent * SUPPORTERS} %. Les alliés IA répondent selon leurs moyens.`,
        `Solo attacks stay possible from the map. An offensive needs two or more formations of yours or your allies. Each additional commander adds ${percent}% power, up to ${percent * SUPPORTERS}%. AI allies answer as they can.`,
      ),
      t(
        `Les forces partent ensemble après ${MUSTER} s. Les défenseurs peuvent arriver jusqu’au contact. Chaque niveau de fortification au-dessus du premier ajoute ${WALL} % aux renforts. Aucun rappel après le contact. Trois votes de ${TURN} s décident.`,
        `Forces leave together after ${MUSTER} s. Defenders may reinforce until contact. Each fortification level above the first adds ${WALL}% to reinforcements. No recall after contact. Three votes of ${TURN} s decide.`,
      ),
      t(
        `Le responsable prend la ville et le butin habituel d’une première prise. Les autres vainqueurs, défenseurs compris, gagnent ${cores} cristaux, ${points} points et ${experience} d’expérience une fois par ville et par saison. L’infirmerie soigne les blessés selon ses lits.`,
        `The leader takes the city and its usual first-capture loot. Other winners, defenders included, get ${cores} crystals, ${points} points and ${experience} experience once per city and season. Casualties go through the infirmary within its capacity.`,
      ),
    ]
      .map((text) => `<p>${text}</p>`)
      .join('') +
      (phone.m.cities.paid.includes(city)
        ? tiny(t('Prime de soutien déjà reçue', 'Support reward already earned'))
        : ''),
  );
}

/**
 * Puts a city's page together. The offensive and the camp are found once here and handed to each
 * section, so all sections describe the same state.
 */
function cityPage(phone: Phone, city: number): string {
  const { v, m } = phone;
  const war = warAt(phone, city);
  const camp = campIn(phone, war);
  // A past result appears only while no offensive runs here, and only from this season. `find`
  // takes the first match, so the order of the log decides which one is shown.
  const last = war ? undefined : v.cities.log.find(({ season, tile }) => season === v.season && tile === city);
  // An estimate from the tile while nothing runs: a power of 1,000 gives a garrison of 800. Once
  // an offensive exists, its own `fort` is shown instead.
  const garrison = () =>
    panel(
      row(t('Force de la garnison', 'Garrison power'), `<b>${n(Math.round(GARRISON * tileOf(v, city).power))}</b>`),
    );
  // A camp is found only through a running offensive, so `war!` in the sharing button holds once
  // `camp` has passed the test before it.
  return `
    ${cover(
      'citadel-war',
      war ? phaseLine(phone, war) : cityWarName(),
      cityName(phone, city),
      war
        ? `${sideName(phone, war.attack)} / ${sideName(phone, war.defense)}`
        : t('Ville stratégique', 'Strategic city'),
    )}
    ${last ? panel(`<h3>${t('Dernier résultat', 'Last result')}</h3>${resultLink(phone, last)}`) : ''}
    ${outposts(phone, city, war, camp)}
    ${war?.phase === 'fight' ? tactics(phone, war, camp) : ''}
    ${war ? operation(phone, city, war, camp) : garrison()}
    ${deploy(phone, city, war, camp)}
    <div class="tw-actions">
      ${button('cwMap', t('Voir la carte', 'View map'), { id: city })}
      ${button('cwList', t('Toutes les villes', 'All cities'))}
      ${camp && m.alliance && war!.phase !== 'fight' ? button('crShare', t('Prévenir mon alliance', 'Notify my alliance'), { id: city }) : ''}
    </div>
    ${conditions(phone, city)}
  `;
}

function page(phone: Phone): string {
  const { city, result } = phone.chosen.cityWar;
  // A chosen result goes before a chosen city. If its entry is no longer in the log, the page
  // falls through to the city or the list.
  const past = result ? phone.v.cities.log.find(({ id }) => id === result) : undefined;
  if (past) return report(phone, past);
  // The test is against null because 0 is a possible tile index and must not count as no choice.
  return city !== null && objectiveTile(phone.v.tiles[city]) ? cityPage(phone, city) : list(phone);
}

export const dialogs: Screens['dialogs'] = { twCity: page };

// Presses.

const online =
  (send: (phone: Phone, id: string) => void): Tap =>
  (phone, id) => {
    // Availability is asked at each press, not when the table is built. While orders are
    // unavailable, the press ends here and nothing is sent.
    if (!unavailable(phone)) send(phone, id);
  };

/**
 * Ids arrive as strings, so tiles, armies and counts pass through `Number`. Presses that send
 * orders are wrapped in `online`; those that only move between screens or change a choice are not.
 */
export const taps: Screens['taps'] = {
  cwOpen: (phone, id) => open(phone, Number(id)),
  cwList: (phone) => open(phone, null),
  cwPast(phone, id) {
    // The chosen city stays as it is. `page` looks at the result first, so setting it is enough to
    // switch the view.
    phone.chosen.cityWar.result = id;
    scrollTop(phone);
  },
  cwArmy(phone, id) {
    // Another formation clears the chosen size, because a count picked for one army need not be on
    // offer for the next.
    Object.assign(phone.chosen.cityWar, { army: Number(id), count: null });
  },
  cwSize(phone, id) {
    phone.chosen.cityWar.count = Number(id);
  },
  cwMap: (phone, id) => showSector(phone, Number(id)),
  cwFortify: online((phone, id) => phone.send({ type: 'fortify', tile: Number(id) })),
  cwSend: online(commit),
  cwVote: online(vote),
  cwReserve: online(reserve),
};
