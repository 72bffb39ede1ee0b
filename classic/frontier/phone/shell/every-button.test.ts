/*
 * Walks through the phone's screens by pressing the enabled buttons found in their markup, and
 * plays the orders that come out against copies of the world. The walk starts from the tabs, and
 * the place to which a press leads joins the queue, so dialogs are found through buttons alone.
 * Texts in the snapshot carry markup of their own, which shows up wherever a screen fails to
 * escape them. Faults are collected and compared with an empty list at the end, so one run reports
 * them together. A second test does the same for the alerts in the screen's head.
 */
import { expect, test, vi } from 'vitest';
import { emigrate } from '../../../../host/front/cities/emigration.ts';
import { freshBoard, midSeason, send, START } from '../../../../tools/play/board.ts';
import type { PhoneSnapshot } from '../../../frames.ts';
import { AMONG_OTHERS } from '../../engine/orders/neighbours.ts';
import { view } from '../../engine/snapshots.ts';
import { tick } from '../../engine/world-step.ts';
import { base } from '../city/city.ts';
import { cap } from '../../numbers/armies.ts';
import type { Commander, World } from '../../ground/records.ts';
import type { Phone } from '../kit/phone.ts';
import { testPhone } from './fixture.ts';
import { tabBody } from './later.ts';
import { bar, head, survey } from './render.ts';
import { sheet } from './sheet.ts';

/**
 * Groups are action, subject, the attributes that follow, and the label. `data-id` has to come
 * straight after `data-act`, and `disabled` or `aria-label` after both, or the walk does not see
 * them.
 */
const BUTTON = /data-act="([^"]*)" data-id="([^"]*)"([^>]*)>(.*?)<\/button>/gs;
const SIGNS: Record<string, string> = { amp: '&', lt: '<', gt: '>', quot: '"', '#39': "'" };
/**
 * A browser decodes attributes before the dispatcher reads them; here the ids come from raw
 * markup, so `a&amp;b` has to become `a&b` first.
 */
const plain = (text: string) => text.replace(/&(#?\w+);/g, (_, name: string) => SIGNS[name]!);

/** What a screen reader says of a button. */
const spoken = (attributes: string, label: string): string =>
  / aria-label="([^"]*)"/.exec(attributes)?.[1] ??
  label
    .replace(/<[^>]*aria-label="([^"]*)"[^>]*>/g, ' $1 ')
    .replace(/<[^>]*>/g, ' ')
    .replace(/\s+/g, ' ')
    .trim();

const HOSTILE = '<img src=x onerror=alert(1)>';

/** A copy in which all names, messages and reports want to become markup. */
const poison = <T>(value: T, key = ''): T => {
  // Only strings under these keys change, and items of a list count under the list's key. Ids and
  // kinds stay as they are, so lookups still work and orders name real things.
  if (typeof value === 'string') return (/^(name|text|title|fr|en)$/.test(key) ? HOSTILE + value : value) as T;
  if (Array.isArray(value)) return value.map((item) => poison(item, key)) as T;
  if (!value || typeof value !== 'object') return value;
  return Object.fromEntries(Object.entries(value).map(([name, item]) => [name, poison(item, name)])) as T;
};

/** Where the player is, and what he has chosen there. */
const place = ({ tab, dialog, trail, building, hero, tile, chosen, placement, watching, battle, resultKey }: Phone) =>
  structuredClone({ tab, dialog, trail, building, hero, tile, chosen, placement, watching, battle, resultKey });

function screen(phone: Phone): string {
  if (phone.dialog) return sheet(phone);
  const body =
    phone.tab === 'base' && !phone.battle ? base(phone) : tabBody(phone, phone.battle ? 'battle' : phone.tab);
  return head(phone) + body + bar(phone);
}

/** Gifts to a full garrison are refused, and have to say so. Of the computer's commanders some serve the player. */
function fullHouses(): World {
  const world = midSeason(131, 0);
  const [{ id, alliance: side }, ally] = world.players as [Commander, Commander];
  // Whether an invitation is taken shows only after the ticks; the expectation below makes sure
  // that at least one bot serves the player.
  for (const bot of world.bots) if (bot.independent) send(world, id, { type: 'inviteAI', id: bot.id, side, serial: 0 });
  tick(world, 130);
  expect(world.bots.some((bot) => bot.alliance === side)).toBe(true);
  ally.troops = cap(ally);
  return world;
}

/** A developed city inside the main front. */
function loneCity(): World {
  const former = midSeason(131, 0);
  return emigrate(JSON.stringify(former), former.players[0]!.id, START)!;
}

/** What the frame's page sees to itself, or its host. */
const ELSEWHERE = new Set(['leavePhone', 'dominion', 'supply', 'cityHarvest']);

test.each([
  { board: 'mid-season', open: fullHouses, least: 900 },
  { board: 'first hour', open: () => freshBoard(7), least: 200 },
  { board: 'inside the main front', open: loneCity, least: 900, embedded: true },
])(
  'whatever can be pressed has its own name and is answered; the host takes every order or says why not: $board',
  ({ open, least, embedded }) => {
    vi.stubGlobal('CSS', { escape: String });
    vi.stubGlobal('document', { documentElement: { dataset: {} } });
    const { phone, press, send: sent } = testPhone({ embedded });
    const world = open();
    const { id } = world.players[0]!;
    // The world itself keeps its plain texts, since the orders are played on copies of it later.
    phone.v = { ...poison(structuredClone(view(world, id)) as PhoneSnapshot), campaign: 'test' };
    phone.tile = phone.m.home;
    survey(phone);

    const faults: string[] = [];
    const orders = new Set<string>();
    // Nothing here could sound.
    const pressed = new Set<string>(['laneSound@battle', 'laneSound@lgFight']);
    const tabs = (['base', 'heroes', 'world', 'alliance', 'season'] as const).slice(0, embedded ? 2 : 5);
    const places = tabs.map((tab) => ({ ...place(phone), tab }));
    // The list grows while it is walked, and the loop reaches what is added. Only a button not
    // pressed before adds a place, which is what lets the walk end.
    for (const here of places) {
      Object.assign(phone, structuredClone(here), { asked: {}, armed: '', film: null });
      const markup = screen(phone);
      // Taken after drawing, because a screen may change the phone while it draws; each button is
      // then pressed from the state that showed it.
      const drawn = place(phone);
      const name = phone.dialog || (phone.battle ? 'battle' : phone.tab);
      if (/undefined|NaN|\[object|Unavailable|<img src=x|aria-label="[^"]*</.test(markup))
        faults.push(`${name} shows ${markup.match(/.{300}<img src=x/g)}`);
      const heard = new Map<string, string>();
      for (const [, action = '', subject = '', rest = '', label = ''] of markup.matchAll(BUTTON)) {
        const words = spoken(rest, label);
        // The first button with these words sets what they mean. The same action and subject may
        // repeat them, but a different one is a fault.
        const alike = heard.get(words) ?? `${action} ${subject}`;
        if (alike !== `${action} ${subject}`) faults.push(`${name}: “${words}” is ${alike}, and ${action} ${subject}`);
        heard.set(words, alike);
        // What gives an order is tried on each of its subjects, everything else on a person and on a computer's commander.
        const group = world.bots.some((bot) => bot.id === subject) ? ':computer' : '';
        // An action that has sent nothing yet is pressed once per screen for people and once for
        // bots. After its first order the key carries the subject: `x@war` for the first, then
        // `x@war:p2` for the next.
        const button = `${action}@${name}${orders.has(action) ? `:${subject}` : group}`;
        if (rest.includes(' disabled') || pressed.has(button)) continue;
        pressed.add(button);
        Object.assign(phone, structuredClone(drawn), { asked: {}, armed: '', film: null });
        sent.mockClear();
        press(action, plain(subject));
        // What cannot be taken back asks for a second press.
        if (phone.armed) press(action, plain(subject));
        if (sent.mock.calls.length) orders.add(action);
        for (const [order] of sent.mock.calls) {
          // Each order meets the same untouched world, so an earlier one cannot spoil or excuse a
          // later one.
          const after = structuredClone(world);
          const me = after.players.find((player) => player.id === id)!;
          // Cleared first, so that a notice found afterwards is the answer to this order.
          me.notice = null;
          if (embedded && AMONG_OTHERS.has(order.type)) faults.push(`${button}: ${order.type} is refused in a city`);
          if (!ELSEWHERE.has(order.type) && !send(after, id, order) && !me.notice)
            faults.push(`${button}: ${JSON.stringify(order)}`);
        }
        places.push(place(phone));
      }
    }
    vi.unstubAllGlobals();
    expect(faults).toEqual([]);
    // An empty list of faults would also come from a walk that found hardly any buttons.
    expect(pressed.size).toBeGreaterThan(least);
  },
);

test('whatever the head of the screen reports can be pressed', () => {
  vi.stubGlobal('document', { documentElement: { dataset: {} } });
  const { phone, me, press } = testPhone();
  const { v, m } = phone;
  m.arena.invite = { id: 'i', from: 'x', to: me.id, army: 0, end: 30 };
  v.cities.wars = [{ id: 'w', phase: 'fight', tile: 3, end: 40 }] as never;
  m.cities.orders = [{ id: 'w', joined: true, votes: [] }] as never;
  m.freight.fight = { id: 'f' } as never;
  const siege = { id: 'r', leader: 'x', tile: me.home, members: [], phase: 'march', end: 50 };
  const here = place(phone);
  const alerts = new Set<string>();
  for (const rallies of [[], [siege], [{ ...siege, combat: {} }]]) {
    v.rallies = rallies as never;
    for (const [, action = '', subject = '', rest = ''] of head(phone).matchAll(BUTTON)) {
      if (rest.includes('vr-alert')) alerts.add(action);
      press(action, subject);
      Object.assign(phone, structuredClone(here), { film: null });
    }
  }
  vi.unstubAllGlobals();
  // A set keeps the order of first appearance, so this also pins the order in which the alerts
  // turn up over the three rounds: no rally, one on the march, one in combat.
  expect([...alerts]).toEqual(['cwOpen', 'gdInvite', 'lgCargo', 'stronghold', 'watchSiege']);
});
