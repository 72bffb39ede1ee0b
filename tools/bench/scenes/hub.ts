/** Runs in the browser: builds the territory hub's sheet again and again, as a tap on it does. */
import type { PhoneSnapshot } from '../../../classic/frames.ts';
import { set } from '../../../classic/frontier/phone/kit/patch.ts';
import { needAll } from '../../../classic/frontier/phone/shell/later.ts';
import { makePhone } from '../../../classic/frontier/phone/shell/record.ts';
import { survey } from '../../../classic/frontier/phone/shell/render.ts';
import { sheet } from '../../../classic/frontier/phone/shell/sheet.ts';
import { update } from '../../../classic/frontier/phone/shell/update.ts';

const TIMES = 10;
/** Every opening counts with its fastest round, so that other programs on the machine do not. */
const ROUNDS = 5;

/** Milliseconds of script from the tap to the hub in the page, each time with a new snapshot. */
export async function open(board: PhoneSnapshot): Promise<number[]> {
  await needAll();
  const part = () => document.body.appendChild(document.createElement('div'));
  const regions = { top: part(), scroll: part(), nav: part(), modal: part() };
  const page = { root: document.body, regions, toast: part(), theater: part(), embedded: false };
  const phone = makePhone({ ...page, send: () => undefined, listen: () => undefined });
  phone.render = () => survey(phone);

  const times = Array.from({ length: TIMES }, () => Infinity);
  for (let i = 0; i < TIMES * ROUNDS; i++) {
    update(phone, structuredClone(board));
    phone.dialog = 'twWorld';
    const start = performance.now();
    set(regions.modal, sheet(phone));
    times[i % TIMES] = Math.min(times[i % TIMES]!, performance.now() - start);
    regions.modal.replaceChildren();
    await new Promise(requestAnimationFrame);
  }
  return times;
}
