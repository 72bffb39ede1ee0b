import { vi } from 'vitest';
import { createWorld, join } from '../../engine/world-creation.ts';
import type { Commander, World } from '../../ground/records.ts';
import { view } from '../../engine/snapshots.ts';
import type { PhoneSnapshot } from '../../../frames.ts';
import { assemble } from './assemble.ts';
import type { Lang } from '../kit/context.ts';
import { dispatcher } from './dispatcher.ts';
import type { Shell } from '../kit/state.ts';

/** A commander's phone without a page: every screen gives its markup, commands land in `send`. */
export interface TestPhone {
  shell: Shell;
  world: World;
  me: Commander;
  send: ReturnType<typeof vi.fn>;
  /** Takes a snapshot of the world as it is now. */
  refresh(): void;
  /** Presses a button with this action and id, whether a screen shows one or not. */
  press(action: string, id?: string | number): void;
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

/** The world is small and always the same; change it, then `refresh`. */
export function testPhone({ lang = 'en', embedded = false }: { lang?: Lang; embedded?: boolean } = {}): TestPhone {
  const world = createWorld(7, Date.UTC(2026, 5, 10), { size: 25 });
  const me = join(world, 'ana', 'Ana', '#3a7bd5')!;
  const send = vi.fn();
  let click: (event: Event) => void = () => undefined;
  const regions = { top: element(), scroll: element(), nav: element(), modal: element() };
  const shell = assemble({
    root: element(),
    toast: element(),
    theater: element(),
    regions,
    send,
    lang,
    embedded,
    hudHeight: () => 120,
    listen: (event, handler) => {
      if (event === 'click') click = handler as typeof click;
    },
  });
  dispatcher(shell);
  // Nothing is drawn; a render only starts the next count.
  shell.render = vi.fn(() => void shell.state.renders++);
  const refresh = () => {
    shell.state.v = { ...(structuredClone(view(world, me.id)) as PhoneSnapshot), campaign: 'test' };
    shell.state.renders++;
  };
  const press = (act: string, id: string | number = '') => {
    const button = { disabled: false, dataset: { act, id: String(id) } };
    click({ target: { closest: () => button }, detail: 0 } as unknown as Event);
  };
  refresh();
  return { shell, world, me, send, refresh, press };
}
