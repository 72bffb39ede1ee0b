/** The orders that the map sends, with what is noted so that their armies can be followed. */
import type { ActionRecord, Actions } from '../../snapshot.ts';
import { draft, type MapChoices } from '../choices.ts';
import { ownArmy, redirectKey } from '../dispatch/panel.ts';
import { openTrail } from '../dispatch/targets.ts';
import { squadOrder } from '../dispatch/squads.ts';
import type { Life } from './life.ts';

const planOf = (c: MapChoices, key: string) => draft(c, key).plan;

/** The army that comes of an order is known by its new id. No snapshot comes while somebody types: the last one may be old. */
function expect({ c, s, now }: Life, sector: number): void {
  c.pending = { sector, ids: s.world.armies.map(({ id }) => id), at: now(), goal: c.goal };
}

const countOf = (form: HTMLFormElement, name: string): number =>
  Number((form.elements.namedItem(name) as HTMLInputElement).value);

/** An order that counts on a trail is refused when it closes on the way to the server. */
const needsTrail = ({ s }: Life, sector: number): boolean => !!openTrail(s, sector);

export function dispatch(life: Life, form: HTMLFormElement, rally: boolean): ActionRecord {
  const { c } = life;
  const sector = c.id;
  expect(life, sector);
  return {
    action: rally ? 'world.rally' : 'world.march',
    sector,
    ...squadOrder(form),
    requireTrail: needsTrail(life, sector),
    count: countOf(form, 'wm-count'),
    plan: planOf(c, `send-${sector}`),
  };
}

export function join(life: Life, form: HTMLFormElement): ActionRecord | undefined {
  const id = Number(form.dataset.id);
  const rally = life.s.world.rallies.find((one) => one.id === id);
  if (!rally) return undefined;
  expect(life, rally.sector);
  return {
    action: 'world.joinRally',
    id,
    ...squadOrder(form),
    requireTrail: needsTrail(life, rally.sector),
    count: countOf(form, 'count'),
    plan: planOf(life.c, `join-${id}`),
  };
}

/** Nothing when the army has changed since it was chosen. */
export function redirect(life: Life): ActionRecord | undefined {
  const { c, s } = life;
  const army = ownArmy(s, c.redirect?.id);
  if (!army?.canRedirect || army.revision !== c.redirect!.revision) return undefined;
  const { id, revision } = army;
  const sector = c.id;
  c.pendingRedirect = { id, revision, at: s.now, sector };
  const { plan } = draft(c, redirectKey(army, sector), army.plan);
  return { action: 'world.redirect', id, revision, sector, requireTrail: needsTrail(life, sector), plan };
}

export function pin(life: Life, form: HTMLFormElement, submitter: HTMLElement | null): ActionRecord {
  const label = (form.elements.namedItem('wm-label') as HTMLInputElement).value;
  const shared: Actions['world.pin']['shared'] = submitter?.getAttribute('name') === 'shared' ? 'yes' : null;
  return { action: 'world.pin', sector: life.c.id, label, shared };
}
