import { MIN_TROOPS } from '../../progression/sorties/tables.ts';
import type { PhoneSnapshot } from '../../../frames.ts';
import type { LaneReport } from '../../battles/lane/report.ts';
import * as formations from '../../progression/formations/panel.ts';
import * as hub from '../../territory/hub/panel.ts';
import { position } from '../city/placement.ts';
import { operation, operations } from '../kit/armies.ts';
import { baseAt, isMarch, relevant } from '../kit/board.ts';
import { back, centerMap, closeDialog, closeZoom, openDialog, scrollTop } from '../kit/navigation.ts';
import { note, unavailable } from '../kit/orders.ts';
import type { Operation, Phone } from '../kit/phone.ts';
import { t, told } from '../kit/text.ts';
import { laneAudio } from '../lane/sound.ts';
import { resultId } from '../lane/words.ts';
import { loadReadMarks } from '../news/activity.ts';
import { receiveFilm } from '../siege-film/film.ts';
import { prepareSiege } from '../siege-film/pictures.ts';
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
  } satisfies Partial<Phone>);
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
  openDialog(phone, 'laneResult');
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

/** Loads the pictures of sieges that are about to begin. */
function prepareSieges(phone: Phone): void {
  for (const rally of phone.v.rallies) {
    if (rally.phase !== 'march' || !relevant(phone, rally)) continue;
    prepareSiege(baseAt(phone, rally.tile)?.alliance ?? null);
  }
}

/** Takes a snapshot: what it starts, confirms and ends, then the screen. */
export function update(phone: Phone, snapshot: PhoneSnapshot): void {
  if (!snapshot.me) return;
  const now = performance.now();
  const before = phone.v as PhoneSnapshot | undefined;
  const reset = !before || before.campaign !== snapshot.campaign || before.me.id !== snapshot.me.id;
  const knownRallies = new Set(before?.rallies.map(({ id }) => id));
  const shownBattle = phone.battle?.key;
  const newestReport = before?.me.laneReports[0];
  const followedBefore = before && followed(phone);

  phone.v = snapshot;
  if (reset) restart(phone);

  const order = followed(phone);
  if (followedBefore && !order && !reset) phone.watching = null;
  const onMap = phone.embedded || phone.tab === 'world';
  phone.battle = onMap && order && !isMarch(order) ? order : null;
  if (phone.embedded && phone.tab === 'world' && !phone.battle) phone.tab = 'base';

  const rollover = !reset && phone.selectedSeason !== null && snapshot.season !== phone.selectedSeason;
  if (reset || rollover || !snapshot.tiles[phone.tile]) openMap(phone, reset || rollover);

  confirmPlacement(phone, now);
  confirmSquad(phone, now);
  const { war } = phone.chosen;
  if (phone.dialog === 'deploy') war.amount = Math.min(war.amount, Math.max(MIN_TROOPS, phone.m.available));
  if (!reset) showRecruit(phone);
  if (reset || phone.battle?.key !== shownBattle) changeBattle(phone, reset ? undefined : shownBattle, newestReport);
  if (order && followedBefore && isBattle(order) !== isBattle(followedBefore)) centerMap(phone, order.tile);

  showNotice(phone);
  if (unavailable(phone)) {
    phone.drag = null;
    phone.nextX = null;
  }
  if (phone.film?.pending && (snapshot.notice || now >= phone.film.pending)) phone.film.pending = 0;
  prepareSieges(phone);
  receiveFilm(phone, reset);
  hub.receive(phone);
  const free = !phone.film && !phone.placement && !phone.battle;
  if (rollover && !phone.embedded && free && ['', 'intel', 'deploy', 'stronghold'].includes(phone.dialog)) {
    closeDialog(phone);
    hub.rollover(phone);
  }
  laneAudio(phone);
  phone.render();

  const answered = snapshot.rallies.some(
    ({ id, tile, requester }) => tile === phone.tile && requester === phone.m.id && !knownRallies.has(id),
  );
  if (!reset && answered && phone.dialog === 'stronghold') {
    phone.regions.modal.querySelector('.vr-content')?.scrollTo(0, 0);
  }
}
