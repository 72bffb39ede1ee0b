/*
 * Builds the eras dialog and the card that leads to it, as markup strings drawn from the phone's
 * own record. The dialog joins the skyline, one panel per entry of ERAS and the rules, and each
 * panel holds its era's charter buttons. A tap on a button reaches the pgCharter handler, which
 * passes the order to sendConfirmed.
 */
import { FAST_WAIT } from '../../../../shared/city-numbers.ts';
import { hq, link, numeral, siteLink } from '../../phone/development/display.ts';
import { inWorld } from '../../phone/kit/in-world.ts';
import { panel, title } from '../../phone/kit/markup.ts';
import { control, sendConfirmed } from '../../phone/kit/orders.ts';
import type { Phone, Screens } from '../../phone/kit/phone.ts';
import { caption, howTo, picture, plaque } from '../../phone/kit/pieces.ts';
import { clock, desc, label, t } from '../../phone/kit/text.ts';
import { charterCost, eraFor } from './rules.ts';
import { CHARTER_CORES, CHARTER_LOCK, type CharterId, CHARTERS, ERAS } from './tables.ts';

const eraPicture = (era: number): string => picture('eras', era);

const current = (phone: Phone): number => eraFor(phone.m.buildings.hq);
const eraTitle = (era: number): string => `${t('Époque ', 'Era ')}${numeral(era + 1)}`;

/** A card that leads to the eras. */
export function eraSummary(phone: Phone): string {
  const era = current(phone);
  // Counts the eras reached that have no charter yet. At headquarters 8 the era is 2, so the slice
  // covers eras 0 to 2; later eras cannot be chosen yet and must not count.
  const open = phone.m.charters.slice(0, era + 1).filter((charter) => !charter).length;
  const sub = open
    ? `${open} ${t('choix de ville en attente', open === 1 ? 'city choice available' : 'city choices available')}`
    : t('Voir les chartes de la ville', 'View city charters');
  return link('pgEras', caption(eraPicture(era), eraTitle(era), label(ERAS[era]), sub));
}

function skyline(phone: Phone): string {
  const era = current(phone);
  // Undefined in the last era, which selects the closing message below.
  const next = ERAS[era + 1];
  return plaque(
    eraPicture(era),
    `<div>${title(`${hq(phone.m.buildings.hq)} · ${eraTitle(era)}`, label(ERAS[era]))}</div>
    <p>${next ? `${label(next)} · ${hq(next.hq)}` : t('Dernière époque atteinte.', 'Final era reached.')}</p>`,
  );
}

function rules(phone: Phone): string {
  // Follows the same fastTimers switch with which chooseCharter sets the lock. CHARTER_LOCK is in
  // seconds, so 1800 reads as 30 minutes.
  const wait = phone.m.fastTimers ? t(`${FAST_WAIT} secondes`, `${FAST_WAIT} seconds`) : `${CHARTER_LOCK / 60} minutes`;
  return (
    siteLink('hq', t('Développer le QG', 'Upgrade headquarters')) +
    howTo(
      t(
        'Adopte une charte par époque. Le premier choix est gratuit. Les effets des époques se cumulent et restent acquis entre les saisons.',
        'Adopt one charter per era. The first choice is free. Benefits stack across eras and carry over to the next season.',
      ),
      `${t('Après ', 'After ')}${wait}${t(
        `, tu peux remplacer une charte pour ${CHARTER_CORES} noyaux. Les travaux déjà lancés gardent leur coût et leur durée.`,
        `, you can replace a charter for ${CHARTER_CORES} cores. Existing projects keep their original cost and duration.`,
      )}`,
    )
  );
}

function charter(phone: Phone, era: number, id: CharterId): string {
  const { charters, charterUntil, calendar, cores } = phone.m;
  const chosen = charters[era] === id;
  const locked = era > current(phone);
  // Calendar seconds until the era's lock ends; at zero or below the charter can be replaced.
  const wait = charterUntil[era]! - calendar;
  const armed = phone.armed === `charter:${id}`;
  // The order of the tests decides which message wins: the active charter reads as active even
  // while its lock runs, and an unreached era names the headquarters level it needs. Missing cores
  // have no message of their own; they disable the button while the price stays visible.
  const caption = (): string => {
    if (chosen) return `✓ ${t('En vigueur', 'Active')}`;
    if (locked) return hq(ERAS[era]!.hq);
    if (wait > 0) return `${t('Changer dans ', 'Change in ')}${clock(wait)}`;
    if (armed) return t('Confirmer', 'Confirm');
    if (charters[era]) return t(`Remplacer · ${CHARTER_CORES} noyaux`, `Replace · ${CHARTER_CORES} cores`);
    return t('Adopter', 'Adopt');
  };
  // The button is disabled in the same cases in which chooseCharter refuses the order.
  return control(
    phone,
    'pgCharter',
    `<b>${label(CHARTERS[id])}</b><span>${desc(CHARTERS[id])}</span><small>${caption()}</small>`,
    {
      id,
      look: `pg-choice${chosen ? ' learned' : ''}${armed ? ' armed' : ''}`,
      disabled: chosen || locked || wait > 0 || cores < charterCost(phone.m, era),
    },
  );
}

function era(phone: Phone, index: number): string {
  const { hq: hqText, choices } = ERAS[index]!;
  const adopted = choices.find((id) => id === phone.m.charters[index]);
  const status = () => {
    if (index > current(phone)) return hq(hqText);
    return adopted ? t('Charte active', 'Active charter') : t('Premier choix gratuit', 'First choice free');
  };
  return panel(`
    ${caption(
      eraPicture(index),
      `${numeral(index + 1)} · ${status()}`,
      label(ERAS[index]),
      adopted ? label(CHARTERS[adopted]) : '',
    )}
    ${choices.map((id) => inWorld(phone, `charter.${id}`, label(CHARTERS[id]))).join('')}
    <div class="vr-two">${choices.map((id) => charter(phone, index, id)).join('')}</div>
  `);
}

export const dialogs: Screens['dialogs'] = {
  pgEras: (phone) => skyline(phone) + ERAS.map((_, index) => era(phone, index)).join('') + rules(phone),
};

export const taps: Screens['taps'] = {
  // This key must equal the one that charter() compares with phone.armed, or the button would not
  // show its confirmation.
  pgCharter: (phone, id) => sendConfirmed(phone, `charter:${id}`, { type: 'charter', id }),
};
