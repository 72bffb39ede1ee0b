/*
 * Draws the infirmary's dialog and the card that leads to it. The dialog stacks four panels: beds,
 * the group under treatment, the waiting wounded and a text of rules. The numbers are worked out
 * anew from `phone.m` at each drawing; the one thing kept between drawings is the chosen batch
 * size in `phone.chosen.clinic.patients`. The `pgPatients` tap writes that size, `batch` reads it
 * back and limits it, and `pgHeal` sends it as an order and clears it.
 */
import {
  bar,
  funds,
  level,
  link,
  notice,
  numeral,
  price,
  siteLink,
  timeLeft,
} from '../../phone/development/display.ts';
import { inWorld } from '../../phone/kit/in-world.ts';
import { button, meter, panel, row, title } from '../../phone/kit/markup.ts';
import { control } from '../../phone/kit/orders.ts';
import { buildingName } from '../../phone/kit/building.ts';
import type { Phone, Screens } from '../../phone/kit/phone.ts';
import { caption, picture, rows } from '../../phone/kit/pieces.ts';
import { label, t } from '../../phone/kit/text.ts';
import { aidButton } from '../aid/screens.ts';
import { isBranch, size } from '../specialists/rules.ts';
import { CORPS } from '../specialists/tables.ts';
import { affordableBatch, beds, occupied, treatment, type WoundedGroup } from './rules.ts';

/** The infirmary's cell, and the sheets by its level. */
const CELL = 5;
/**
 * Must stay sorted from the highest level down, because `look` takes the first entry whose level
 * is reached: 12 gives `village-elite`. The entry for level 0 catches the rest, so that the search
 * always finds one.
 */
const LOOKS = [
  { level: 18, sheet: 'village-ascended' },
  { level: 8, sheet: 'village-elite' },
  { level: 0, sheet: 'upgrades' },
] as const;

const look = (phone: Phone): string => {
  const { sheet } = LOOKS.find(({ level }) => phone.m.buildings.hospital >= level)!;
  return picture(sheet, CELL);
};
/**
 * Soldiers under treatment still count here, though not in `waiting`: with 7 waiting and 5 in
 * treatment, a first-level infirmary without studies reads “12 / 12”.
 */
const filled = (phone: Phone): string => `${occupied(phone.m)} / ${beds(phone.m)}`;
const waiting = (phone: Phone): string => `${phone.m.wounded.count} ${t('en attente', 'waiting')}`;

/** A card that leads to the infirmary; only with a bed in use, unless forced. */
export function clinicCard(phone: Phone, force = false): string {
  // Without a `wounded` record there is no card, even when it is forced.
  const { wounded, healing } = phone.m;
  if (!wounded || (!force && !occupied(phone.m))) return '';
  const state = healing
    ? `${healing.count} ${t('en soins', 'in treatment')} · ${timeLeft(phone, healing)}`
    : t('Organiser les soins', 'Manage treatment');
  return link(
    'pgClinic',
    caption(look(phone), `${buildingName('hospital')} · ${filled(phone)}`, waiting(phone), state),
  );
}

/**
 * A roster key is the branch followed by one digit for the grade, so `armor3` splits into `armor`
 * and 3. A branch that is not known gets an empty name instead of a failed lookup in `CORPS`.
 */
function groupRows({ count, roster }: WoundedGroup): string {
  const lines = Object.entries(roster)
    .map(([key, soldiers]) => ({ branch: key.slice(0, -1), grade: Number(key.at(-1)), soldiers }))
    .sort((a, b) => b.grade - a.grade)
    .map(({ branch, grade, soldiers }) =>
      row(`${isBranch(branch) ? label(CORPS[branch]) : ''} · ${numeral(grade)}`, `<b>${soldiers}</b>`),
    );
  // `count` includes the basic recruits and the roster does not: ten wounded with two `armor3`
  // leave eight recruits.
  const recruits = count - size(roster);
  if (recruits > 0) lines.push(row(t('Recrues ordinaires', 'Basic recruits'), `<b>${recruits}</b>`));
  return lines.length ? rows(...lines) : '';
}

/**
 * The meter divides by at least 1, so an infirmary without beds gives 0 and not 0 / 0.
 */
function header(phone: Phone): string {
  const { hospital } = phone.m.buildings;
  return panel(`
    ${caption(
      look(phone),
      `${buildingName('hospital')} · ${level(hospital)}`,
      `${filled(phone)} ${t('lits occupés', 'beds occupied')}`,
      waiting(phone),
    )}
    ${meter(occupied(phone.m) / Math.max(1, beds(phone.m)))}
    ${inWorld(phone, 'building.hospital')}
  `);
}

function underTreatment(phone: Phone): string {
  const { healing } = phone.m;
  if (!healing) return '';
  // Inside this function `row` is the commander's own aid request for the treatment and hides the
  // markup helper of that name. Without such a request no aid button is drawn.
  const row = phone.m.aid.own.find(({ key }) => key === 'heal');
  return panel(`
    ${title(
      `${t('Retour en garnison', 'Return to garrison')} · ${timeLeft(phone, healing)}`,
      `${healing.count} ${t('en soins', 'in treatment')}`,
    )}
    ${bar(phone, healing)}
    ${groupRows(healing)}
    ${row ? aidButton(phone, row) : ''}
  `);
}

/**
 * Called only when somebody waits and nobody is being treated, since `treatment` gives no offer
 * while a group is in its beds. The chosen size may exceed what the commander can pay: the price
 * is still shown, and only the order is disabled.
 */
function batch(phone: Phone): string {
  const { patients } = phone.chosen.clinic;
  const max = treatment(phone.m, phone.m.capacity)?.max ?? 0;
  if (!max) {
    const full = t(
      'Garnison complète. Agrandis la caserne ou le dépôt pour accueillir les blessés.',
      'Garrison full. Upgrade the barracks or depot to make room.',
    );
    return notice(full) + siteLink('barracks', buildingName('barracks'));
  }
  const affordable = affordableBatch(phone.m, phone.m.capacity);
  // The stored choice can be out of date, so it is brought back into 1 to `max`: a choice of 10
  // becomes 4 when only four fit. When nothing can be paid, `affordable` is 0 and one soldier is
  // offered. Staying in this range is what guarantees an offer on the next line.
  const count = Math.max(1, Math.min(max, patients ?? affordable));
  const offer = treatment(phone.m, phone.m.capacity, count)!;
  const payable = funds(phone, offer);
  // Each button carries the resulting size, not a step, so the tap can store it as it is. At the
  // ends of the range the sizes 0 and `max` + 1 are disabled.
  const choice = (size: number, text: string, disabled = false, name = '') =>
    button('pgPatients', text, { id: size, disabled, spoken: name });
  return `
    <div class="vr-steps">
      ${choice(count - 1, '−', count === 1, t('Réduire', 'Decrease'))}
      <b>${count} / ${max}</b>
      ${choice(count + 1, '+', count === max, t('Augmenter', 'Increase'))}
    </div>
    <div class="vr-three">
      ${choice(1, t('Un', 'One'))}
      ${choice(Math.ceil(max / 2), '½')}
      ${choice(affordable || max, 'Max')}
    </div>
    ${price(phone, offer)}
    ${control(phone, 'pgHeal', `${t('Soigner', 'Treat')} · ${count}`, { id: count, disabled: !payable })}
    ${payable ? '' : notice(t('Ressources insuffisantes pour ce groupe.', 'Insufficient resources for this group.'))}
  `;
}

function waitingRoom(phone: Phone): string {
  const { wounded, healing } = phone.m;
  const heading = wounded.count
    ? `${t('Blessés', 'Wounded')} · ${wounded.count}`
    : t('Aucun blessé en attente', 'No patients waiting');
  return panel(`
    ${title(t('En attente', 'Waiting'), heading)}
    ${groupRows(wounded)}
    ${wounded.count && !healing ? batch(phone) : ''}
  `);
}

/**
 * The text repeats what `rules.ts` does and must change with it: `triage` puts high grades first,
 * `occupied` counts the group under treatment, and `admit` counts as dead whoever finds no bed.
 */
const rules = (): string =>
  panel(`
    <p>${t(
      'Les blessés gardent leur spécialité. Les grades élevés sont prioritaires. Un soin réserve une place en garnison et occupe un lit jusqu’au retour.',
      'Wounded troops keep their specialty. Higher grades have priority. Treatment reserves a garrison slot and occupies a bed until discharge.',
    )}</p>
    <p>${t(
      'Sans lit libre, les pertes supplémentaires sont définitives. Améliore l’infirmerie et la médecine pour accueillir et soigner davantage de soldats.',
      'When every bed is full, further casualties are permanent. Upgrade the infirmary and medicine to admit and treat more soldiers.',
    )}</p>
    ${siteLink('hospital', t('Améliorer l’infirmerie', 'Upgrade infirmary'))}
  `);

export const dialogs: Screens['dialogs'] = {
  pgClinic: (phone) => header(phone) + underTreatment(phone) + waitingRoom(phone) + rules(),
};

export const taps: Screens['taps'] = {
  pgPatients(phone, id) {
    phone.chosen.clinic.patients = Number(id);
  },
  // Clearing the choice makes the next drawing propose the largest batch that can be paid again.
  pgHeal(phone, id) {
    phone.send({ type: 'heal', count: Number(id) });
    phone.chosen.clinic.patients = null;
  },
};
