/*
 * Feeds pairs of snapshots to `changes` and reads what reaches a stubbed notice element, the
 * journal or a stubbed log. The alert module keeps its journal and the time of the last shown
 * alert between calls, so the setup before each test clears them by handing over a snapshot
 * without a predecessor. Small builders make the sections of a snapshot, and `state` lays them
 * over a quiet default in which nothing happens. The clock is faked, because the rest between
 * alerts and the life of a notice depend on it.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { closedBefore, rallyEnded, siegeEnded, takenBy } from '../ground/siege-orders.ts';
import { flash } from '../kit/notice.ts';
import type { StateSnapshot } from '../snapshot.ts';
import { changes, isQuiet, journal } from './alerts.ts';

/**
 * Shared by the tests as the notice element, so its text has to be emptied before each one.
 */
const line = { textContent: '', className: '' };
/**
 * No kind is listed here: only an explicit false silences a kind, so they all count as on.
 */
const wishes = { language: 'fr' as const, alerts: true, quietStart: '', quietEnd: '' };

beforeEach(() => {
  // Noon in local time, whatever the zone of the machine, since quiet hours are compared with
  // local hours.
  vi.useFakeTimers({ now: new Date(2027, 0, 4, 12) });
  vi.stubGlobal('document', { hidden: false, getElementById: (id: string) => (id === 'notice' ? line : null) });
  // The hash takes part in the outcome: on #map an assault is said in the log instead, and on
  // #alliance answers to applications are not told.
  vi.stubGlobal('location', { hash: '#war' });
  line.textContent = '';
  // Without an old snapshot the users differ, which empties the journal and sets the last alert
  // time to 0. Otherwise the rest begun in one test would swallow alerts in the next, as both
  // start at the same noon.
  changes(undefined, state());
});
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

/** A commander in a quiet world; `more` replaces whole sections. */
const state = (more: object = {}) =>
  ({
    user: 'Ann',
    profile: { avatar: 1, preferences: wishes },
    player: { id: 7 },
    war: { start: 1, day: 5, chapter: 'Un', self: { infection: 24 } },
    world: { armies: [], frontier: { id: 'f', sector: 9, progress: 0, done: false, mine: false } },
    social: { alliances: [{ id: 3, request: '' }], rooms: [], government: null },
    economy: { level: 1, levels: { tech: 0 } },
    ...more,
  }) as unknown as StateSnapshot;

const war = (more: object) => ({ war: { start: 1, day: 5, chapter: 'Un', self: { infection: 24 }, ...more } });
/**
 * Leaves out `progress` unless it is given, while the default state starts it at 0.
 */
const frontier = (more: object) => ({ world: { armies: [], frontier: { id: 'f', sector: 9, mine: false, ...more } } });
/**
 * A siege is known by sector, enemy and `until`, so two garrisons with the same `until` count as
 * one siege.
 */
const garrison = (until: number, player = 7) => ({ player, sector: 42, ramparts: [{ enemy: 2, until }] });
/**
 * Puts player 7 on one side or the other: guard 7 makes 8 the attacker, guard 8 makes 7 the
 * attacker.
 */
const battle = (at: number, won: boolean, guard: number) => ({
  ...{ at, sector: 42, won, atk: 18, def: 16 },
  attack: [{ player: 15 - guard }],
  guards: [{ player: guard }],
});
const news = (text: string) => ({ world: { reports: [{ at: 5, text }] } });
/**
 * `own` is the alliance the player is in afterwards; with null, an emptied request reads as
 * declined.
 */
const applied = (request: string, own: object | null = null) => ({
  social: { alliances: [{ id: 3, name: 'Lanternes', request }], rooms: [], alliance: own },
});
/**
 * Ids count up from 1, so a longer list of texts has fresh rows at its end. They come from player
 * 8, because own messages raise nothing.
 */
const room = (key: string, texts: string[], more: object = {}) => ({
  social: {
    alliances: [],
    rooms: [{ key, room: key, unread: 1, rows: texts.map((text, i) => ({ id: i + 1, player: 8, text })), ...more }],
  },
});

// Each row holds the expected notice, the old snapshot and the sections that change; an empty text
// means that nothing is shown. Infection 24 passes one limit (10) and 26 passes two (10 and 25),
// so that is told, while 26 to 39 stays at two and is not.
it.each([
  ['Infection · 26 %', state(), war({ self: { infection: 26 } })],
  ['', state({ player: { id: 7, world: 1 } }), { player: { id: 7, world: 2 }, ...war({ start: 2, chapter: 'Deux' }) }],
  ['', state(war({ self: { infection: 26 } })), war({ self: { infection: 39 } })],
  ['Nouveau chapitre · Deux', state(), war({ start: 2, chapter: 'Deux' })],
  ['La guerre des Varrows commence.', state(), war({ day: 6 })],
  [
    'Ta garnison est assiégée au secteur 42. Ouvre le bilan pour défendre le rempart.',
    state(),
    { world: { armies: [garrison(5)] } },
  ],
  ['', state({ world: { armies: [garrison(5)] } }), { world: { armies: [garrison(5), garrison(5), garrison(6, 8)] } }],
  [
    'Le premier défenseur a ouvert le dépôt du secteur 9. Tu peux prolonger les pistes.',
    state(),
    frontier({ progress: 1 }),
  ],
  ['Secteur 42 perdu, 16 contre 18.', state(), { world: { battles: [battle(5, true, 7)] } }],
  ['Assaut repoussé au secteur 42, 18 contre 16.', state(), { world: { battles: [battle(5, false, 8)] } }],
  [takenBy(9, 'X'), state(), news(takenBy(9, 'X'))],
  [closedBefore(9), state(), news(closedBefore(9))],
  [rallyEnded(9), state(), news(rallyEnded(9))],
  [siegeEnded(9), state(), news(siegeEnded(9))],
  ['', state(), news('6 soldats sont rentrés dans la cité.')],
  ['', state({ world: { battles: [battle(5, true, 7)] } }), { world: { battles: [battle(5, true, 7)] } }],
  ['Candidature acceptée · Lanternes', state(applied('apply')), applied('', { id: 3 })],
  ['Candidature déclinée · Lanternes', state(applied('apply')), applied('')],
  ['', state(applied('apply')), applied('', { id: 4 })],
  ['', state(), frontier({ progress: 1, mine: true })],
  [
    'Défense commune réussie au secteur 9. Dépôt et pistes prolongés à 24 h.',
    state(frontier({ progress: 1 })),
    frontier({ progress: 2, done: true }),
  ],
  [
    'Une alliance t’invite à la rejoindre.',
    state(),
    { social: { alliances: [{ id: 3, request: 'invite' }], rooms: [] } },
  ],
  ['Nouveau message privé.', state(), room('dm:7-8', ['Salut'])],
  ['', state(), room('alliance', ['Bonjour @ann'])],
  ['Un commandant te mentionne.', state(room('alliance', ['Un'])), room('alliance', ['Un', 'Bonjour @ANN'])],
  ['', state(room('alliance', [])), room('alliance', ['Bonjour @ann'], { silent: true })],
])('tells "%s"', (text, old, more) => {
  changes(old, state(more));
  expect(line.textContent).toBe(text);
});

it('shows one alert every 15 seconds and keeps all of them in the journal', () => {
  // Two alerts from one snapshot: the war is told before the level of the pass, so the second
  // falls into the rest and reaches only the journal.
  const both = state({ ...war({ day: 6 }), economy: { level: 2, levels: { tech: 0 } } });
  changes(state(), both);
  expect(line.textContent).toBe('La guerre des Varrows commence.');
  expect(journal(both)).toContain('Alertes de cette session · 2');
  // Exactly 15 seconds later the rest is over.
  vi.advanceTimersByTime(15_000);
  changes(state(), state(war({ self: { infection: 80 } })));
  expect(line.textContent).toBe('Infection · 80 %');
  // With the clock set back an hour, the last alert lies in the future; that must not hold back
  // new ones until the clock catches up.
  vi.setSystemTime(Date.now() - 3_600_000);
  changes(state(), state(war({ self: { infection: 30 } })));
  expect(line.textContent).toBe('Infection · 30 %');

  // A kind that is switched off does not reach the journal either, so the count stays at 2 + 1 + 1
  // = 4.
  const quiet = state({ ...war({ day: 6 }), profile: { preferences: { ...wishes, war: false } } });
  changes(state(), quiet);
  expect(journal(quiet)).toContain('· 4');
  // Another player id is another commander, which clears the journal although the user is the
  // same.
  changes(state(), state({ player: { id: 8 } }));
  expect(journal(state({ player: { id: 8 } }))).toBe('');
});

it('says to who listens how an assault ended, where the map shows it, and not to the next player', () => {
  const said: unknown[] = [];
  const log = {
    childElementCount: 1,
    append: (one: HTMLElement) => said.push(one.textContent),
    replaceChildren: () => said.splice(0),
  };
  vi.stubGlobal('location', { hash: '#map' });
  // `Object` called with a tag name returns a new object that takes properties such as
  // `textContent`, which is enough for an element here.
  vi.stubGlobal('document', { getElementById: (id: string) => (id === 'heard' ? log : line), createElement: Object });
  // Player 8 guards, so player 7 is told as the attacker, with the attack's 18 named first.
  changes(state(), state({ world: { battles: [battle(5, true, 8)] } }));
  expect([line.textContent, ...said]).toEqual(['', 'Secteur 42 conquis, 18 contre 16.']);
  changes(state(), state({ user: 'Bob' }));
  expect(said).toEqual([]);
});

it('an alert that a receipt covers at once is told after it, but not to the next player', () => {
  changes(state(), state(war({ day: 6 })));
  flash('Connexion rétablie');
  // Reads the notice at 0, 3 and 6 seconds: the receipt, then the alert it covered, then nothing.
  const told = [0, 3000, 3000].map((wait) => {
    vi.advanceTimersByTime(wait);
    return line.textContent;
  });
  expect(told).toEqual(['Connexion rétablie', 'La guerre des Varrows commence.', '']);

  // Lets the rest run out; otherwise the next alert would not be shown at all, and the empty line
  // at the end would prove nothing.
  vi.advanceTimersByTime(15_000);
  changes(state(), state(war({ day: 6 })));
  flash('Action enregistrée');
  changes(state(), state({ user: 'Bob' }));
  vi.advanceTimersByTime(3000);
  expect(line.textContent).toBe('');
});

// From 22:00 to 07:00 the span crosses midnight, so 23:30 counts by the start and 06:59 by the
// end. The end itself is no longer quiet.
it.each([
  ['22:00', '07:00', '23:30', true],
  ['22:00', '07:00', '06:59', true],
  ['22:00', '07:00', '07:00', false],
  ['08:00', '12:00', '07:59', false],
  ['22:00', '22:00', '22:00', false],
  ['22:00', '', '23:00', false],
])('quiet from %s to %s: %s is %s', (quietStart, quietEnd, time, quiet) => {
  expect(isQuiet({ ...wishes, quietStart, quietEnd }, time)).toBe(quiet);
});
