import { expect, test } from 'vitest';
import type { RallyView } from '../../battles/rally/rules.ts';
import type { AwaySummary } from '../kit/state.ts';
import { testPhone } from '../shell/fixture.ts';

const actions = (markup: string) => [...markup.matchAll(/data-act="(\w+)"/g)].map(([, action]) => action);

test('an attack on the own headquarters comes before everything else, a fight before a march', () => {
  const { shell, me } = testPhone();
  const { alerts } = shell.screens;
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
  shell.v.rallies = [rally('far')];
  expect(alerts.warAlert()).toMatch(/data-act="stronghold".*Impact ≈/);
  shell.v.rallies.push(rally('near', { combat: {} }));
  expect(alerts.warAlert()).toContain('data-act="watchSiege" data-id="near"');
  expect(alerts.sheetWarning()).toContain('Defend live');
  Object.assign(shell.state, { dialog: 'stronghold', tile: me.home });
  expect(alerts.sheetWarning()).toBe('');
  shell.state.placement = { id: 'mill', x: 1, y: 1, valid: true };
  expect(alerts.alerts()).toBe('');
});

test('several alerts share a group, one stands alone; a vote is announced in the city only', () => {
  const { shell, me } = testPhone();
  const { alerts } = shell.screens;
  shell.v.cities.wars = [{ id: 'w', phase: 'fight', tile: 3, end: 40 }] as never;
  shell.m.cities.orders = [{ id: 'w', joined: true, votes: [] }] as never;
  expect(alerts.alerts()).toMatch(/^<button.*data-act="cwOpen" data-id="3"/);
  shell.m.arena.invite = { id: 'i', from: 'x', to: me.id, army: 0, end: 30 };
  expect(alerts.alerts()).toMatch(/^<div class="vr-alerts">/);
  expect(actions(alerts.alerts())).toEqual(['cwOpen', 'gdInvite']);
  shell.state.tab = 'world';
  expect(actions(alerts.alerts())).toEqual(['gdInvite']);
});

test('the absence tells what it finished, whatever the save holds', () => {
  const { shell } = testPhone();
  shell.state.awayExpanded = true;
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
  shell.m.lastAway = away as unknown as AwaySummary;
  const report = shell.screens.reports.awayReport();
  expect(report).toContain('1:01:01 · 7-day cap');
  expect(report).toContain('+120 Food · -8 Metal<');
  expect(actions(report)).toEqual(['awayToggle', 'building', 'army', 'pgForge']);
  shell.m.lastAway = { ...away, buildings: 'none' } as unknown as AwaySummary;
  expect(shell.screens.reports.reports()).toContain('No reports yet.');
});

test('names from other players stay text', () => {
  const { shell } = testPhone();
  const name = '<img src=x onerror=alert(1)>';
  shell.state.tile = shell.m.home;
  for (const player of shell.v.players) player.name = name;
  shell.v.alliances.push({ id: 'a1', name, leader: 'x', score: 0 } as never);
  shell.m.reports = [{ fr: name, en: name, at: 0 }];
  const { screens } = shell;
  const pages = [
    screens.bases.front,
    screens.bases.stronghold,
    screens.world.world,
    screens.alliance.groups,
    screens.season.season,
    screens.reports.reports,
    screens.mailbox.mailbox,
  ];
  for (const page of pages) expect(page()).not.toContain('<img src=x');
});
