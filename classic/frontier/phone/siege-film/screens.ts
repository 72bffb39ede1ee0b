/*
 * Turns a siege film into HTML and keeps it moving between renders. `theater` writes the whole
 * layer from the film's state, while `paint` draws the canvas, feeds the sound and updates the
 * elements marked `data-sf`. Both take their numbers from `readings`, so a fresh render and the
 * next frame agree. Live sieges and recordings share one state object, and its `replay` flag
 * decides where life values come from, which controls appear and which taps have an effect. Taps
 * and sliders alter that state or send an order; they draw nothing themselves.
 */
import './film.css';
import { inEnglish, spelled } from '../../../../shared/typography.ts';
import type { RallyView } from '../../battles/rally/rules.ts';
import type { CombatEvent, SiegeCombat, SiegeFighter, SiegePools, SiegeSide } from '../../battles/siege/rules.ts';
import { sideOf } from '../../battles/tactics/rules.ts';
import { DURATION, LIMIT, WINDOW } from '../../battles/tactics/tables.ts';
import { comma } from '../../ground/gains.ts';
import { HEROES } from '../../ground/vocabulary.ts';
import { baseAt, player, relevant } from '../kit/board.ts';
import { art, heroName, unspoken } from '../kit/heroes.ts';
import { icon, line } from '../kit/icons.ts';
import { button, meter, panel } from '../kit/markup.ts';
import { unavailable } from '../kit/orders.ts';
import { crop } from '../kit/pieces.ts';
import type { FilmState, Painter, Phone, Screens } from '../kit/phone.ts';
import { clock, esc, lang, n, t, told } from '../kit/text.ts';
import { verdict } from '../kit/verdict.ts';
import { outcome } from '../news/reports.ts';
import type { Order } from '../../engine/commands.ts';
import { muteSiegeAudio } from './audio.ts';
import { closeFilm, isOver, openFilm, rallyOf, recordOf } from './film.ts';
import { present, SIDES } from './formation.ts';
import { powers, tacticalControls } from './orders.ts';
import { ARMIES, groundOf, picturesAgainst } from './pictures.ts';
import { siegeDebrief } from './report.ts';
import { playSiege, unlockSiegeAudio } from './sound.ts';
import { drawSiege, siegeIsComing } from './stage.ts';
import { analysis, CHART_WIDTH, sideName } from './timeline.ts';

/** A jump starts this many seconds before the moment. */
const LEAD_IN = 0.65;
/** Milliseconds for which a siege power counts as on its way. */
const POWER_WAIT = 1300;
/** The last event at the shown time counts although the clock has fractions. */
const TOLERANCE = 0.001;

/** A film with something to show. */
type Running = FilmState & { data: SiegeCombat };

// What changes with every frame.

/** Texts and bars of a frame, by the name that their elements carry. */
interface Readings {
  /**
   * Keys are `clock`, `news` and the two sides. An element finds its text by carrying the same
   * word in `data-sf`; a bar's element adds `-bar` to its key.
   */
  texts: Record<string, string>;
  /** Filled shares, 0 to 1. */
  bars: Record<string, number>;
}

/**
 * Searches from the end of the list, so the events must be in order of time. At position 11.9995
 * an event at 12 already counts, because 12 is below 12.0005. Before the first event the answer is
 * undefined, and callers need their own fallback.
 */
const lastEvent = ({ data, position }: Running): CombatEvent | undefined =>
  data.events.findLast((event) => event.t <= position + TOLERANCE);

/** Why a live film stands still, or what the host tells; else what has just happened. */
function news(phone: Phone, film: Running): string {
  // This `paused` comes from the host's view and is not the pause button of a recording, which
  // sits in the film.
  const { offline, paused, notice } = phone.v;
  const event = lastEvent(film);
  // Being offline outranks a pause, and a pause outranks a notice.
  const link = offline
    ? t('Reconnexion…', 'Reconnecting…')
    : paused
      ? t('En pause sur le mur', 'Paused on the wall')
      : notice?.[lang()];
  // A recording skips the state of the connection, since its story is already complete. The `||`
  // also passes over empty texts, so the caption is never blank.
  return (!film.replay && link) || event?.[lang()] || t('Les armées se rencontrent', 'The armies meet');
}

/**
 * Called for each render and again for each frame, so it must stay free of side effects.
 */
function readings(phone: Phone, film: Running): Readings {
  const { data, position, replay } = film;
  // A recording shows life as of its position: the last event's pools, before the first event the
  // initial ones, and without those the combat's own. A live film reads the combat's current
  // values directly.
  const pools: SiegePools = replay ? (lastEvent(film) ?? data.initial ?? data) : data;
  const result: Readings = {
    texts: { clock: clock(data.duration - position), news: news(phone, film) },
    bars: { time: position / Math.max(0.01, data.duration) },
  };
  for (const side of SIDES) {
    // A missing or zero maximum in the event falls back to the combat's. The floor of 1 keeps an
    // empty camp at 0 / 1 instead of dividing by zero.
    const most = Math.max(1, pools[`${side}Max`] || data[`${side}Max`]);
    result.texts[side] = `${n(pools[side])} / ${n(most)}`;
    result.bars[side] = pools[side] / most;
  }
  return result;
}

/** A recording's end; under a live film the result stands in full. */
function winner(phone: Phone): string {
  // No record gives an empty string, for which the stage draws no ending.
  const record = recordOf(phone);
  return record ? `${t('Victoire', 'Victory')} · ${record.won ? record.attacker : record.defender}` : '';
}

const paint: Painter = (phone, canvas) => {
  // The cast promises data that may still be absent, hence the check that follows. Until it
  // arrives `theater` shows the waiting view.
  const film = phone.film as Running | null;
  if (!film?.data) return;
  const coming = siegeIsComing(groundOf(film.data));
  // The markup holds a still picture while the scene loads, so a change of this flag needs a
  // render. The flag is stored before rendering; otherwise the next frame would see the same
  // difference and render again.
  if (coming !== film.coming) {
    film.coming = coming;
    // No snapshot tells that they can be drawn.
    phone.render();
  }
  const { data, position, after, replay, paused } = film;
  drawSiege(canvas, data, position, after, after && replay ? winner(phone) : '');
  // A recording is silent while paused, a live siege once it is over or orders are unavailable.
  const still = replay ? paused : isOver(phone) || unavailable(phone);
  // Called even when nothing may sound, because that call is what mutes a siege still playing. The
  // time stops at the duration, so frames after the end bring no new cues.
  playSiege(data, Math.min(position, data.duration), phone.audioOn && !still && !document.hidden);

  const { texts, bars } = readings(phone, film);
  // Elements are looked up anew in each frame, so none is held after a render has replaced it.
  for (const element of phone.theater.querySelectorAll<HTMLElement>('[data-sf]')) {
    const name = element.dataset.sf!;
    // Comparing first spares the page a write when the text has not changed.
    if (name in texts && element.textContent !== texts[name]) element.textContent = texts[name]!;
    const bar = element.firstElementChild as HTMLElement | null;
    // Cutting four characters turns `attack-bar` into `attack`. The filled part must be the
    // element's first child, as `bar` writes it.
    if (name.endsWith('-bar')) bar!.style.width = `${Math.min(100, 100 * bars[name.slice(0, -4)]!)}%`;
    // The cursor moves in chart units: 30 s into a siege of 60 s puts it at 300 × 30 / 60 = 150.
    if (name === 'cursor')
      element.setAttribute('transform', `translate(${(CHART_WIDTH * position) / Math.max(0.01, data.duration)})`);
  }
  // Setting a value from code fires no input event, so following the film does not trigger `seek`.
  for (const slider of phone.theater.querySelectorAll<HTMLInputElement>('[data-seek],[data-sr-seek]'))
    slider.value = String(position);
};

/**
 * The key is the `data-art` of the canvas in `theater`.
 */
export const canvases: Screens['canvases'] = { siege: paint };

const approaching = (phone: Phone): RallyView[] =>
  phone.v.rallies.filter((rally) => rally.phase === 'march' && relevant(phone, rally));

function picturesFor(phone: Phone, { tile }: RallyView): string[] {
  // A tile without a base needs no pictures.
  const target = baseAt(phone, tile);
  return target ? picturesAgainst(target) : [];
}

export const ahead: Screens['ahead'] = {
  film: (phone) => approaching(phone).flatMap((rally) => picturesFor(phone, rally)),
};

/** Seconds before a siege in which it is unpacked. */
const SOON = 6;

/** The next siege that this player will see: his own, one against him, or the one that he watches. */
function nextSiege(phone: Phone): RallyView | undefined {
  // With `SOON` at 6, a march ending at 100 qualifies once the time is past 94. Being the target,
  // being a member or having its film open is each enough.
  const { v, m, film } = phone;
  return approaching(phone).find(
    ({ id, tile, end, members }) =>
      end - v.time < SOON && (film?.id === id || tile === m.home || members.some((member) => member.id === m.id)),
  );
}

export const fights: Screens['fights'] = {
  archive: () => ARMIES,
  film(phone) {
    const siege = nextSiege(phone);
    return siege ? picturesFor(phone, siege) : [];
  },
};

// Who fights.

/** The heroes of some fighters, each once, and whether they wear ceremonial dress. */
function faces(units: readonly SiegeFighter[]): { hero: string; dressed: boolean }[] {
  // The map keeps the order of discovery, so the first entry can serve as a camp's portrait. A
  // hero met twice keeps the dress of the first fighter that brought him. Names that `HEROES` does
  // not own are dropped.
  const found = new Map<string, boolean>();
  for (const { heroes, ceremony } of units)
    for (const hero of heroes)
      if (Object.hasOwn(HEROES, hero) && !found.has(hero)) found.set(hero, !!ceremony?.includes(hero));
  return [...found].map(([hero, dressed]) => ({ hero, dressed }));
}

/** The time for which line-ups are listed. */
const shownTime = ({ replay, position, data }: Running): number => (replay ? position : data.t);

function lineup(film: Running, side: SiegeSide, { texts, bars }: Readings): string {
  // A camp with nobody present still gets its box: the base icon stands in for the portrait, while
  // life and bar come from the readings.
  const units = present(film.data, side, shownTime(film));
  const [first] = faces(units);
  const face = first ? art(first.hero, '', first.dressed) : icon('base');
  return `<div class="sf-camp ${side}">
    <span class="sf-portrait">${face}</span>
    <small>${sideName(side)}</small>
    <b>${esc(units[0]?.name)}</b>
    <span data-sf="${side}" class="sf-hp">${texts[side]}</span>
    <span data-sf="${side}-bar" class="sf-bar">${bar(bars[side]!)}</span>
  </div>`;
}

/**
 * Shares above 1 are cut to a full bar, the same limit that `paint` applies later.
 */
const bar = (share: number): string => `<i style="width:${Math.min(100, 100 * share)}%"></i>`;

function roster(film: Running, side: SiegeSide): string {
  const unit = (one: SiegeFighter) => `<li>
    <p><b>${esc(one.name)}</b><span>${icon('troops')}${n(one.count)}</span></p>
    <div class="sf-crew">${faces([one])
      .map(({ hero, dressed }) => `<span>${unspoken(art(hero, '', dressed))}<small>${heroName(hero)}</small></span>`)
      .join('')}</div>
  </li>`;
  // Nothing in here carries `data-sf`, so line-ups and counts change with a render and not with a
  // frame.
  return `<section class="sf-roster ${side}"><h3>${sideName(side)}</h3><ul>${present(film.data, side, shownTime(film)).map(unit).join('')}</ul></section>`;
}

// Before and after.

function approach(phone: Phone): string {
  const rally = rallyOf(phone);
  if (!rally) {
    // Without a rally, a recording that has no notice is still loading. A live film, or a
    // recording with a notice, has nothing left to wait for.
    const loading = phone.film!.replay && !phone.v.notice;
    const text = loading
      ? t('Chargement du combat…', 'Loading battle…')
      : t('Cette opération est terminée ou annulée.', 'This operation ended or was cancelled.');
    return `<div class="sf-wait"><h2>${text}</h2></div>`;
  }
  const { start, end, leader, tile, members } = rally;
  const { time } = phone.v;
  // A member whose player or squad is unknown is shown with a default hero, so the crew keeps its
  // size.
  const crew = members.map(({ id }) => `<span>${art(player(phone, id)?.squad[0] ?? 'nova')}</span>`).join('');
  // The meter shows the share of the march covered: from 100 to 160, time 130 gives 0.5. The floor
  // of 1 covers a march whose start and end coincide.
  return `<div class="sf-wait">
    <p class="sf-clock">${t('Arrivée au QG', 'Arriving at HQ')} · ${clock(end - time)}</p>
    <h2>${esc(player(phone, leader)?.name)} → ${esc(baseAt(phone, tile)?.name)}</h2>
    ${meter((time - start) / Math.max(1, end - start))}
    <div class="sf-crew">${crew}</div>
    <p>${t(`Au combat, tu peux donner ${spelled(LIMIT)} ordres de ${spelled(DURATION)} secondes. Leur effet dépend de ta part de l’armée. Lance un pouvoir après celui d’un allié en moins de ${comma(WINDOW)} s pour un duo renforcé. Les pouvoirs différents donnent le meilleur bonus.`, `In battle you can issue ${inEnglish(LIMIT)} ${inEnglish(DURATION)}-second orders. Their impact scales with your share of the army. Use a power within ${WINDOW} s of an ally’s power for a stronger combo. Different powers give the largest bonus.`)}</p>
  </div>`;
}

function result(phone: Phone): string {
  const { film, m } = phone;
  const record = recordOf(phone);
  if (!record) return panel(`<h2>${t('Combat terminé', 'Battle ended')}</h2>`);
  const { id, won, attacker, defender } = record;
  const report = m.reports.find((message) => message.replayId === id);
  const side = sideOf(film!.data!, m.id);
  // `won` speaks for the attackers. A defender therefore wins when it is false: false === false. A
  // viewer on neither side gets no victory, yet the winner's name still appears.
  const banner = verdict({
    won: side && won === (side === 'attack'),
    before: `<small>${t('Victoire', 'Victory')}</small>`,
    word: esc(won ? attacker : defender),
  });
  return `${banner}${panel(`
    ${outcome(record.outcome)}
    ${report ? `<p>${esc(told(report))}</p>` : ''}
  `)}`;
}

/** Stands beside the way back, where no result can push it out of sight. */
function again(phone: Phone): string {
  // Without a record there is no id to replay, so the button stays away.
  const record = recordOf(phone);
  return record ? button('replay', `▶ ${t('Revoir le combat', 'Watch replay')}`, { id: record.id, look: 'vr-go' }) : '';
}

// The recording's controls.

function playback(film: Running): string {
  const { paused, rate, data, analysis: open } = film;
  // The chart is built at its first opening and then kept, since it walks through every event. Its
  // cursor and slider are moved by `paint`, so the stored markup need not change.
  if (open) film.chart ||= analysis(data);
  const chart = open
    ? t('Masquer le graphique', 'Hide chart')
    : t('Graphique et actions des armées', 'Timeline and army actions');
  return `<div class="sf-playback">
      ${button('toggleFilm', paused ? '▶' : 'Ⅱ', { look: 'vr-go', spoken: t('Lecture ou pause', 'Play or pause') })}
      <input type="range" data-seek min="0" max="${data.duration}" step="0.01" aria-label="${t('Position de lecture', 'Playback position')}">
      ${button('speedFilm', `${rate}×`)}
    </div>
    ${button('srToggle', chart, { look: 'vr-wide', expanded: open })}
    ${open ? film.chart : ''}`;
}

function theater(phone: Phone): string {
  const film = phone.film!;
  const over = isOver(phone);
  // `replay` is tested before `over`, so a recording keeps its label even when it has ended.
  const state = film.replay ? t('Rediffusion', 'Replay') : over ? t('Résultat', 'Result') : t('En direct', 'Live');
  const look = film.replay ? 'replay' : over ? 'over' : 'live';
  const sound = button(
    'filmAudio',
    line(phone.audioOn ? 'sound' : 'muted') + (phone.audioOn ? t('Son activé', 'Sound on') : t('Son coupé', 'Muted')),
    { look: `sf-sound${phone.audioOn ? ' on' : ''}` },
  );
  const back = `<footer class="sf-foot">${button('closeFilm', t('← Retour', '← Back'))}${over ? again(phone) : ''}</footer>`;
  const label = `<p class="sf-state ${look}">${state}</p>`;
  if (!film.data)
    return `<div class="sf-film waiting"><header class="sf-head">${label}${sound}</header>${approach(phone)}${back}</div>`;

  const running = film as Running;
  const { data } = running;
  // Filling in the readings here spares the viewer empty fields until the next frame.
  const now = readings(phone, running);
  const live = !film.replay && !over;
  // Orders and powers exist only while the siege is live; afterwards and in recordings the debrief
  // takes their place.
  const controls = live
    ? tacticalControls(data, phone.m.id) + powers(phone, data)
    : siegeDebrief(recordOf(phone), false, film.replay);
  const scene = t('Armées et héros au combat', 'Armies and heroes fighting');
  const ground = groundOf(data);
  // Covers the stage until the scene's pictures are ready. The render that `paint` requests then
  // leaves it out.
  const still = siegeIsComing(ground) ? crop(ground, [0, 0, 1, 1], [1, 1]) : '';
  return `<div class="sf-film ${look}">
    <header class="sf-head">${label}${sound}
      <div class="sf-duel">${lineup(running, 'attack', now)}<i aria-hidden="true">VS</i>${lineup(running, 'defense', now)}</div>
    </header>
    <div class="sf-stage"><canvas data-art="siege" role="img" aria-label="${scene}"></canvas>${still}</div>
    <div class="sf-caption">
      <span data-sf="time-bar" class="sf-bar">${bar(now.bars.time!)}</span>
      <time data-sf="clock">${now.texts.clock}</time>
      <p data-sf="news">${esc(now.texts.news)}</p>
    </div>
    <div class="sf-panel" data-film-orders>
      ${film.replay ? playback(running) : ''}
      ${over ? result(phone) : ''}
      ${controls}
      <div class="sf-rosters">${SIDES.map((side) => roster(running, side)).join('')}</div>
    </div>
    ${back}
  </div>`;
}

/** Replaces the film's layer while a film runs. */
export const dialogs: Screens['dialogs'] = { film: theater };

// What its buttons do.

const liveFilm = ({ film }: Phone): FilmState | null => (film && !film.replay ? film : null);

/**
 * `id` is a moment's time in seconds, as the timeline's buttons carry it. Time 12.4 starts at
 * 11.75, and 0.3 starts at 0.
 */
function jump(phone: Phone, id: string): void {
  const film = phone.film?.replay ? phone.film : null;
  if (!film) return;
  film.position = Math.max(0, Number(id) - LEAD_IN);
  film.paused = false;
  // The time of the last step moves along with the position, as in `seek` and `toggleFilm`.
  film.last = performance.now();
  phone.theater.querySelector('[data-film-orders]')?.scrollTo(0, 0);
}

async function switchSound(phone: Phone): Promise<void> {
  // The flag turns on before the browser has agreed. A refusal or an error takes it back below,
  // and since that happens after a wait, it asks for its own render.
  phone.audioOn = !phone.audioOn;
  if (!phone.audioOn) muteSiegeAudio();
  else if (!(await unlockSiegeAudio().catch(() => false))) {
    phone.audioOn = false;
    phone.render();
  }
}

function seek({ film }: Phone, value: string, paused: boolean): void {
  if (!film?.replay) return;
  film.position = Number(value);
  film.last = performance.now();
  // The chart's slider stops the film at the chosen moment; the plain slider leaves the pause as
  // it was.
  if (paused) film.paused = true;
}

export const taps: Screens['taps'] = {
  watchSiege: (phone, id) => openFilm(phone, id, false),
  replay: (phone, id) => openFilm(phone, id, true),
  closeFilm: (phone) => closeFilm(phone),
  toggleFilm({ film }) {
    if (!film) return;
    // At the end the button starts over from 0 instead of resuming where nothing is left.
    if (film.data && film.position >= film.data.duration) film.position = 0;
    film.paused = !film.paused;
    film.last = performance.now();
  },
  speedFilm({ film }) {
    // The rate cycles from 1 to 2, then 0.5, then back to 1.
    if (film) film.rate = film.rate === 1 ? 2 : film.rate === 2 ? 0.5 : 1;
  },
  filmAudio: (phone) => void switchSound(phone),
  siegeOrder(phone, order) {
    const film = liveFilm(phone);
    if (film) phone.send({ type: 'siegeOrder', id: film.id, order: order as Order<'siegeOrder'>['order'] });
  },
  srToggle({ film }) {
    if (film?.replay) film.analysis = !film.analysis;
  },
  siegeSeek: jump,
  srJump: jump,
  siegeSkill(phone, hero) {
    const film = liveFilm(phone);
    if (!film || unavailable(phone)) return;
    // The deadline is in the page clock's milliseconds: a tap at 5000 waits until 6300. It is set
    // only after the checks, so a refused tap leaves no wait behind.
    film.pending = performance.now() + POWER_WAIT;
    phone.send({ type: 'siegeSkill', id: film.id, hero });
  },
};

export const fields: Screens['fields'] = {
  'data-sr-seek': (phone, value) => seek(phone, value, true),
  'data-seek': (phone, value) => seek(phone, value, false),
};
