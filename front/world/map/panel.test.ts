/*
 * Renders the map from the leader fixture, changes the snapshot or the choices, and looks at what
 * becomes of the markup and the choices. `s` and `map.choices` are shared by the tests and start
 * afresh before each. `render` runs `settle` and then draws, so a test mostly renders once to get
 * choices, changes something and renders again. Others call single pieces such as `odds`,
 * `deployment` or `sheet` directly.
 */
import { beforeEach, expect, it } from 'vitest';
import { snapshotOf } from '../../fixture.ts';
import type { PlayerSnapshot, WorldArmy } from '../../snapshot.ts';
import { map } from './state.ts';
import { odds } from '../dispatch/odds.ts';
import { projection } from '../dispatch/order-editor.ts';
import { deployment, relocation } from '../dispatch/panel.ts';
import { nearest } from '../dispatch/targets.ts';
import { ramparts } from '../events/gates.ts';
import { type Life, placeCities } from './life.ts';
import { dispatch } from './orders.ts';
import { render as draw } from './panel.ts';
import { settle } from './settle.ts';
import { sheet } from './sheet.ts';

let s: PlayerSnapshot;
beforeEach(() => {
  s = snapshotOf('leader');
  // The choices live in a module: a pending order or a draft would otherwise reach the next test.
  delete map.choices;
});

/** As the shell does with each snapshot. */
function render(next: PlayerSnapshot): string {
  // Must come first: without choices the drawing is an empty string.
  settle(next);
  return draw(next);
}

/**
 * Reads `s` at each call, since the tests replace its list of armies.
 */
const own = (): WorldArmy[] => s.world.armies.filter(({ player }) => player === s.player.id);

it('tells what three orders may add on a ground', () => {
  // Two different bounds are written as a range; below, bounds that coincide give one number.
  expect(projection(['guard', 'rush', 'balance'], 2)).toBe('+25 à +65 %');
  expect(projection(['balance', 'balance', 'balance'], 2)).toBe('+30 %');
});

it('counts one soldier for each in a garrison as too few, and shows no bar against nobody', () => {
  // Against 10, the limit lies between 11 and 12: even one soldier more than the garrison is still
  // weak.
  expect([odds(12, 10), odds(11, 10)].map((bar) => bar.includes('weak'))).toEqual([false, true]);
  expect(odds(5, 0)).toBe('');
});

it('follows the army of an order that was just sent, and forgets one that never left', () => {
  const [sent, ...others] = own();
  // Taken out before the order, so that its id is not among those that `dispatch` notes as already
  // known.
  s.world.armies = s.world.armies.filter((army) => army !== sent);
  render(s);
  const c = Object.assign(map.choices!, { id: sent!.sector });
  // Whoever types for a minute sends it from an old snapshot.
  const sentAt = s.now + 60_000;
  // Answers each field name with 6, which becomes the count of soldiers.
  const form = { elements: { namedItem: () => ({ value: '6' }) }, querySelector: () => null };
  dispatch({ c, s, now: () => sentAt } as Life, form as unknown as HTMLFormElement, false);
  s.now = sentAt + 15_000;
  render(s);
  expect(c.pending).toBeTruthy();
  // Its id is new to the pending order, so it is taken for the army of that order.
  s.world.armies.push(sent!);
  expect(render(s)).toContain(`data-wm-track="${sent!.id}"`);
  expect(c).toMatchObject({ follow: { id: sent!.id }, pending: null, locked: true });

  // An order without an army is kept for exactly 600,000 ms, ten minutes, and dropped one
  // millisecond later.
  c.pending = { sector: 1, ids: [], at: s.now, goal: null };
  render({ ...s, now: s.now + 600_000 });
  expect(c.pending).toBeTruthy();
  render({ ...s, now: s.now + 600_001 });
  expect(c.pending).toBeNull();
  // Makes sure that the player had other armies too, which could have been followed by mistake.
  expect(others.length).toBeGreaterThan(0);
});

it('leads an alliance without land to neutral ground, however far, and any other one to the nearest land', () => {
  const lands = s.social.territories!;
  // All lands start alike, so that only the owners set below can decide.
  for (const land of lands) Object.assign(land, { available: true, blocked: '', blockCode: '', owner: 99 });
  const farthest = lands.at(s.world.home.sector > 250 ? 0 : -1)!;
  farthest.owner = 0;
  expect(nearest(s)).toBe(farthest);
  // One land of its own is enough: the neutral land at the far end no longer wins.
  lands[250]!.owner = s.social.alliance!.id;
  expect(nearest(s)!.owner).toBe(99);
});

it('closes the sheet that sent an army in a tunnel as soon as it has left, and no other', () => {
  const [sent] = own();
  const { sector } = sent!;
  const sheetAfter = (id: number, panel = 'focus') => {
    render(s);
    const c = Object.assign(map.choices!, { id, panel });
    // No ids are noted, so the army in this sector counts as the one that was sent.
    c.pending = { sector, ids: [], at: s.now - 60_000, goal: null };
    render(s);
    expect(c.pending).toBeNull();
    return c.panel;
  };
  expect([sheetAfter(sector), sheetAfter(sector + 1), sheetAfter(sector, 'army')]).toEqual(['', 'focus', 'army']);
});

it('never turns an army that has changed into a march from the city', () => {
  render(s);
  const c = map.choices!;
  const t = nearest(s)!;
  const army = own().find(({ canRedirect, sector }) => canRedirect && sector !== t.id)!;
  c.redirect = { id: army.id, revision: army.revision! };
  expect(deployment(c, s, t, 0)).toContain('data-wm-route-send');
  // The choice still holds the old revision. The panel may then only offer to cancel, neither the
  // new route nor an ordinary order.
  army.revision! += 1;
  const changed = deployment(c, s, t, 0);
  expect(changed).toContain('data-wm-cancel-route');
  expect(changed).not.toMatch('data-wm-route-send|wm-order');
});

it('keeps the drafts of a land and drops those of an army that went home', () => {
  render(s);
  const { orders } = map.choices!;
  const [army] = own();
  // Both keys get the same draft, so only the key can decide which one goes.
  const draft = { saved: '', plan: army!.plan!, round: 0, open: true };
  orders.set('send-40', draft);
  s.world.armies = s.world.armies.filter((one) => one !== army);
  orders.set(`army-${army!.id}`, draft);
  render(s);
  expect(orders.has('send-40')).toBe(true);
  expect(orders.has(`army-${army!.id}`)).toBe(false);
});

it('leads to the map’s new middle when the city has moved', () => {
  render(s);
  map.choices!.panel = 'atlas';
  s.world.home = { sector: 27, x: 25, y: 31 };
  render(s);
  expect(map.choices).toMatchObject({ id: 27, x: 25, y: 31, panel: '' });
});

it('says why the city can’t move to a land before anybody asks', () => {
  const { world } = s;
  const land = s.social.territories!.find(({ id }) => id !== world.home.sector)!;
  const offer = (explored: number[]): string =>
    relocation(
      { ...world!, move: { reason: '', remaining: 1, until: 0 }, field: { ...world!.field!, explored } },
      land,
      true,
      0,
      s.now,
    );
  // The reason stands after the closed fold, where it is seen without opening it.
  expect(offer([])).toMatch(/<\/details><small[^>]*>Explore ce secteur avant de déplacer ta cité\.</);
  expect(offer([land.id])).toMatch(/data-wm-confirm-move>[^<]*<\/button><\/details>$/);
});

it('shows in a land’s sheet whatever players write as words', () => {
  const fixed = /^(id|kind|phase|blockCode|resource|skill|balance|rush|guard|flank)$/;
  const hostile = '<img src=x>';
  // Runs on every value of the snapshot; codes that the program compares keep their text, by key
  // or by value.
  const poison = (key: string, value: unknown) =>
    typeof value !== 'string' || fixed.test(key) || fixed.test(value) ? value : hostile;
  s = JSON.parse(JSON.stringify(s), poison);
  settle(s);
  const { armies, encounters, home } = s.world;
  const busy = new Set([home.sector, ...armies.map(({ sector }) => sector), ...encounters.map(({ sector }) => sector)]);
  const groups = new Map(s.social.alliances.map((alliance) => [alliance.id, alliance]));
  const context = { c: map.choices!, s, groups, gates: ramparts(s), cities: placeCities(s), now: s.now };
  const sheets = [...busy].map((id) => sheet(s.social.territories![id - 1]!, context));
  // Without this, sheets that show no text at all would pass the next check.
  expect(sheets.join('')).toContain('&lt;img src=x&gt;');
  expect(sheets.join('')).not.toContain(hostile);
});
