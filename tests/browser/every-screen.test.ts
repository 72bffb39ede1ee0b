import { beforeAll, expect, test } from 'vitest';
import { view } from '../../classic/frontier/engine/snapshots.ts';
import { tick } from '../../classic/frontier/engine/world-step.ts';
import type { World } from '../../classic/frontier/ground/records.ts';
import { testPhone } from '../../classic/frontier/phone/shell/fixture.ts';
import { SECTIONS } from '../../classic/frontier/phone/guide/tables.ts';
import { midSeason, send } from '../../tools/play/board.ts';
import { DESKTOP, signIn } from './game.ts';
import { browser, game, play } from './play.ts';

/** A button's action and its id. */
type Press = [action: string, id: string];

/** Most phones are wider. */
const SMALL_PHONE = { width: 360, height: 640 };

/** Dialogs of the lane battle; the others open from the city. */
const IN_BATTLE = ['powersHelp', 'help', 'abandon'];
/** Dialogs that need a subject. */
const SUBJECTS: Record<string, Press> = { teamEditor: ['editTeam', '1'] };

play();
let frame: string;

beforeAll(async () => {
  frame = JSON.stringify({ varrowFrame: { seq: 1, removed: [], privateRemoved: [] }, campaign: 'board', ...seat() });
});

/** What a commander of some weeks sees, with one battle behind them and another on the road. */
function seat() {
  const world = midSeason(3, 0);
  const { id } = world.players[0]!;
  const battle = { type: 'expedition', stage: 5, army: 0 };
  send(world, id, { type: 'recruitTen' });
  dig(world, id);
  send(world, id, { type: 'recall', army: 0 });
  tick(world, 120);
  send(world, id, battle);
  tick(world, 60);
  send(world, id, battle);
  tick(world, 1);
  return view(world, id);
}

/** Spends the energy where something may lie, so that the dig's board shows finds. */
function dig(world: World, id: string) {
  for (let i = 0; i < 7; i++) {
    const { rows, cols, cells, round, season, side } = view(world, id).me!.excavation;
    const hopeful = (content: number, at: number) => content === -2 && rows[Math.floor(at / 6)]! && cols[at % 6]!;
    send(world, id, { type: 'excavate', round, season, side, cell: cells.findIndex(hopeful) });
  }
}

test.each(['fr', 'en'] as const)(
  'every dialog and activity has its screen, and every text its room: %s',
  async (lang) => {
    const page = await (await browser.newContext({ reducedMotion: 'reduce' })).newPage();
    const faults: string[] = [];
    page.on('pageerror', (error) => faults.push(String(error)));
    page.on(
      'response',
      (answer) => answer.ok() || answer.status() === 304 || faults.push(`${answer.status()} ${answer.url()}`),
    );
    // In the host's place stands a world that does not move.
    await page.routeWebSocket('**/classic/socket', (phone) => phone.onMessage(() => phone.send(frame)));

    const headings = Object.keys(testPhone().phone.headings);
    const dialogs = headings.filter((id) => id !== 'powersHelp').map((id): Press => SUBJECTS[id] ?? [id, '']);
    const activities = SECTIONS.flatMap(({ places }) => places).map(({ id }): Press => ['gdVisit', id]);
    for (const viewport of [SMALL_PHONE, DESKTOP]) {
      await page.setViewportSize(viewport);
      await signIn(page, game.url, 'Ann', lang);
      await page.locator('canvas[data-art="battle"]').waitFor();
      await page.evaluate(() => document.fonts.ready);
      const found = [
        ...(await page.evaluate(openAll, { presses: IN_BATTLE.map((id): Press => [id, '']), from: 'close' })),
        ...(await page.evaluate(openAll, { presses: [...dialogs, ...activities], from: 'base' })),
      ];
      faults.push(...found.map((fault) => `${viewport.width} ${fault}`));
    }
    expect(faults).toEqual([]);
  },
);

/** Runs in the page: presses buttons as the screens have them, each after the one that leads back, and tells what is wrong. */
function openAll({ presses, from }: { presses: Press[]; from: string }): string[] {
  const phone = document.querySelector<HTMLElement>('#city')!;
  const faults: string[] = [];
  for (const [action, id] of presses) {
    press(from, '');
    press(action, id);
    const dialog = phone.querySelector('.vr-dialog:not([hidden])');
    const content = dialog?.querySelector('.vr-content')?.textContent.trim() ?? '';
    const shown = dialog ? !/^(Indisponible|Unavailable)$/.test(content) : phone.dataset.scene !== 'base';
    if (!shown) faults.push(`${action} ${id}: no screen`);
    for (const picture of (dialog ?? phone).querySelectorAll('.vr-picture'))
      if (picture.checkVisibility() && !picture.clientWidth) faults.push(`${action} ${id}: a picture without a size`);
    for (const text of misfits(dialog ?? phone)) faults.push(`${action} ${id}: no room for “${text}”`);
  }
  return faults;

  function press(act: string, subject: string): void {
    const button = document.createElement('button');
    Object.assign(button.dataset, { act, id: subject });
    phone.append(button);
    button.click();
    button.remove();
  }

  function misfits(surface: Element): string[] {
    const found: string[] = [];
    const range = document.createRange();
    const texts = document.createTreeWalker(surface, NodeFilter.SHOW_TEXT);
    while (texts.nextNode()) {
      const { parentElement, textContent } = texts.currentNode;
      // What details hold shows once they are open; headings for the ear alone need no room.
      if (!parentElement!.checkVisibility() || parentElement!.matches('.vr-unseen')) continue;
      range.selectNodeContents(texts.currentNode);
      const area = range.getBoundingClientRect();
      if (textContent!.trim() && area.width && !fits(parentElement!, area)) found.push(textContent!.trim());
      for (const { 0: word, index } of textContent!.matchAll(/\p{L}{3,}/gu)) {
        range.setStart(texts.currentNode, index);
        range.setEnd(texts.currentNode, index + word.length);
        const lines = new Set([...range.getClientRects()].map(({ top }) => Math.round(top / 6)));
        if (lines.size > 1) found.push(word);
      }
    }
    return found;
  }

  /** The text stays within every box around it that can be seen, up to one that scrolls or hangs free. */
  function fits(holder: Element, { left, right, top, bottom }: DOMRect): boolean {
    let [wide, high] = [false, false];
    for (let box: Element | null = holder; box; box = box.parentElement) {
      const style = getComputedStyle(box);
      // Players' names may be cut.
      if (style.textOverflow === 'ellipsis') return true;
      // Strips scroll sideways; sheets and tabs must not.
      wide ||= /auto|scroll/.test(style.overflowX) && !box.matches('.vr-content, .vr-scroll');
      high ||= /auto|scroll/.test(style.overflowY);
      const drawn =
        style.backgroundColor !== 'rgba(0, 0, 0, 0)' || style.borderTopWidth !== '0px' || style.overflowX !== 'visible';
      const edge = box.getBoundingClientRect();
      if (drawn && style.display !== 'inline') {
        if (!wide && (left < edge.left - 1 || right > edge.right + 1)) return false;
        if (!high && (top < edge.top - 3 || bottom > edge.bottom + 3)) return false;
      }
      if (style.position === 'absolute') return wide || (left >= -1 && right <= innerWidth + 1);
    }
    return true;
  }
}
