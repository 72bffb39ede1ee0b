import { MIN_TROOPS } from '../../progression/sorties/tables.ts';
import type { PhoneSnapshot } from '../../../frames.ts';
import type { LaneReport } from '../../battles/lane/report.ts';
import * as formations from '../../progression/formations/panel.ts';
import * as hub from '../../territory/hub/panel.ts';
import { position } from '../city/placement.ts';
import { operation, operations } from '../kit/armies.ts';
import { isMarch } from '../kit/board.ts';
import { back, centerMap, closeDialog, closeZoom, openDialog, scrollTop, unasked } from '../kit/navigation.ts';
import { note, unavailable } from '../kit/orders.ts';
import type { Operation, Phone } from '../kit/phone.ts';
import { t, told } from '../kit/text.ts';
import { laneAudio } from '../lane/sound.ts';
import { resultId } from '../lane/result-id.ts';
import { loadReadMarks } from '../news/activity.ts';
import { receiveFilm } from '../siege-film/film.ts';
import { findDepartures } from '../war/departure.ts';
import { recallDrafts } from './drafts.ts';
import { freshChoices } from './features.ts';

/** Milliseconds for which an order waits for the snapshot that confirms it. */
const PLACEMENT_WAIT = 1700;
const SQUAD_WAIT = 3000;
/** Play seconds after which the seat's notice is no news. */
const NOTICE_AGE = 5;
/** The city's least zoom on a building that has just found its place. */
const SETTLED_ZOOM = 1.05;

const isBattle = (order: Operation | undefined) => !!order && !isMarch(order);

/** Another seat or campaign: nothing of the last one stays. */
function restart(phone: Phone): void {
  Object.assign(phone, {
    tab: 'base',
    building: 'hq',
    hero: 'nova',
    chosen: freshChoices(),
    armed: '',
    asked: {},
    lastNotice: '',
    message: '',
    until: 0,
    lastRecruit: phone.m.lastRecruit?.serial ?? 0,
    journalReturn: null,
    clearMap: false,
    placement: null,
    priorCity: null,
    centerSite: null,
    cityFocus: null,
    watching: null,
    setOut: 'base',
  } satisfies Partial<Phone>);
  recallDrafts(phone);
  loadReadMarks(phone);
  closeDialog(phone);
  const fight = operations(phone).find(isBattle);
  if (fight) {
    phone.watching = fight.army;
    phone.tab = 'world';
  }
}

const followed = (phone: Phone) => (phone.watching === null ? undefined : operation(phone, phone.watching));

/** The target nearest to the headquarters; the list follows the board, where an ally's frontier may come first. */
function nearestTarget(phone: Phone): number {
  const { home, targets } = phone.m;
  const { w } = phone.v;
  const away = (id: number) => Math.hypot((id % w) - (home % w), Math.floor(id / w) - Math.floor(home / w));
  return targets.reduce((best, id) => (away(id) < away(best) ? id : best), targets[0] ?? home);
}

/** The map of another season, or a first look at one. */
function openMap(phone: Phone, fresh: boolean): void {
  if (fresh) Object.assign(phone.mapCam, { zoom: closeZoom(phone), freePan: false });
  phone.chosen.war.query = '';
  phone.selectedSeason = phone.v.season;
  centerMap(phone, followed(phone)?.tile ?? nearestTarget(phone));
}

function confirmPlacement(phone: Phone, now: number): void {
  const { placement, priorCity } = phone;
  if (!placement) return;
  const { id, x, y, pending } = placement;
  const placed = Object.hasOwn(phone.m.layout, id) ? phone.m.layout[id] : undefined;
  if (pending !== undefined && placed?.x === x && placed.y === y) {
    Object.assign(phone, { placement: null, priorCity: null, centerSite: { x, y }, cityFocus: id });
    phone.cityCam.zoom = Math.max(SETTLED_ZOOM, priorCity?.camera.zoom ?? 1);
    phone.clearMap = priorCity?.clear ?? false;
    note(phone, t('Position enregistrée', 'Position saved'));
  } else if (pending === undefined || now - pending >= PLACEMENT_WAIT) position(phone, x, y);
}

function confirmSquad(phone: Phone, now: number): void {
  const { lineup } = phone.chosen.heroes;
  if (phone.dialog !== 'teamEditor' || !lineup?.pending) return;
  if (!formations.confirmed(phone, lineup)) {
    if (now - lineup.pending >= SQUAD_WAIT) lineup.pending = 0;
    return;
  }
  lineup.pending = 0;
  const draft = formations.unsaved(phone);
  if (draft) {
    phone.chosen.heroes.lineup = draft;
    scrollTop(phone);
    note(phone, t('Équipe enregistrée. Il reste ce brouillon.', 'Squad saved. This draft is still open.'));
    return;
  }
  back(phone);
  if ((phone.dialog as string) === 'deploy') phone.chosen.war.selection = lineup.army;
  note(phone, t('Composition enregistrée', 'Squad saved'));
}

function showRecruit(phone: Phone): void {
  const recruit = phone.m.lastRecruit;
  if (!recruit || recruit.serial === phone.lastRecruit) return;
  phone.lastRecruit = recruit.serial;
  openDialog(phone, 'reveal');
  phone.hero = recruit.id;
  scrollTop(phone);
}

/** Another battle on the screen, or none any more. `ended` is the one that was there, `known` the newest report then. */
function changeBattle(phone: Phone, ended: string | undefined, known: LaneReport | undefined): void {
  const { battle } = phone;
  Object.assign(phone, { drag: null, nextX: null, gesture: null, manual: false });
  phone.heldAim = battle?.aim ?? battle?.x ?? 0.5;
  closeDialog(phone);
  phone.regions.scroll.scrollTop = 0;
  const order = followed(phone);
  if (order) centerMap(phone, order.tile);
  if (!ended || battle) return;
  const report = phone.m.laneReports.find(({ key }) => key === ended);
  const isNew = report && (!known || report.at > known.at || (report.at === known.at && report.key !== known.key));
  if (!isNew) return;
  // An expedition has no place on the map, so its squad comes home to where the player sent it off.
  if (report.expedition) phone.tab = phone.setOut;
  openDialog(phone, 'laneResult');
  unasked(phone.regions.modal);
  phone.resultKey = resultId(report);
}

function showNotice(phone: Phone): void {
  const { notice, time } = phone.v;
  const own = phone.m.notice;
  const news = notice ?? (own && time - own.at < NOTICE_AGE ? own : null);
  const text = news ? JSON.stringify(news) : '';
  if (news && text !== phone.lastNotice) note(phone, told(news));
  phone.lastNotice = text;
}

/** What the screen showed before a snapshot came, and how the snapshot differs. */
interface Change {
  /** Another seat or campaign. */
  reset: boolean;
  followed: Operation | undefined;
  battle: string | undefined;
  report: LaneReport | undefined;
  rallies: ReadonlySet<string>;
  alliance: string | null | undefined;
}

function changeTo(phone: Phone, { campaign, me }: PhoneSnapshot): Change {
  const before = phone.v as PhoneSnapshot | undefined;
  return {
    reset: !before || before.campaign !== campaign || before.me.id !== me.id,
    followed: before && followed(phone),
    battle: phone.battle?.key,
    report: before?.me.laneReports[0],
    rallies: new Set(before?.rallies.map(({ id }) => id)),
    alliance: before?.me.alliance,
  };
}

/** The operation that the player watches may have ended, or become a battle. */
function follow(phone: Phone, { reset, followed: last }: Change): void {
  const order = followed(phone);
  if (last && !order && !reset) phone.watching = null;
  const onMap = phone.embedded || phone.tab === 'world';
  phone.battle = onMap && order && !isMarch(order) ? order : null;
  if (phone.embedded && phone.tab === 'world' && !phone.battle) phone.tab = 'base';
}

function showBattle(phone: Phone, { reset, followed: last, battle, report }: Change): void {
  if (reset || phone.battle?.key !== battle) changeBattle(phone, reset ? undefined : battle, report);
  const order = followed(phone);
  if (order && last && isBattle(order) !== isBattle(last)) centerMap(phone, order.tile);
}

/** Ends what was waiting for an answer, and fits the player's choices to what is possible now. */
function settleChoices(phone: Phone, now: number): void {
  confirmPlacement(phone, now);
  confirmSquad(phone, now);
  const { war } = phone.chosen;
  if (phone.dialog === 'deploy') war.amount = Math.min(war.amount, Math.max(MIN_TROOPS, phone.m.available));
}

function receiveFilms(phone: Phone, now: number, reset: boolean): void {
  if (phone.film?.pending && (phone.v.notice || now >= phone.film.pending)) phone.film.pending = 0;
  receiveFilm(phone, reset);
}

/** A new season is announced where nothing more urgent is open. */
function announceSeason(phone: Phone): void {
  const free = !phone.embedded && !phone.film && !phone.placement && !phone.battle;
  if (!free || !['', 'intel', 'deploy', 'stronghold'].includes(phone.dialog)) return;
  closeDialog(phone);
  hub.rollover(phone);
}

/** An own call for help at the open headquarters has been answered: its sheet shows the rally at its head. */
function showAnswer(phone: Phone, known: ReadonlySet<string>): void {
  if (phone.dialog !== 'stronghold') return;
  const isNew = ({ id, tile, requester }: PhoneSnapshot['rallies'][number]) =>
    tile === phone.tile && requester === phone.m.id && !known.has(id);
  if (phone.v.rallies.some(isNew)) phone.regions.modal.querySelector('.vr-content')?.scrollTo(0, 0);
}

/** Who joins from far down the list sees the alliance from its banner on. */
function showAlliance({ m, tab, regions }: Phone, known: Change['alliance']): void {
  if (tab === 'alliance' && m.alliance !== known) regions.scroll.scrollTop = 0;
}

/** Takes a snapshot: what it starts, confirms and ends, then the screen. */
export function update(phone: Phone, snapshot: PhoneSnapshot): void {
  if (!snapshot.me) return;
  const now = performance.now();
  const change = changeTo(phone, snapshot);
  const { reset } = change;
  phone.v = snapshot;
  if (reset) restart(phone);

  follow(phone, change);
  const rollover = !reset && phone.selectedSeason !== null && snapshot.season !== phone.selectedSeason;
  // Inside the main front a city has no sectors.
  const astray = !phone.embedded && !snapshot.tiles[phone.tile];
  if (reset || rollover || astray) openMap(phone, reset || rollover);
  settleChoices(phone, now);
  findDepartures(phone);
  if (!reset) showRecruit(phone);
  showBattle(phone, change);

  showNotice(phone);
  if (unavailable(phone)) Object.assign(phone, { drag: null, nextX: null });
  receiveFilms(phone, now, reset);
  hub.receive(phone);
  if (rollover) announceSeason(phone);
  laneAudio(phone);
  phone.render();
  if (reset) return;
  showAnswer(phone, change.rallies);
  showAlliance(phone, change.alliance);
}
