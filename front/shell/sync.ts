/**
 * The one way to the server. A call without an order polls; every accepted answer is a whole new snapshot, which takes
 * the place of the held one and is shown. Nothing reaches the caller but the new snapshot, or nothing.
 */
import { forget } from '../admin/directory.ts';
import { cityIsBusy, cityIsThere, cityStands } from './city-frame.ts';
import { agree, type Prepared, receiptOf } from './confirmations.ts';
import { chime } from '../kit/device/sound.ts';
import { LATEST } from '../kit/late-orders.ts';
import { isOutdated, loadNewer } from '../../shared/drawing/newer-pages.ts';
import { isWithin } from '../../shared/milliseconds.ts';
import { isStopping } from '../../shared/stopping.ts';
import { bringHome } from '../economy/goods.ts';
import { opensChest, openTreasure } from '../economy/treasure.ts';
import { gain, rises } from '../frame/gain.ts';
import { flash, forgive, updateStatus } from '../kit/notice.ts';
import { changes } from '../profile/alerts.ts';
import { keepDrafts } from '../social/memory.ts';
import { travel } from '../sign-in/arrival.ts';
import { OTHER_PLAYER } from '../sign-in/tables.ts';
import { released } from './finger.ts';
import { isWritten } from './restore.ts';
import { showSecret } from './secret.ts';
import type { ActionRecord, ActionRequest, StateSnapshot } from '../snapshot.ts';

export type Send = (order?: ActionRecord) => Promise<StateSnapshot | undefined>;

/** What the page holds of the game for as long as it lives. */
export interface Held {
  /** The last snapshot; replaced whole, never changed. */
  state?: StateSnapshot;
  /** An order is on its way: nothing else is sent. */
  busy: boolean;
}

/** A visible page asks this often, ms; a hidden one more rarely, and only for those who want alerts. */
const POLL = 6000;
const HIDDEN_POLL = 60_000;
/** Without an answer by then, the line counts as broken, ms. */
const PATIENCE = 30_000;
/** A poll that follows others is a short one, ms. */
const POLL_PATIENCE = 10_000;
/** An order that has waited so long for its answer says so, ms. */
const SLOW = 6000;
/** A server that stops is usually back after some seconds: an order that it did not read is tried again so often, every so many ms. */
const RETURN = { tries: 4, pause: 2500 };
/** Keeps one notice across the reload that a new game causes. */
const RESTART_NOTE = 'varrowRestart';

/** `render` shows the held snapshot; it is told the order that was just accepted. */
export function openCycle(held: Held, render: (accepted?: string) => void): Send {
  /** Number of the last request; an answer to an earlier one comes too late. */
  let revision = 0;
  let offline = false;
  /** While the line is broken, the frame says that its figures are old. */
  const setOffline = (broken: boolean): void => {
    offline = broken;
    document.body.toggleAttribute('data-offline', broken);
  };
  let repoll: ReturnType<typeof setTimeout> | undefined;
  /** Orders that may have arrived, by all that they say, with their ids; until one is accepted, which shows what became of them. */
  const doubtful = new Map<string, { requestId: string; at: number }>();
  /** A round that changed meanwhile refuses an engagement; the page then wants the new one at once. */
  let retry = false;
  /** Who gave the last order; nobody when they had not signed in, or none was given yet. */
  let author: string | undefined;

  /** The order that is on its way has been waiting for a while. */
  let isSlow = false;

  const send = async (order?: ActionRecord): Promise<StateSnapshot | undefined> => {
    if (order && isSlow && !reportsItself(order as ActionRequest)) flash(WAITING);
    if (held.busy) return undefined;
    const prepared = order && (await agree(held, order as ActionRequest));
    if (prepared === null || held.busy) return undefined;

    const number = ++revision;
    let waiting: ReturnType<typeof setTimeout> | undefined;
    if (prepared) {
      setBusy(true);
      author = held.state?.user;
      waiting = setTimeout(() => {
        isSlow = true;
        if (!reportsItself(prepared.order)) flash(WAITING);
      }, SLOW);
    }
    try {
      const answer = await ask(prepared?.order);
      if (!prepared) await released();
      if (revision !== number) return undefined;
      return accept(answer, prepared);
    } catch (error) {
      if (revision === number) fail(error as Error, prepared?.order);
      return undefined;
    } finally {
      if (prepared) {
        clearTimeout(waiting);
        isSlow = false;
        setBusy(false);
        if (retry) void send();
        retry = false;
      }
    }
  };

  function setBusy(busy: boolean): void {
    held.busy = busy;
    const app = document.getElementById('app')!;
    if (busy) app.setAttribute('aria-busy', 'true');
    else app.removeAttribute('aria-busy');
  }

  async function ask(order: ActionRequest | undefined): Promise<StateSnapshot> {
    const { state } = held;
    const body = order && {
      generation: state?.generation,
      ...order,
      expectedWorld: state?.player?.world,
      expectedUser: state?.user,
    };
    const said = JSON.stringify(body);
    const before = doubtful.get(said);
    const pressedAgain = !!before && isWithin(LATEST, before.at, Date.now());
    const requestId = pressedAgain ? before.requestId : newId();
    let stopping = false;
    const read = async (patience: number): Promise<[Response, StateSnapshot]> => {
      const signal = AbortSignal.timeout(patience);
      const response = await (body
        ? fetch('/api/action', {
            method: 'POST',
            headers: { 'Content-Type': 'application/json' },
            body: JSON.stringify({ ...body, requestId }),
            signal,
          })
        : fetch('/api/state', { cache: 'no-store', headers: pollHeaders(state), signal }));
      if (!body) followBuild(response.headers.get('x-varrow-build'));
      const answer = await response.json();
      if (!isStopping(response, answer)) return [response, answer];
      stopping = true;
      throw new Error('The server stops');
    };
    /** Perhaps only the answer was lost: under the same id an order counts once. */
    const repeat = async (tries = stopping ? RETURN.tries : 1): Promise<[Response, StateSnapshot]> => {
      if (stopping) await new Promise((resolve) => setTimeout(resolve, RETURN.pause));
      return read(POLL_PATIENCE).catch(() => {
        if (tries > 1) return repeat(tries - 1);
        doubtful.set(said, { requestId, at: Date.now() });
        return unreachable();
      });
    };
    const [response, answer] = await read(order || !state ? PATIENCE : POLL_PATIENCE).catch(() =>
      order ? repeat() : unreachable(),
    );
    if (!response.ok || answer.error) throw new Error(answer.error || 'Requête refusée');
    if (order) doubtful.clear();
    // Who pressed once hears nothing of what the page repeats by itself: a lost order, and the result of a game.
    if (!pressedAgain || 'trace' in order!) delete answer.repeated;
    return answer;
  }

  /** Old code would misread a new server. What somebody writes or has open is finished first. */
  function followBuild(offered: string | null): void {
    if (!offered || !isOutdated(offered) || held.busy || isOccupied()) return;
    keepDrafts();
    loadNewer(offered);
  }

  function accept(answer: StateSnapshot, prepared: Prepared | undefined): StateSnapshot | undefined {
    const before = held.state;
    if (before && answer.generation !== before.generation) return startAnew(answer);

    // The server leaves out large parts that the page already has.
    if (answer.social) answer.social.territories ??= before?.social?.territories;
    if (answer.world) {
      answer.world.battles ??= before?.world?.battles;
      answer.world.cities ??= before?.world?.cities;
    }
    if (!answer.admin) forget();
    changes(before, answer);
    held.state = answer;
    repollFast(answer);
    showSecret(answer);

    const order = prepared?.order;
    if (order?.action === 'join') travel(order.world, cityStands);
    if (order && /^(join|logout|login|recover|register)$/.test(order.action)) clearHash();
    try {
      render(order?.action);
    } catch (error) {
      // A screen that fails must not look like a lost line.
      reportError(error);
    }
    showGains(order, before, answer);
    const note = sessionStorage.getItem(RESTART_NOTE);
    if (note) {
      sessionStorage.removeItem(RESTART_NOTE);
      flash(note);
    }
    updateStatus(`Dernière vérification à ${new Date().toLocaleTimeString('fr-CA')}.`);
    if (prepared) {
      if (reportsItself(prepared.order)) forgive();
      else flash(answer.repeated ? ARRIVED : (prepared.receipt ?? receiptOf(prepared.order, answer)));
      chime();
    } else if (offline && document.body.dataset.screen !== 'city') flash('Connexion rétablie');
    setOffline(false);
    // The line works, and what got lost may go out again, but not under another player's name.
    if (!prepared && (!author || answer.user === author)) dispatchEvent(new Event('answered'));
    return answer;
  }

  /** An administrator has restarted the game: everything that this page knows is gone. */
  function startAnew({ restarted }: StateSnapshot): undefined {
    sessionStorage.setItem(
      RESTART_NOTE,
      restarted
        ? 'Partie réinitialisée · Sauvegarde dans Administration'
        : 'Nouvelle partie · Tous les QG repartent au niveau 1.',
    );
    clearHash();
    location.reload();
  }

  function fail({ message }: Error, order: ActionRequest | undefined): void {
    const cityTells = message === UNREACHABLE && document.body.dataset.screen === 'city' && cityIsThere();
    if (order || !(offline || cityTells)) flash(message, true);
    if (order) retry = 'roundRevision' in order || message === OTHER_PLAYER;
    else {
      setOffline(true);
      updateStatus('Serveur inaccessible. La version affichée peut avoir changé. Vérifie ta connexion et réessaie.');
    }
  }

  /** With short waits, the next end is asked for when it comes. */
  function repollFast({ economy, now }: StateSnapshot): void {
    clearTimeout(repoll);
    if (!economy?.fastTimers) return;
    const ends = [economy.ready, economy.project?.end ?? 0, economy.switchAt, economy.talentAt];
    const wait = Math.min(...ends.filter((end) => end > now)) - now;
    if (wait < POLL) repoll = setTimeout(() => document.hidden || void send(), wait + 80);
  }

  return send;
}

/** Asks regularly, and when the player comes back to the page. */
export function keepPolling(held: Held, send: Send): void {
  let waiting = false;
  // On a slow line each question would outdate the answer to the one before.
  const poll = async () => {
    if (waiting) return;
    waiting = true;
    await send();
    waiting = false;
  };
  setInterval(() => document.hidden || isTyping() || void poll(), POLL);
  setInterval(() => document.hidden && held.state?.profile?.preferences.alerts && void poll(), HIDDEN_POLL);
  document.addEventListener('visibilitychange', () => document.hidden || void send());
  void send();
}

/** Gold, merit and goods that came with an answer are seen on their way. */
function showGains(order: ActionRequest | undefined, before: StateSnapshot | undefined, now: StateSnapshot): void {
  const gained = order && rises(before?.player, now.player);
  if (gained && now.player) (opensChest(order, before?.economy) ? openTreasure : gain)(gained, now.player);
  if (order) bringHome(order, before?.economy);
}

const isOccupied = (): boolean =>
  !!document.querySelector('dialog[open], .wm-panel:not([hidden])') || isWritten(document) || cityIsBusy();

const UNREACHABLE = 'Serveur inaccessible';
const WAITING = 'Le serveur n’a pas encore répondu. Patiente un instant.';
const ARRIVED = 'Ton premier ordre était bien arrivé.';

function unreachable(): never {
  throw new Error(UNREACHABLE);
}

const isTyping = (): boolean =>
  !!document.activeElement?.matches('input:not([type=radio], [type=checkbox]), textarea, select');

/** Some results are told where they happened: by the city, and by the games of skill. */
const reportsItself = (order: ActionRequest): boolean =>
  document.body.dataset.screen === 'city' || /^world\.(assault|rampart)/.test(order.action) || 'op' in order;

const clearHash = (): void => history.replaceState(history.state, '', location.pathname);

const pollHeaders = (state: StateSnapshot | undefined): HeadersInit => ({
  'X-Varrow-Battles': state?.battlesKey ?? '',
  'X-Varrow-Map': state?.mapKey ?? '',
  'X-Varrow-Cities': state?.citiesKey ?? '',
  ...(document.hidden && { 'X-Varrow-Background': '1' }),
});

/** Phones that open the game over plain HTTP have no `randomUUID`. */
function newId(): string {
  if (crypto.randomUUID) return crypto.randomUUID();
  return Array.from(crypto.getRandomValues(new Uint8Array(16)), (byte) => byte.toString(16).padStart(2, '0')).join('');
}
