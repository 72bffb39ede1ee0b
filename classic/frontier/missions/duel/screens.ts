/*
 * Draws the three duel pages (round, cup and exchange) as HTML strings from the phone's duel view,
 * and sends the boost and purchase orders. Rounds are numbered without end; the remainder by
 * CUP_ROUNDS picks the discipline and scene, while cupOf tells which cup a round belongs to.
 * Buttons are disabled here for guidance, but the rules repeat the same tests when the order
 * arrives. Alliance names pass through esc before they enter the markup.
 */
import './panel.css';
import { inEnglish, spelled } from '../../../../shared/typography.ts';
import { playerName } from '../../phone/kit/board.ts';
import { button, meter, pair, panel, row, tiny, title } from '../../phone/kit/markup.ts';
import { control } from '../../phone/kit/orders.ts';
import type { Phone, Screens } from '../../phone/kit/phone.ts';
import { banner, howTo, picture, plaque, rows } from '../../phone/kit/pieces.ts';
import { clock, esc, label, n, t } from '../../phone/kit/text.ts';
import { goalName, goalSign, goButton } from '../journal/goal-panel.ts';

import { headings } from './panel.ts';
import type { CupEntry, CupStanding } from './rules.ts';
import {
  CAP,
  CUP_ROUNDS,
  cupOf,
  type CupTask,
  type Discipline,
  PERIOD,
  PODIUM_TOKENS,
  QUALIFIED,
  ROUNDS,
  SHOP,
  type ShopItem,
  STEPS,
  TABLE_POINTS,
  TROPHY_TOKENS,
} from './tables.ts';

/** Scenes of the journal's sheet: builders, heroes, muster, scouts, giants, council. */
const SCENES = [1, 2, 0, 3, 4, 5];
/** Goods of the factory's sheet that tell a parcel's content. */
const PARCELS: Record<ShopItem, readonly [sheet: 'factory-goods' | 'ui-icons', cell: number]> = {
  tickets: ['factory-goods', 5],
  parts: ['factory-goods', 4],
  cores: ['ui-icons', 14],
  metal: ['factory-goods', 0],
};

const tokens = (count: number): string => `◆ ${n(count)}`;
/**
 * Round 8 uses entry 2, since the disciplines repeat in every cup of six rounds.
 */
const disciplineOf = (round: number): Discipline => ROUNDS[round % CUP_ROUNDS]!;
const scene = (round: number): string => picture('journal', SCENES[round % CUP_ROUNDS]!);

/** The banner that the commander scores for: the one of their first points, else their alliance's. */
const ownBanner = (phone: Phone): string | null | undefined => phone.m.duel.me?.team ?? phone.m.alliance;

/** The commander's points of this round stay with an alliance that they have left. */
const strayed = ({ m }: Phone): CupEntry | undefined =>
  m.duel.me && m.duel.me.team !== m.alliance ? m.duel.me : undefined;

/**
 * Serves the round's board, the cup's table and closed rounds alike. The commander's own banner is
 * set in bold, and rank 0, which means no points, is shown as a dash.
 */
function standings(phone: Phone, list: CupStanding[]): string {
  if (!list.length) return `<p class="vr-empty">${t('Aucun point pour le moment.', 'No points yet.')}</p>`;
  const mine = ownBanner(phone);
  const line = ({ id, name, points, rank }: CupStanding) => {
    const place = `#${rank || '–'} · `;
    return row(id === mine ? `<b>${place}${esc(name)}</b>` : place + esc(name), `<b>${n(points)}</b>`);
  };
  return rows(...list.map(line));
}

// The round.

function contribution(phone: Phone): string {
  // A commander who has not scored this round has no entry and counts as zero.
  const points = phone.m.duel.me?.points ?? 0;
  const stray = strayed(phone);
  const [first, second, third] = PODIUM_TOKENS;
  // A milestone is ticked as soon as the points reach it: with 30 points, a goal of 20 shows "✓ 20
  // · ◆ 1".
  const step = (goal: number) =>
    `<span class="${points >= goal ? 'paid' : ''}">${points >= goal ? '✓ ' : ''}${goal} · ◆ 1</span>`;
  const kept = stray
    ? t(
        `Tes points restent chez ${esc(stray.name)} jusqu’à la prochaine manche.`,
        `Your points stay with ${esc(stray.name)} until next round.`,
      )
    : '';
  // Without an alliance the boost gives way to a button for choosing one. The note about points
  // left behind can stand above either, as it depends only on the entry's team.
  return panel(`
    ${row(`<h3>${t('Ma contribution', 'My contribution')}</h3>`, `<b>${n(points)} / ${CAP}</b>`)}
    ${meter(points / CAP)}
    <div class="du-steps">${STEPS.map(step).join('')}</div>
    ${tiny(
      t(
        `Chaque palier verse un jeton automatiquement. À partir de ${QUALIFIED} points, le podium rapporte aussi ${first}, ${second} ou ${third} jeton.`,
        `Each milestone pays one token automatically. With ${QUALIFIED} points, a podium finish also pays ${first}, ${second} or ${third} token.`,
      ),
    )}
    ${kept && `<p class="vr-note">${kept}</p>`}
    ${phone.m.alliance ? boost(phone) : button('msGo', t('Choisir une alliance', 'Choose an alliance'), { id: 'alliance', look: 'vr-go vr-wide' })}
  `);
}

function boost(phone: Phone): string {
  const { round, me, wallet } = phone.m.duel;
  // No boost is offered after a change of alliance, because the rules refuse it while the entry
  // belongs to the former banner.
  if (strayed(phone)) return '';
  // The wallet remembers the cup in which the boost was used, while the entry's flag lasts one
  // round. Used in round 6, the boost reads as active there, and as spent in rounds 7 to 11.
  if (wallet.boost === cupOf(round)) {
    return `<p class="vr-note good">${
      me?.boost
        ? t('Points doublés pour la suite de cette manche.', 'Double points for the rest of this round.')
        : t('Bonus utilisé pour cette coupe.', 'Boost used this cup.')
    }</p>`;
  }
  // The button's id is the round on display. The rules accept only the running round, so a tap on
  // a page left open past the round's end cannot spend the boost on the next one.
  return `
    ${tiny(
      t(
        'Une fois par coupe, double tes prochains points jusqu’à la fin de la manche.',
        'Once per cup, double your next points until this round ends.',
      ),
    )}
    ${control(phone, 'duBoost', t('Utiliser mon bonus ×2', 'Use my ×2 boost'), { id: round, disabled: (me?.points ?? 0) >= CAP })}
  `;
}

function tasks(phone: Phone): string {
  const { round, me } = phone.m.duel;
  // A task without a third value counts every single unit. The gain shown is already doubled under
  // a boost, whereas the total is in units and not in points.
  const line = ([kind, worth, step = 1]: CupTask) => {
    const gain = `+${worth * (me?.boost ? 2 : 1)} pts / ${step} · Total ${n(me?.counts[kind])}`;
    return row(goalSign(kind, `<b>${goalName(kind)}</b><br><small>${gain}</small>`), goButton(kind));
  };
  return panel(`
    <h3>${t('Marquer des points', 'Score points')}</h3>
    ${rows(...disciplineOf(round).tasks.map(line))}
  `);
}

function members(phone: Phone): string {
  // The list follows the banner that the commander scores for, so after a move it still shows the
  // former team.
  const { members: list } = phone.m.duel;
  if (!list.length) return '';
  return panel(`
    <h3>${t('Sous ta bannière', 'Under your banner')}</h3>
    ${rows(...list.map(({ id, points, boost: doubled }) => row(playerName(phone, id) + (doubled ? ' ×2' : ''), `<b>${n(points)}</b>`)))}
  `);
}

function lastResult(phone: Phone): string {
  // The award joins podium tokens and milestones, although the milestones were paid during the
  // round.
  const { last } = phone.m.duel.wallet;
  if (!last) return '';
  return panel(`
    <h3>${t('Dernier résultat', 'Last result')}</h3>
    ${row(`<b>${esc(last.name)} · #${last.rank || '–'}</b>`, `<b class="vr-gold">${tokens(last.award)}</b>`)}
    ${tiny(`${label(disciplineOf(last.round))} · ${n(last.points)} pts`)}
  `);
}

function roundPage(phone: Phone): string {
  const { round, rows: board, wallet } = phone.m.duel;
  // A round ends where the next begins: round 8 ends at 9 × PERIOD, and is titled round 3 of 6.
  const left = clock((round + 1) * PERIOD - phone.v.time);
  const names = headings();
  const cover = banner(
    scene(round),
    title(`${t('Manche ', 'Round ')}${(round % CUP_ROUNDS) + 1} / ${CUP_ROUNDS} · ${left}`, label(disciplineOf(round))),
  );
  const ranking = panel(`
    <h3>${t('Classement de la manche', 'Round standings')}</h3>
    ${standings(phone, board)}
    ${tiny(
      t(
        'Le meilleur score compte en entier. Les deux suivants ajoutent un quart chacun.',
        'The best contribution counts in full. The next two add one quarter each.',
      ),
    )}
  `);
  const links = `
    ${button('duStore', `<span class="vr-flex">${names.duStore}</span><b>${tokens(wallet.tokens)}</b> ›`, { look: 'vr-wide vr-open' })}
    ${button('duCup', `<span class="vr-flex">${names.duCup}</span> ›`, { look: 'vr-wide vr-open' })}
  `;
  return cover + pair(contribution(phone) + tasks(phone), links + ranking + members(phone) + lastResult(phone));
}

// The cup.

function table(phone: Phone): string {
  const { round, table: list, wallet, champions } = phone.m.duel;
  const { contender } = wallet;
  // A contender stays in the wallet until a later cup replaces it, so its cup is compared to keep
  // an old banner from showing as the current one.
  return panel(`
    ${standings(phone, list)}
    ${contender?.cup === cupOf(round) ? `<p>${t('Ta bannière · ', 'Your banner · ')}<b>${esc(contender.name)}</b></p>` : ''}
    ${champions.length ? `<p>${t('Coupe précédente · ', 'Previous cup · ')}${champions.map(esc).join(', ')}</p>` : ''}
  `);
}

/** One of the cup's six rounds: its result once it is closed, else what counts in it. */
function stage(phone: Phone, index: number): string {
  const { round } = phone.m.duel;
  // Turns the place in the cup into a full round number. During round 8 the cup is 1, so index 0
  // stands for round 6.
  const at = cupOf(round) * CUP_ROUNDS + index;
  // The list of closed rounds reaches back into the previous cup. During round 8 it can hold 2 to
  // 7, and matching by full number leaves 2 to 5 out.
  const closed = phone.m.duel.last.find((result) => result.round === at);
  const live = at === round ? t(' · En cours', ' · Live') : '';
  const goals = ROUNDS[index]!.tasks.map(([kind]) => goalName(kind)).join(' · ');
  // A closed stage shows its standings in place of its goals.
  return panel(`
    <div class="du-stage">
      ${scene(index)}
      <div><h3>${index + 1} · ${label(ROUNDS[index])}${live}</h3>${closed ? '' : tiny(goals)}</div>
    </div>
    ${closed ? standings(phone, closed.rows) : ''}
  `);
}

function cupPage(phone: Phone): string {
  const { round, wallet } = phone.m.duel;
  const cup = cupOf(round);
  // Time left until the whole cup ends, not just the round.
  const left = clock((cup + 1) * PERIOD * CUP_ROUNDS - phone.v.time);
  const cover = plaque(
    picture('crests', 0),
    title(`${left} · ${t('Victoires ', 'Wins ')}${n(wallet.wins)}`, `${t('Coupe ', 'Cup ')}${n(cup + 1)}`),
  );
  // The fourth value also serves all ranks below fourth, because the rules clamp the rank to the
  // length of the table.
  const [first, second, third, lower] = TABLE_POINTS;
  const rules = howTo(
    t(
      `Six manches de ${spelled(PERIOD / 60)} minutes de jeu. Chaque alliance qui marque reçoit ${first}, ${second}, ${third} ou ${lower} point selon son rang. La finale compte double.`,
      `Six rounds of ${inEnglish(PERIOD / 60)} minutes of play. Each scoring alliance earns ${first}, ${second}, ${third} or ${lower} point by rank. The final counts double.`,
    ),
    t(
      `La première bannière avec laquelle tu termines une manche à ${QUALIFIED} points ou plus te représente pour le trophée. Si elle gagne, tu reçois ${spelled(TROPHY_TOKENS)} jetons.`,
      `The first banner you finish a round with at ${QUALIFIED} points or more represents you for the trophy. If it wins, you earn ${inEnglish(TROPHY_TOKENS)} tokens.`,
    ),
  );
  return cover + table(phone) + ROUNDS.map((_, index) => stage(phone, index)).join('') + rules;
}

// The exchange.

function parcel(phone: Phone, item: ShopItem): string {
  const { cost, n: count } = SHOP[item];
  // Parts are kept on the drone, which a commander may not have yet; the other goods sit on the
  // commander under the item's own name.
  const stock = item === 'parts' ? phone.m.drone?.parts : phone.m[item];
  const offer = `${tokens(cost)} · ${t('Échanger', 'Trade')}`;
  return panel(`
    <div class="du-parcel">
      ${picture(...PARCELS[item])}
      <div>
        <b>${label(SHOP[item])} ×${count}</b>
        ${tiny(`${t('En réserve · ', 'In stock · ')}${n(stock)}`)}
      </div>
      ${control(phone, 'duBuy', offer, { id: item, look: 'vr-blue', disabled: phone.m.duel.wallet.tokens < cost })}
    </div>
  `);
}

function storePage(phone: Phone): string {
  const { wallet } = phone.m.duel;
  // Lifetime tokens never fall with a purchase, so this figure can exceed the balance below it.
  const earned = `${t('Jetons gagnés · ', 'Lifetime tokens · ')}${n(wallet.earned)}`;
  return `
    ${plaque(picture('crests', 4), title(earned, headings().duStore))}
    ${panel(`
      ${row(`<h3>${t('Solde', 'Balance')}</h3>`, `<b class="vr-gold">${tokens(wallet.tokens)}</b>`)}
      ${tiny(
        t(
          'Tes jetons restent disponibles après chaque coupe et chaque saison.',
          'Tokens carry over between cups and seasons.',
        ),
      )}
    `)}
    ${(Object.keys(SHOP) as ShopItem[]).map((item) => parcel(phone, item)).join('')}
  `;
}

/**
 * The keys match those of headings and the ids of the buttons that open the pages.
 */
export const dialogs: Screens['dialogs'] = { duHome: roundPage, duCup: cupPage, duStore: storePage };

/**
 * Ids are passed on unchanged: the round for a boost, the item for a purchase. The rules decide
 * whether either is valid.
 */
export const taps: Screens['taps'] = {
  duBoost: (phone, id) => phone.send({ type: 'duelBoost', id }),
  duBuy: (phone, id) => phone.send({ type: 'duelBuy', id }),
};
