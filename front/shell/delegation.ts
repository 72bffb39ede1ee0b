/** Turns taps and forms into orders; one listener for each serves every screen. */
import { search } from '../admin/panel.ts';
import { heed } from './advice.ts';
import { backToStart } from './back.ts';
import { openCityReports } from './city-frame.ts';
import { nextAfter } from './confirmations.ts';
import { commanderOf } from '../kit/commander.ts';
import { chosen } from '../kit/device/preferences.ts';
import { flash, updateStatus } from '../kit/notice.ts';
import { press, type Taps } from '../kit/taps.ts';
import { profileData } from '../profile/panel.ts';
import { confirmRestart } from '../sign-in/restart.ts';
import type { ActionRecord, ActionRequest } from '../snapshot.ts';
import { preparePrivate } from '../social/panel.ts';
import type { Held, Send } from './sync.ts';
import { play } from '../world/games/list.ts';
import { map } from '../world/map/state.ts';

/** Fields of forms that are numbers; the server reads all others as it needs them. */
const NUMBERS = ['world', 'count', 'hours'];

interface Shell {
  held: Held;
  send: Send;
  render(reset?: true): void;
}

/** What is pressed, apart from orders. */
const taps: Taps<Shell> = {
  // The raid comes with its own module, when somebody wants to fight.
  titan: ({ held, send }) => void play('titan', () => held.state?.world?.titan, send),
  resetGame: ({ held, send }) => confirmRestart(held, send),
  checkUpdate({ send }) {
    updateStatus('Vérification en cours…');
    void send();
  },

  // These stand on links to the map, which then opens what they ask for.
  objective({ held }, target) {
    if (target) map.wanted = target;
    else if (held.state?.war) heed(held.state);
  },
  openDefense: (_, id) => void (map.wanted = `defense-${id}`),
  openFronts: () => void (map.wanted = 'fronts'),

  cityReports: openCityReports,
  worldCity: () => void (location.hash = 'city'),
  worldMessage({ held, send, render }, partner) {
    // While an order is under way, or for a partner such as "0", "012" or "", nothing happens at
    // all; "12" passes.
    if (held.busy || !/^[1-9]\d*$/.test(partner)) return;
    preparePrivate(partner);
    // The hash must change before the render below, since the screen is chosen from the address as
    // it stands then.
    location.hash = 'chat';
    render();
    void send({ action: 'social.thread', target: partner });
  },
  permission: ({ render }) => void askPermission(render),
};

/**
 * To be called once, since a second pair of listeners would send each order twice. Both sit on the
 * outer element, which stays when a render replaces its content.
 */
export function listen(held: Held, send: Send, render: (reset?: true) => void): void {
  const app = document.getElementById('app')!;
  // Sends an order and, if it got an answer, at most one follow-up: that goes straight to `send`,
  // so it can't bring another.
  const post = async (record: Record<string, unknown>): Promise<void> => {
    const order = record as unknown as ActionRequest;
    const answer = await send(order as ActionRecord);
    const next = answer && (await nextAfter(order, commanderOf(answer)));
    if (next) void send(next as ActionRecord);
  };

  app.addEventListener('click', (event) => {
    const target = event.target as Element;
    // The first match wins, so a press that `taps` has taken never becomes an order too.
    if (press(taps, { held, send, render }, target)) return;
    if (target.closest('.vd-rail > [aria-current]')) return backToStart(app);
    const fold = target.closest('summary')?.parentElement as HTMLDetailsElement | undefined;
    // The click is heard before the browser turns the fold, so `open` is right only a frame later.
    // A fold that was closed stays where it is.
    if (fold) return void requestAnimationFrame(() => fold.open && unfolded(fold));
    const button = target.closest<HTMLElement>('button[data-action]');
    if (!button) return;
    // Inside a form the button would also submit it, and a second order could follow.
    event.preventDefault();
    const { action, world } = button.dataset;
    // Data attributes are strings: joining turns "3" into 3 and sends nothing but these two
    // fields. Other buttons send all their attributes as they are.
    void post(action === 'join' ? { action, world: Number(world) } : { ...button.dataset });
  });

  app.addEventListener('submit', (event) => {
    event.preventDefault();
    const form = event.target as HTMLFormElement;
    if (isBlank(form)) return;
    if (form.dataset.action === 'profile') {
      const order = profileData(form);
      const { quietStart, quietEnd } = order.preferences;
      // Both filled or both empty gives equal sides; one alone gives false === true, and the order
      // isn't sent.
      if (!quietStart === !quietEnd) return void send(order);
      return flash('Indique les deux heures de silence ou laisse les deux champs vides.', true);
    }
    // Passed as a function, so the right is read from the state held when it is called, not from
    // that of the submit.
    if (form.id === 'directory') return void search(form, () => !!held.state?.admin);
    if (!form.dataset.action) return;
    // Attributes of the form come last and win over fields of the same name. The pressed button's
    // own name and value are among the fields.
    const record: Record<string, unknown> = {
      ...Object.fromEntries(new FormData(form, event.submitter)),
      ...form.dataset,
    };
    // Absent names stay absent, but an empty field becomes 0.
    for (const name of NUMBERS) if (name in record) record[name] = Number(record[name]);
    void post(record);
  });
}

/** To browsers blanks are words. Here a field that needs some is shown as empty. */
function isBlank(form: HTMLFormElement): boolean {
  const fields = [...form.querySelectorAll<HTMLInputElement | HTMLTextAreaElement>('textarea, input:not([type])')];
  // A required field with three spaces trims to "" and counts as blank.
  const blank = fields.find(({ required, value }) => required && !value.trim());
  if (!blank) return false;
  // Once emptied, the field fails the browser's own check, which then shows its message there.
  blank.value = '';
  blank.reportValidity();
  return true;
}

/** What somebody has just opened at the foot of a page comes into view. */
const unfolded = (fold: HTMLDetailsElement): void =>
  fold.scrollIntoView({ block: 'nearest', behavior: chosen.calm ? 'auto' : 'smooth' });

/**
 * Renders anew after a refusal as well; where notifications don't exist, the error ends in the
 * message.
 */
async function askPermission(render: (reset: true) => void): Promise<void> {
  try {
    await Notification.requestPermission();
    render(true);
  } catch {
    flash('Les notifications sont indisponibles.', true);
  }
}
