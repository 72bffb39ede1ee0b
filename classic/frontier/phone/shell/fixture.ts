import { vi } from 'vitest';
import type { PhoneSnapshot } from '../../../frames.ts';
import { view } from '../../engine/snapshots.ts';
import { createWorld, join } from '../../engine/world-creation.ts';
import type { Commander, World } from '../../ground/records.ts';
import type { Phone } from '../kit/phone.ts';
import { type Lang, speak } from '../kit/text.ts';
import { find, press } from './dispatcher.ts';
import { dialogBody, needAll } from './later.ts';
import { makePhone } from './record.ts';
import { survey } from './render.ts';

/** A commander's phone without a page: every screen gives its markup, orders land in `send`. */
export interface TestPhone {
  phone: Phone;
  world: World;
  me: Commander;
  send: ReturnType<typeof vi.fn>;
  /** Takes a snapshot of the world as it is now. */
  refresh(): void;
  /** Presses a button with this action and id, whether a screen shows one or not. Fails when nothing answers it. */
  press(action: string, id?: string | number): void;
  /** A dialog's markup. */
  body(dialog: string): string;
}

const classList = { add() {}, remove() {}, toggle() {} };
const element = () =>
  ({
    classList,
    querySelector: () => null,
    querySelectorAll: () => [],
    scrollTop: 0,
    dataset: {},
  }) as unknown as HTMLElement;

// Tests have every screen from the start.
await needAll();

/** The world is small and always the same; change it, then `refresh`. */
export function testPhone({ lang = 'en', embedded = false }: { lang?: Lang; embedded?: boolean } = {}): TestPhone {
  speak(lang);
  const world = createWorld(7, Date.UTC(2026, 5, 10), { size: 25 });
  const me = join(world, 'ana', 'Ana', '#3a7bd5')!;
  const send = vi.fn();
  const regions = { top: element(), scroll: element(), nav: element(), modal: element() };
  const phone = makePhone({
    root: element(),
    toast: element(),
    theater: element(),
    regions,
    send,
    embedded,
    listen: () => undefined,
  });
  // Nothing is drawn; a render only works out what its screens would ask for.
  phone.render = vi.fn(() => survey(phone));
  const refresh = () => {
    phone.v = { ...(structuredClone(view(world, me.id)) as PhoneSnapshot), campaign: 'test' };
    survey(phone);
  };
  refresh();
  return {
    phone,
    world,
    me,
    send,
    refresh,
    press(action, id = '') {
      if (!find(phone, action)) throw new Error(`No screen answers “${action}”`);
      press(phone, action, String(id), element());
    },
    body: (dialog) => dialogBody(phone, dialog),
  };
}
