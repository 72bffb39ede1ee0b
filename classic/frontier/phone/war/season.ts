/*
 * Builds the season tab as one HTML string from the phone's snapshot. One part holds the season
 * banner, links into other dialogs, the reset note, past winners and two rankings; the other lists
 * the season missions with their claim buttons. Both rankings reduce their entries to the same
 * small shape, sort them by score and share one row renderer. Nothing is stored here, so every
 * rendering reflects the current snapshot.
 */
import type { SeasonMission } from '../../ground/records.ts';
import { theme } from '../../ground/lookups.ts';
import { MISSIONS } from '../../ground/vocabulary.ts';
import { TOP_TIER } from '../../missions/journal/tables.ts';
import * as hub from '../../territory/hub/screens.ts';
import { THEMES } from '../../territory/hub/pieces.ts';
import * as passages from '../../territory/passages/screens.ts';
import { breachLink, duelLink } from '../alliance/alliance.ts';
import { own } from '../kit/lookups.ts';
import { button, launch, meter, pair, panel, row, tiny } from '../kit/markup.ts';
import { control } from '../kit/orders.ts';
import type { Phone } from '../kit/phone.ts';
import { banner, picture } from '../kit/pieces.ts';
import { numeric } from '../kit/stocks.ts';
import { tabs } from '../kit/tables.ts';
import { clock, desc, esc, label, n, t } from '../kit/text.ts';

/**
 * The common shape of alliances and players in a ranking. The two optional marks affect display
 * only: alliance adds a word after the name, mine wraps the row for highlighting.
 */
interface Contender {
  name: string;
  score: number;
  alliance?: boolean;
  mine?: boolean;
}

/**
 * A fixed total used for display; it is not derived from the stars themselves.
 */
const EXPEDITIONS = 60;

/**
 * Highest score first. Equal scores return 0, and since sorting is stable they keep the order in
 * which they were listed.
 */
const byScore = (a: { score: number }, b: { score: number }) => b.score - a.score;

/** "12 / 60": expeditions won. */
export const expeditionStars = (phone: Phone): string => `${phone.m.front.stars.length} / ${EXPEDITIONS}`;
/**
 * A function rather than a constant, so the text is looked up at each rendering.
 */
const tabName = (): string => t(...tabs.season);

function links(phone: Phone): string {
  // Tells whether a dialog has a heading registered on this phone. The season rewards link depends
  // on it, so it does not lead to a dialog the phone lacks; own keys count, inherited ones do not.
  const offered = (dialog: string) => Object.hasOwn(phone.headings, dialog);
  return [
    launch(
      'caHome',
      'calendar',
      t('Calendrier', 'Calendar'),
      t('Échéances et prochains défis', 'Deadlines and upcoming events'),
    ),
    offered('msSeason')
      ? launch(
          'msSeason',
          'pass',
          t('Parcours de saison', 'Season rewards'),
          t(`${TOP_TIER} paliers et emblèmes`, `${TOP_TIER} tiers and badges`),
          '',
          phone.counts.msSeason,
        )
      : '',
    passages.link(phone),
    duelLink(phone),
    breachLink(),
    launch('exBook', 'tarrowen', t('Expéditions', 'Expeditions'), expeditionStars(phone)),
    launch('msBook', 'journal', t('Journal de campagne', 'Campaign journal'), '', '', phone.m.operationsBook?.ready),
    launch('msEvent', 'torch', t('Événement en cours', 'Current event')),
    launch('twWorld', 'castle', t('Tarrowen du monde', 'World tarrowen')),
    launch('dailies', 'gift', t('Événements du jour', 'Daily events')),
  ].join('');
}

function scene({ v }: Phone): string {
  // left counts down, so the meter shows its complement: 30 of 120 remaining fills it to 0.75.
  const { season, left, duration } = v;
  return banner(
    picture('seasons', THEMES + theme(v)),
    `<small>${tabName()} ${season} · <time>${clock(left)}</time></small><b>${label(v.theme)}</b>
    ${meter(1 - left / duration)}<span>${desc(v.theme)}</span>`,
  );
}

const reset = (): string =>
  tiny(
    t(
      'À la prochaine saison, les territoires sont remis en jeu. Tu conserves ta base et tes héros.',
      'Territory resets next season. You keep your base and heroes.',
    ),
  );

function history(phone: Phone): string {
  const book = hub.season(phone);
  const past = phone.v.history;
  // The hub's own history takes precedence. The simple list is built only when the hub returns
  // nothing and past seasons exist; with neither, the empty result is passed on and no panel
  // appears.
  if (book || !past.length) return book;
  const rows = past.map(({ season, name, score }) =>
    row(`${tabName()} ${season} · ${esc(name)}`, `<b>${n(score)} pts</b>`),
  );
  return panel(`<h3>${t('Palmarès', 'Hall of fame')}</h3>${rows.join('')}`);
}

/**
 * The index comes from map and starts at 0, hence the added 1. Contenders with equal scores still
 * get consecutive places.
 */
function standing({ name, score, alliance, mine }: Contender, index: number): string {
  const side = alliance ? ` · ${t('Alliance', 'Alliance')}` : '';
  const content = row(`<b class="vr-level">${index + 1}.</b> ${esc(name)}${side}`, `<b>${n(score)} pts</b>`);
  return mine ? `<div class="own">${content}</div>` : content;
}

/** Alliances stay ahead of players with the same score. */
function titleRace(phone: Phone): string {
  const { alliances, players } = phone.v;
  const { id, alliance: side } = phone.m;
  // Alliances are listed first, and the stable sort keeps them there on a tie. Players in an
  // alliance are left out because their alliance stands for them, so the highlighted row is the
  // alliance for a member and the player's own for an independent.
  const contenders: Contender[] = [
    ...alliances.map(({ id: key, name, score }) => ({ name, score, alliance: true, mine: key === side })),
    ...players
      .filter(({ alliance }) => !alliance)
      .map(({ id: key, name, score }) => ({ name, score, mine: key === id })),
  ];
  return panel(`
    <h3>${t('Course au titre', 'Season standings')}</h3>
    <p>${t(
      'Les alliances et les joueurs indépendants se disputent le titre.',
      'Alliances and independent players compete for the title.',
    )}</p>
    <div class="wa-ranking">${contenders.sort(byScore).map(standing).join('')}</div>
  `);
}

function playerRanking(phone: Phone): string {
  // The map call creates a new array, so sorting in place below leaves the order of the snapshot's
  // players untouched. Unlike the title race, this list includes members of alliances.
  const players = phone.v.players.map(({ id, name, score }) => ({ name, score, mine: id === phone.m.id }));
  return panel(`
    <h3>${t('Classement individuel', 'Player standings')}</h3>
    <div class="wa-ranking">${players.sort(byScore).map(standing).join('')}</div>
    ${button('alliance', t('Classement des alliances →', 'Alliance standings →'), { look: 'vr-wide' })}
  `);
}

function missionCard(phone: Phone, { id, goal, reward, progress, claimed }: SeasonMission): string {
  const entry = own(MISSIONS, id);
  // Gives an empty string until the goal is reached. It is called only for missions not yet
  // claimed, so a finished mission shows either the button or the note of receipt; with progress 3
  // of 12 it shows neither, and the meter stands at a quarter.
  const claim = () =>
    progress >= goal
      ? control(phone, 'claim', t('Récupérer', 'Claim'), { id, look: 'vr-blue vr-wide', about: label(entry) })
      : '';
  return panel(`
    ${row(`<h3>${label(entry)}</h3>`, numeric('cores', reward))}
    <p>${desc(entry)}\u3000<b>${n(progress)} / ${n(goal)}</b></p>
    <div class="good">${meter(progress / goal)}</div>
    ${claimed ? `<p class="vr-good">✓ ${t('Récompense reçue', 'Reward claimed')}</p>` : claim()}
  `);
}

/**
 * Missions appear in the order of the snapshot, and claimed ones stay in the list.
 */
export const season = (phone: Phone): string =>
  pair(
    scene(phone) + links(phone) + reset() + history(phone) + titleRace(phone) + playerRanking(phone),
    tiny(t('Missions de saison', 'Season missions')) +
      phone.m.missions.map((entry) => missionCard(phone, entry)).join(''),
  );
