/*
 * Draws the body of the city tab: a canvas with docks along its sides and the next objective at
 * the foot. While `phone.placement` is set, `base` returns the placement screen instead. Two
 * switches shape the docks: `phone.embedded`, for a city shown within the main front, and the
 * guide's simple mode, which shortens the choice. The functions return markup, and the state they
 * read comes from the phone, the journal, the guide and `mainFront()`.
 */
import './panel.css';
import { cityLabel } from '../../art/town/tables.ts';
import { BUILDINGS } from '../../ground/vocabulary.ts';
import * as journal from '../../missions/journal/panel.ts';
import * as urban from '../../progression/urban/panel.ts';
import * as guide from '../guide/panel.ts';
import { icon } from '../kit/icons.ts';
import { countdown, type RunningTask, runningTasks } from '../kit/jobs.ts';
import { own } from '../kit/lookups.ts';
import { button, countBadge, dock, meter, row } from '../kit/markup.ts';
import { control } from '../kit/orders.ts';
import type { Phone } from '../kit/phone.ts';
import { esc, label, lang, n, t } from '../kit/text.ts';
import { mainFront } from '../news/main-front.ts';

const simple = (phone: Phone) => guide.simple(phone);

/**
 * A canvas has no text of its own for a screen reader, so it is given the role of an image and a
 * label.
 */
const scene = (label: string) => `<canvas class="vr-scene" data-art="base" role="img" aria-label="${label}"></canvas>`;

/** A gift can be taken. */
function gifts(phone: Phone): boolean {
  // Two sources share one dock, so it gets a yes or no instead of a number.
  const counts = phone.counts;
  return counts.dailies > 0 || counts.pzVisits > 0;
}

/**
 * Simple mode drops the gifts and adds "More" at the end.
 */
const rightDocks = (phone: Phone) =>
  [
    simple(phone) ? '' : dock('dailies', 'gift', t('Cadeaux', 'Gifts'), gifts(phone)),
    dock('science', 'science', t('Science', 'Research')),
    dock('army', 'troops', t('Armée', 'Army')),
    simple(phone) ? dock('gdSimple', 'shortcuts', t('Plus', 'More')) : '',
  ].join('');

function firstDock(phone: Phone): string {
  // This check comes first, so an embedded city shows the missions even in simple mode.
  if (phone.embedded) return dock('msBook', 'journal', t('Missions', 'Missions'), phone.m.operationsBook?.ready ?? 0);
  if (simple(phone)) return dock('firstSteps', 'steps', t('Premiers pas', 'First steps'));
  return dock('command', 'base', t('Mon QG', 'My HQ'));
}

/** The name of a job in the little room that a dock has. */
function caption(phone: Phone, { action, id, name }: RunningTask): string {
  // A factory batch is named by the length of its queue: three entries give "Batch × 3".
  if (action === 'fxHome') return `${t('Lot', 'Batch')} × ${phone.m.factory.queue.length}`;
  if (action === 'building') return cityLabel(id, lang()) ?? name;
  return action === 'science' ? t('Étude', 'Study') : name;
}

/** The job that ends first; the main front shows constructions and studies itself. */
function jobDock(phone: Phone): string {
  // `find` takes the first task that passes, so which one is shown depends on the order of
  // `runningTasks`.
  const task = runningTasks(phone).find(
    ({ action }) => !phone.embedded || (action !== 'building' && action !== 'science'),
  );
  if (!task) return '';
  const { action, id, job, name } = task;
  // Share of the time that has passed: start 100, end 160 and time 130 give 30 / 60 = 0.5. The
  // lower bound of 1 avoids a division by zero when start and end are equal.
  const done = (phone.v.time - job.start) / Math.max(1, job.end - job.start);
  const left = countdown(phone, job);
  const picture = icon(action === 'science' ? 'science' : 'buildings');
  const label = `${picture}<span>${caption(phone, task)}</span><time>${left}</time>${meter(done)}`;
  // The caption may be shortened, so the spoken text uses the task's full name.
  return button(action, label, { id, look: 'vr-dock ci-job', spoken: `${name} · ${left}` });
}

const leftDocks = (phone: Phone) =>
  [
    firstDock(phone),
    dock('exBook', 'tarrowen', t('Expéditions', 'Expeditions')),
    simple(phone) ? '' : dock('pgArmy', 'tank', t('Régiments', 'Regiments')),
    phone.embedded ? dock('dominion', 'chat', 'Chat', mainFront().unread, 'chat') : '',
    jobDock(phone),
  ].join('');

/** What to do next: the main front's word, or the journal's. */
function objective(phone: Phone): string {
  if (!phone.embedded) {
    const { progress } = journal.objective(phone);
    return guide.homeCard(phone, progress, countBadge(phone.m.operationsBook?.ready ?? 0));
  }
  // The defaults here replace just `undefined`; the `||` below also catches empty texts. `nextTab`
  // travels as the button's id and so tells the action which tab is meant.
  const { world, day = 1, next, nextTab = 'map' } = mainFront();
  const label = `<span class="vr-flex"><small>${esc(world || t('Monde', 'World'))} · J${n(day)}</small>
    <b>${esc(next || t('Explorer le monde', 'Explore the world'))}</b></span>`;
  return (
    dock('dominion', 'manual', 'Guide', false, 'guide') +
    button('vdObjective', label, { id: nextTab, look: 'vr-objective' })
  );
}

function placementView(phone: Phone): string {
  // The `!` holds because `base` calls this just when a placement exists.
  const { id, x, y, valid, pending } = phone.placement!;
  const placed = own(phone.m.layout, id);
  // An id that has no name in `BUILDINGS` falls back to its label on the city map.
  const name = label(own(BUILDINGS, id)) || (cityLabel(id, lang()) ?? '');
  const hint = valid
    ? urban.previewText(phone, id, { x, y }) ||
      t('Touche un terrain ou glisse le bâtiment.', 'Tap land or drag the building.')
    : t('Zone occupée ou hors des limites.', 'Occupied or outside city limits.');
  // Once `pending` has a value, confirming and looking for a free plot are both blocked, so the
  // order can't be given twice. Cancel stays open.
  const sent = pending !== undefined;
  // A new building has no place yet: `placed?.x` is then `undefined`, the first comparison fails
  // and `placed.y` is never read. A building at 3, 4 that is dragged to 3, 5 counts as moved.
  const unmoved = placed?.x === x && placed.y === y;
  const confirm = placed ? t('Déplacer', 'Move') : t('Construire', 'Build');
  return `<div class="vr-city">${scene(name)}
    <div class="vr-placement">
      ${row(`<b>${name}</b>`, `<span class="vr-level">${x}, ${y}</span>`)}
      <p class="${valid ? 'vr-muted' : 'vr-low'}" aria-live="polite">${hint}</p>
      <div class="vr-three">
        ${button('cancelPlace', t('Annuler', 'Cancel'))}
        ${button('freePlot', t('Terrain libre', 'Free plot'), { disabled: sent })}
        ${control(phone, 'confirmPlace', confirm, { look: 'vr-go', disabled: unmoved || !valid || sent })}
      </div>
    </div>
  </div>`;
}

/** The tab’s body; the placement screen while a building is being placed. */
export function base(phone: Phone): string {
  if (phone.placement) return placementView(phone);
  return `<div class="vr-city">
    ${scene(t('Ville. Touche un bâtiment ou ouvre Bâtir.', 'City. Tap a building or open Build.'))}
    <div class="ci-docks left">${leftDocks(phone)}</div>
    <div class="ci-docks right">${rightDocks(phone)}</div>
    <div class="ci-foot">
      ${objective(phone)}
      ${dock('buildings', 'buildings', t('Bâtir', 'Build'), phone.counts.buildings)}
    </div>
  </div>`;
}
