/** Turns taps and forms into orders; one listener for each serves every screen. */
import { search } from '../admin/panel.ts';
import { openCityReports } from './city-frame.ts';
import { chosen } from '../kit/device/preferences.ts';
import { flash, updateStatus } from '../kit/notice.ts';
import { profileData } from '../profile/panel.ts';
import { confirmRestart } from '../sign-in/restart.ts';
import type { ActionRecord } from '../snapshot.ts';
import { preparePrivate } from '../social/panel.ts';
import type { Held, Send } from './sync.ts';
import { requestDefense, requestFronts, requestObjective } from '../world/map/requests.ts';

/** Fields of forms that are numbers; the server reads all others as it needs them. */
const NUMBERS = ['world', 'count', 'hours'];

export function listen(held: Held, send: Send, render: (reset?: true) => void): void {
  const app = document.getElementById('app')!;
  const post = (record: Record<string, unknown>) => void send(record as unknown as ActionRecord);

  app.addEventListener('click', (event) => {
    const at = (selector: string) => (event.target as Element).closest<HTMLElement>(selector);
    if (at('[data-titan]')) return void openRaid(held, send);
    if (at('[data-reset-game]')) return confirmRestart(held, send);
    if (at('[data-check-update]')) {
      updateStatus('Vérification en cours…');
      return void send();
    }

    // These stand on links to the map, which then opens what they ask for.
    const objective = at('[data-objective]')?.dataset.objective;
    if (objective) requestObjective(objective);
    const defense = at('[data-open-defense]')?.dataset.openDefense;
    if (defense) requestDefense(defense);
    if (at('[data-open-fronts]')) requestFronts();

    if (at('[data-city-reports]')) return openCityReports();
    if (at('[data-world-city]')) return void (location.hash = 'city');
    const partner = at('[data-world-message]')?.dataset.worldMessage;
    if (partner !== undefined && !held.busy) {
      if (!/^[1-9]\d*$/.test(partner)) return;
      preparePrivate(partner);
      location.hash = 'chat';
      render();
      return post({ action: 'social.thread', target: partner });
    }
    if (at('#permission')) return void askPermission(render);

    const fold = at('summary')?.parentElement as HTMLDetailsElement | undefined;
    if (fold) return void requestAnimationFrame(() => fold.open && unfolded(fold));

    const button = at('button[data-action]');
    if (!button) return;
    event.preventDefault();
    const { action, world } = button.dataset;
    post(action === 'join' ? { action, world: Number(world) } : { ...button.dataset });
  });

  app.addEventListener('submit', (event) => {
    event.preventDefault();
    const form = event.target as HTMLFormElement;
    if (form.dataset.action === 'profile') {
      const order = profileData(form);
      const { quietStart, quietEnd } = order.preferences;
      if (!quietStart === !quietEnd) return void send(order);
      return flash('Indique les deux heures de silence ou laisse les deux champs vides.', true);
    }
    if (form.id === 'directory') return void search(form, () => !!held.state?.admin);
    if (!form.dataset.action) return;
    const record: Record<string, unknown> = {
      ...Object.fromEntries(new FormData(form, event.submitter)),
      ...form.dataset,
    };
    for (const name of NUMBERS) if (name in record) record[name] = Number(record[name]);
    post(record);
  });
}

/** What somebody has just opened at the foot of a page comes into view. */
const unfolded = (fold: HTMLDetailsElement): void =>
  fold.scrollIntoView({ block: 'nearest', behavior: chosen.calm ? 'auto' : 'smooth' });

/** The raid comes with its own module, when somebody wants to fight. */
async function openRaid(held: Held, send: Send): Promise<void> {
  const latest = () => held.state?.world?.titan;
  try {
    const { openTitan } = await import('../world/games/titan/panel.ts');
    openTitan(latest(), send, latest);
  } catch {
    flash('Écran indisponible. Vérifie ta connexion.', true);
  }
}

async function askPermission(render: (reset: true) => void): Promise<void> {
  try {
    await Notification.requestPermission();
    render(true);
  } catch {
    flash('Les notifications sont indisponibles.', true);
  }
}
