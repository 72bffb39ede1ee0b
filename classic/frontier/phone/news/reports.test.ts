/*
 * Checks the alerts, the away summary and the escaping of player names on markup strings, without
 * rendering a page. Each test takes a new phone from `testPhone`, writes just the state it needs
 * into it and calls the screen functions directly. Partial objects are cast to the full types, so
 * the compiler does not notice a field that a screen starts to need.
 */
import { expect, test } from 'vitest';
import type { RallyView } from '../../battles/rally/rules.ts';
import { groups } from '../alliance/alliance.ts';
import { testPhone } from '../shell/fixture.ts';
import { front, stronghold } from '../war/bases.ts';
import { season } from '../war/season.ts';
import { world } from '../war/world.ts';
import type { AwaySummary } from './activity.ts';
import { alerts, sheetWarning, warAlert } from './alerts.ts';
import { mailbox } from './mailbox.ts';
import { awayReport, reports } from './reports.ts';

/**
 * Lists the actions in the order they appear in the markup, so `toEqual` checks both presence and
 * order.
 */
const actions = (markup: string) => [...markup.matchAll(/data-act="(\w+)"/g)].map(([, action]) => action);

test('an attack on the own headquarters comes before everything else, a fight before a march', () => {
  const { phone, me } = testPhone();

  // Aimed at the player's own home tile by default, which is what makes it an attack on the
  // headquarters.
  const rally = (id: string, changes: object = {}) =>
    ({
      id,
      leader: 'x',
      tile: me.home,
      members: [],
      phase: 'march',
      end: 50,
      impact: 50,
      ...changes,
    }) as unknown as RallyView;
  phone.v.rallies = [rally('far')];
  expect(warAlert(phone)).toMatch(/data-act="stronghold".*Impact ≈/);
  // Pushed second yet expected first: the fight wins by its state, not by its place in the list.
  phone.v.rallies.push(rally('near', { combat: {} }));
  expect(warAlert(phone)).toContain('data-act="watchSiege" data-id="near"');
  expect(sheetWarning(phone)).toContain('Defend live');
  // With the stronghold of the attacked tile already open, the warning would only repeat the
  // dialog.
  Object.assign(phone, { dialog: 'stronghold', tile: me.home });
  expect(sheetWarning(phone)).toBe('');
  phone.placement = { id: 'mill', x: 1, y: 1, valid: true };
  expect(alerts(phone)).toBe('');
});

test('several alerts share a group, one stands alone; a vote is announced in the city only', () => {
  const { phone, me } = testPhone();

  phone.v.cities.wars = [{ id: 'w', phase: 'fight', tile: 3, end: 40 }] as never;
  phone.m.cities.orders = [{ id: 'w', joined: true, votes: [] }] as never;
  // The anchor proves that a lone alert has no group around it.
  expect(alerts(phone)).toMatch(/^<button.*data-act="cwOpen" data-id="3"/);
  phone.m.arena.invite = { id: 'i', from: 'x', to: me.id, army: 0, end: 30 };
  expect(alerts(phone)).toMatch(/^<div class="vr-alerts">/);
  expect(actions(alerts(phone))).toEqual(['cwOpen', 'gdInvite']);
  phone.tab = 'world';
  expect(actions(alerts(phone))).toEqual(['gdInvite']);
});

test('the absence tells what it finished, whatever the save holds', () => {
  const { phone } = testPhone();
  phone.chosen.news.awayExpanded = true;
  // Only `trained` and `forge` may survive: zero, `NaN`, `false` and the string '3' are neither
  // `true` nor a positive finite number.
  const tasks = { trained: 12, healed: 0, drills: NaN, made: '3', forge: true, site: false };
  const away = {
    at: Date.UTC(2026, 5, 10),
    seconds: 3661,
    capped: true,
    food: 120,
    metal: -8,
    cores: 0,
    buildings: [['mill', 4], ['constructor', 2], 'lab', null],
    study: 'toString',
    tasks,
  };
  phone.m.lastAway = away as unknown as AwaySummary;
  const report = awayReport(phone);
  expect(report).toContain('1:01:01 · 7-day cap');
  expect(report).toContain('+120 Food · -8 Metal<');
  // Of the four buildings only `mill` counts. `constructor` and `toString` are names every plain
  // object inherits, so they catch lookups that forget to test for own keys.
  expect(actions(report)).toEqual(['awayToggle', 'building', 'army', 'pgForge']);
  // A list of buildings that is no array must discard the whole summary, which leaves the reports
  // empty.
  phone.m.lastAway = { ...away, buildings: 'none' } as unknown as AwaySummary;
  expect(reports(phone)).toContain('No reports yet.');
});

test('names from other players stay text', () => {
  const { phone } = testPhone();
  const name = '<img src=x onerror=alert(1)>';
  phone.tile = phone.m.home;
  for (const player of phone.v.players) player.name = name;
  phone.v.alliances.push({ id: 'a1', name, leader: 'x', score: 0 } as never);
  phone.m.reports = [{ fr: name, en: name, at: 0 }];

  const pages = [
    () => front(phone),
    () => stronghold(phone),
    () => world(phone),
    () => groups(phone),
    () => season(phone),
    () => reports(phone),
    () => mailbox(phone),
  ];
  // Looks for the raw tag only, since the escaped name may well appear on the page.
  for (const page of pages) expect(page()).not.toContain('<img src=x');
});
