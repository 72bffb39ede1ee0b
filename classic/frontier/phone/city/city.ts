import './city.css';
import { cityLabel } from '../../art/town/tables.ts';
import { BUILDINGS } from '../../ground/vocabulary.ts';
import { own } from '../kit/display.ts';
import type { RunningTask, Shell } from '../kit/state.ts';

/** The city tab. */
export interface CityScreen {
  /** The tab’s body; the placement screen while a building is being placed. */
  base(): string;
  placementView(): string;
}

export function cityScreen(shell: Shell): CityScreen {
  const { t, dock, state } = shell;
  const simple = () => shell.panels.guide.simple();

  const scene = (label: string) =>
    `<canvas class="vr-scene" data-art="base" role="img" aria-label="${label}"></canvas>`;

  /** A gift can be taken. */
  function gifts(): boolean {
    const counts = shell.counts();
    return counts.dailies > 0 || counts.pzVisits > 0;
  }

  const rightDocks = () =>
    [
      simple() ? '' : dock('dailies', 'gift', t('Cadeaux', 'Gifts'), gifts()),
      dock('science', 'science', t('Science', 'Research')),
      dock('army', 'troops', t('Armée', 'Army')),
      simple() ? dock('gdSimple', 'shortcuts', t('Plus', 'More')) : '',
    ].join('');

  function firstDock(): string {
    if (shell.embedded) return dock('msBook', 'journal', t('Missions', 'Missions'), shell.m.operationsBook?.ready ?? 0);
    if (simple()) return dock('firstSteps', 'journal', t('Premiers pas', 'First steps'));
    return dock('command', 'base', t('Mon QG', 'My HQ'));
  }

  /** The name of a job in the little room that a dock has. */
  function caption({ action, id, name }: RunningTask): string {
    if (action === 'fxHome') return `${t('Lot', 'Batch')} × ${shell.m.factory.queue.length}`;
    if (action === 'building') return cityLabel(id, shell.lang) ?? name;
    return action === 'science' ? t('Étude', 'Study') : name;
  }

  /** The job that ends first; the main front shows constructions and studies itself. */
  function jobDock(): string {
    const task = shell
      .availableTasks()
      .find(({ action }) => !shell.embedded || (action !== 'building' && action !== 'science'));
    if (!task) return '';
    const { action, id, job, name } = task;
    const done = (shell.v.time - job.start) / Math.max(1, job.end - job.start);
    const left = shell.countdown(job);
    const picture = shell.icon(action === 'science' ? 'science' : 'buildings');
    const label = `${picture}<span>${caption(task)}</span><time>${left}</time>${shell.meter(done)}`;
    return shell.button(action, label, 'vr-dock vr-job', false, id, `aria-label="${name} · ${left}"`);
  }

  const leftDocks = () =>
    [
      firstDock(),
      dock('exBook', 'tarrowen', t('Expéditions', 'Expeditions')),
      simple() ? '' : dock('pgArmy', 'rank', t('Régiments', 'Regiments')),
      shell.embedded ? dock('dominion', 'mail', 'Chat', false, 'chat') : '',
      jobDock(),
    ].join('');

  /** What to do next: the main front's word, or the journal's. */
  function objective(): string {
    if (!shell.embedded) {
      const { progress } = shell.panels.missions.objective();
      return shell.panels.guide.homeCard(progress, shell.countBadge(shell.m.operationsBook?.ready ?? 0));
    }
    const { world, day = 1, next, nextTab = 'map' } = shell.mainFront();
    const label = `<span class="vr-flex"><small>${shell.esc(world || t('Monde', 'World'))} · J${shell.n(day)}</small>
      <b>${shell.esc(next || t('Explorer le monde', 'Explore the world'))}</b></span>`;
    return (
      dock('dominion', 'journal', 'Guide', false, 'guide') +
      shell.button('vdObjective', label, 'vr-objective', false, nextTab)
    );
  }

  function placementView(): string {
    const { id, x, y, valid, pending } = state.placement!;
    const placed = own(shell.m.layout, id);
    const name = shell.label(own(BUILDINGS, id)) || (cityLabel(id, shell.lang) ?? '');
    const hint = valid
      ? shell.panels.urban.previewText(id, { x, y }) ||
        t('Touche un terrain ou glisse le bâtiment.', 'Tap land or drag the building.')
      : t('Zone occupée ou hors des limites.', 'Occupied or outside city limits.');
    const sent = pending !== undefined;
    const unmoved = placed?.x === x && placed.y === y;
    const confirm = placed ? t('Déplacer', 'Move') : t('Construire', 'Build');
    return `<div class="vr-city">${scene(name)}
      <div class="vr-placement">
        ${shell.row(`<b>${name}</b>`, `<span class="vr-level">${x}, ${y}</span>`)}
        <p class="${valid ? 'vr-muted' : 'vr-low'}" aria-live="polite">${hint}</p>
        <div class="vr-three">
          ${shell.button('cancelPlace', t('Annuler', 'Cancel'))}
          ${shell.button('freePlot', t('Terrain libre', 'Free plot'), '', sent)}
          ${shell.control('confirmPlace', confirm, unmoved || !valid || sent, '', 'vr-go')}
        </div>
      </div>
    </div>`;
  }

  return {
    placementView,
    base() {
      if (state.placement) return placementView();
      return `<div class="vr-city">
        ${scene(t('Ville. Touche un bâtiment ou ouvre Bâtir.', 'City. Tap a building or open Build.'))}
        <div class="vr-docks left">${leftDocks()}</div>
        <div class="vr-docks right">${rightDocks()}</div>
        <div class="vr-cityfoot">
          ${objective()}
          ${dock('buildings', 'buildings', t('Bâtir', 'Build'), shell.counts().buildings)}
        </div>
      </div>`;
    },
  };
}
