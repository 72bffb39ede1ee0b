import type { PhoneSnapshot } from '../../../frames.ts';
import type { LaneReport } from '../../battles/lane/report.ts';
import { prepareSiege } from '../siege-film/renderer.ts';
import { resultId } from '../kit/markup.ts';
import type { Operation, Shell } from '../kit/state.ts';

/** Milliseconds for which an order waits for the snapshot that confirms it. */
const PLACEMENT_WAIT = 1700;
const SQUAD_WAIT = 3000;
/** Play seconds after which the seat's notice is no news. */
const NOTICE_AGE = 5;
/** The city's least zoom on a building that has just found its place. */
const SETTLED_ZOOM = 1.05;

const isBattle = (order: Operation | undefined) => !!order && !('kind' in order);

/** Takes snapshots: what they start, confirm and end, then the screen. */
export function updater(shell: Shell): (snapshot: PhoneSnapshot) => void {
  const { state, screens, panels, embedded, t } = shell;

  function restart(): void {
    Object.assign(state, {
      tab: 'base',
      building: 'hq',
      hero: 'nova',
      draft: '',
      welcomeId: null,
      lastNotice: '',
      message: '',
      until: 0,
      lastRecruit: shell.m.lastRecruit?.serial ?? 0,
      journalReturn: null,
      clearMap: false,
      placement: null,
      priorCity: null,
      centerSite: null,
      cityFocus: null,
      lineup: null,
      selection: 0,
      filter: 'all',
      catalog: 'all',
      district: 'all',
      watching: null,
    });
    shell.loadReadMarks();
    shell.close();
    shell.roomDraft = '';
    shell.squadEditor.reset();
    for (const panel of shell.extensions) panel.reset?.();
    const fight = shell.operations().find(isBattle);
    if (fight) {
      state.watching = fight.army;
      state.tab = 'world';
    }
  }

  const followed = () => (state.watching === null ? undefined : shell.operation(state.watching));

  /** The target nearest to the headquarters; the list follows the board, where an ally's frontier may come first. */
  function nearestTarget(): number {
    const { home, targets } = shell.m;
    const { w } = shell.v;
    const away = (id: number) => Math.hypot((id % w) - (home % w), Math.floor(id / w) - Math.floor(home / w));
    return targets.reduce((best, id) => (away(id) < away(best) ? id : best), targets[0] ?? home);
  }

  /** The map of another season, or a first look at one. */
  function openMap(fresh: boolean): void {
    if (fresh) Object.assign(state.mapCam, { zoom: shell.closeZoom(), freePan: false });
    state.mapQuery = '';
    state.selectedSeason = shell.v.season;
    shell.centerMap(followed()?.tile ?? nearestTarget());
  }

  function confirmPlacement(now: number): void {
    const { placement, priorCity } = state;
    if (!placement) return;
    const { id, x, y, pending } = placement;
    const placed = Object.hasOwn(shell.m.layout, id) ? shell.m.layout[id] : undefined;
    if (pending !== undefined && placed?.x === x && placed.y === y) {
      Object.assign(state, { placement: null, priorCity: null, centerSite: { x, y }, cityFocus: id });
      state.cityCam.zoom = Math.max(SETTLED_ZOOM, priorCity?.camera.zoom ?? 1);
      state.clearMap = priorCity?.clear ?? false;
      shell.note(t('Position enregistrée', 'Position saved'));
    } else if (pending === undefined || now - pending >= PLACEMENT_WAIT) screens.placement.position(x, y);
  }

  function confirmSquad(now: number): void {
    const { lineup } = state;
    if (state.dialog !== 'teamEditor' || !lineup?.pending) return;
    if (!shell.squadEditor.confirmed(lineup)) {
      if (now - lineup.pending >= SQUAD_WAIT) lineup.pending = 0;
      return;
    }
    lineup.pending = 0;
    const draft = shell.squadEditor.unsaved();
    if (draft) {
      state.lineup = draft;
      shell.scrollTop();
      shell.note(t('Équipe enregistrée. Il reste ce brouillon.', 'Squad saved. This draft is still open.'));
      return;
    }
    shell.back();
    if (shell.currentDialog() === 'deploy') state.selection = lineup.army;
    shell.note(t('Composition enregistrée', 'Squad saved'));
  }

  function showRecruit(): void {
    const recruit = shell.m.lastRecruit;
    if (!recruit || recruit.serial === state.lastRecruit) return;
    state.lastRecruit = recruit.serial;
    shell.open('reveal');
    state.hero = recruit.id;
    shell.scrollTop();
  }

  /** Another battle on the screen, or none any more. `ended` is the one that was there, `known` the newest report then. */
  function changeBattle(ended: string | undefined, known: LaneReport | undefined): void {
    const { battle } = state;
    Object.assign(state, { drag: null, nextX: null, gesture: null, manual: false });
    state.heldAim = battle?.aim ?? battle?.x ?? 0.5;
    shell.close();
    shell.regions.scroll.scrollTop = 0;
    const order = followed();
    if (order) shell.centerMap(order.tile);
    if (!ended || battle) return;
    const report = shell.m.laneReports.find(({ key }) => key === ended);
    const isNew = report && (!known || report.at > known.at || (report.at === known.at && report.key !== known.key));
    if (!isNew) return;
    shell.open('laneResult');
    state.resultKey = resultId(report);
  }

  function showNotice(): void {
    const { notice, time } = shell.v;
    const own = shell.m.notice;
    const news = notice ?? (own && time - own.at < NOTICE_AGE ? own : null);
    const text = news ? JSON.stringify(news) : '';
    if (news && text !== state.lastNotice) shell.note(t(news.fr, news.en || news.fr));
    state.lastNotice = text;
  }

  /** Loads the pictures of sieges that are about to begin. */
  function prepareSieges(): void {
    for (const rally of shell.v.rallies) {
      if (rally.phase !== 'march' || !screens.bases.relevant(rally)) continue;
      prepareSiege(screens.bases.baseAt(rally.tile)?.alliance ?? null);
    }
  }

  return (snapshot) => {
    if (!snapshot.me) return;
    const now = performance.now();
    const before = state.v;
    const reset = !before || before.campaign !== snapshot.campaign || before.me.id !== snapshot.me.id;
    const knownRallies = new Set(before?.rallies.map(({ id }) => id));
    const shownBattle = state.battle?.key;
    const newestReport = before?.me.laneReports[0];
    const followedBefore = before && followed();

    state.v = snapshot;
    if (reset) restart();

    const order = followed();
    if (followedBefore && !order && !reset) state.watching = null;
    const onMap = embedded || state.tab === 'world';
    state.battle = onMap && order && !('kind' in order) ? order : null;
    if (embedded && state.tab === 'world' && !state.battle) state.tab = 'base';

    const rollover = !reset && state.selectedSeason !== null && snapshot.season !== state.selectedSeason;
    if (reset || rollover || !snapshot.tiles[state.tile]) openMap(reset || rollover);

    confirmPlacement(now);
    confirmSquad(now);
    if (state.dialog === 'deploy') state.amount = Math.min(state.amount, Math.max(5, shell.m.available));
    if (!reset) showRecruit();
    if (reset || state.battle?.key !== shownBattle) changeBattle(reset ? undefined : shownBattle, newestReport);
    if (order && followedBefore && isBattle(order) !== isBattle(followedBefore)) shell.centerMap(order.tile);

    showNotice();
    if (shell.unavailable()) {
      state.drag = null;
      state.nextX = null;
    }
    if (state.film?.pending && (snapshot.notice || now >= state.film.pending)) state.film.pending = 0;
    prepareSieges();
    screens.film.receiveFilm(reset);
    panels.tarrowen.receive();
    const free = !state.film && !state.placement && !state.battle;
    if (rollover && !embedded && free && ['', 'intel', 'deploy', 'stronghold'].includes(state.dialog)) {
      shell.close();
      panels.tarrowen.rollover();
    }
    screens.laneCues.laneAudio();
    shell.render();

    const answered = snapshot.rallies.some(
      ({ id, tile, requester }) => tile === state.tile && requester === shell.m.id && !knownRallies.has(id),
    );
    if (!reset && answered && state.dialog === 'stronghold') {
      shell.regions.modal.querySelector('.vr-content')?.scrollTo(0, 0);
    }
  };
}
