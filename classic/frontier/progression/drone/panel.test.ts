import { expect, test, vi } from 'vitest';
import type { World } from '../../ground/records.ts';
import { commander } from '../../engine/commander.ts';
import type { PanelContext } from '../../phone/kit/context.ts';
import * as markup from '../../phone/kit/markup.ts';
import { dronePhone } from './panel.ts';
import { fresh } from './rules.ts';

/** A phone in English, on a seat with an assembled drone. */
function phone(marches: object[] = []) {
  const me = commander({ time: 0, clock: 0 } as World, 'ann', 0);
  fresh(me);
  Object.assign(me.drone!, { level: 6, parts: 50, installed: ['ember'] });
  me.buildings.hq = 5;
  const send = vi.fn();
  const ui = {
    ...markup,
    m: me,
    v: { marches, battles: [] },
    t: (_: string, en: string) => en,
    n: (value = 0) => String(Math.floor(value)),
    label: ({ en }: { en: string }) => en,
    desc: ({ descEn }: { descEn: string }) => descEn,
    control: (action: string, text: string, disabled = false, id = '') => markup.button(action, text, '', disabled, id),
    armyName: (army: number) => `Army ${army + 1}`,
    art: () => '',
    unavailable: () => false,
    send,
  } as unknown as PanelContext;
  const panel = dronePhone(ui);
  const body = panel.panels!().drHome();
  const control = (action: string, id: string): string =>
    body.match(new RegExp(`<button[^>]*data-act="${action}" data-id="${id}".*?</button>`))![0];
  return { me, panel, body, control, send };
}

test('each step names what is missing first', () => {
  const { body, control } = phone();
  expect(control('drUpgrade', 'frame')).toMatch(/disabled.*Requires hangar 1</);
  expect(control('drUpgrade', 'wing')).toMatch(/^((?!disabled).)*Upgrade</);
  expect(body).toContain('Siege strength');
  expect(body).toContain('<b>+2.4 %</b>');
  expect(body).toContain('4.30 s');
});

test('while its army is away the whole loadout is frozen', () => {
  const { control } = phone([{ id: 'ann', army: 0 }]);
  expect(control('drSlot', 'ember')).toContain('disabled');
  expect(control('drArmy', '1')).toContain('disabled');
  expect(control('drUpgrade', 'wing')).toMatch(/disabled.*Deployed/);
});

test('taps become commands; links of other panels pass', () => {
  const { panel, send } = phone();
  const tap = (action: string, id: string) => panel.click!(action, id, null as unknown as HTMLElement);
  tap('drArmy', '2');
  tap('drSlot', 'wing');
  expect(tap('msGo', 'world')).toBe(false);
  expect(send.mock.calls).toEqual([[{ type: 'droneArmy', army: 2 }], [{ type: 'droneSlot', id: 'wing' }]]);
  expect(panel.panels!().drParts()).toContain('Sectors captured');
});
