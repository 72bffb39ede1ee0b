/*
 * Builds the world titan's dialog page as markup and handles the taps on it. `titanPage` first
 * matches the stored hunt choice to the current titan, then joins the sections, which read the
 * world view in `phone.v` and the player's own record in `phone.m`. The army and share taps only
 * rewrite that choice in `phone.chosen.journal.hunt`; a later `titanPage` call shows the result.
 * The page and the hunt order both take their head count from `troops`, so the same rounding and
 * limits apply to what is shown and what is sent.
 */
import { MIN_TROOPS, TOO_FEW } from '../../progression/sorties/tables.ts';
import { COLOSSUS, SCARAB, WOLF } from '../../battles/titan/tables.ts';
import { sectorName } from '../../ground/geography.ts';
import { armyName, firstFreeArmy } from '../../phone/kit/armies.ts';
import { art } from '../../phone/kit/heroes.ts';
import { button, meter, panel, row, tiny, title } from '../../phone/kit/markup.ts';
import { closeDialog, locateSector, track } from '../../phone/kit/navigation.ts';
import { control } from '../../phone/kit/orders.ts';
import type { Phone, Screens } from '../../phone/kit/phone.ts';
import { picture, plaque, rows } from '../../phone/kit/pieces.ts';
import { clock, esc, label, n, t } from '../../phone/kit/text.ts';
import { loot, nav } from './goal-panel.ts';

/**
 * Each value is button id, multiplier and label source at once. These fractions are exact in
 * binary, so 0.25 prints as 25 % and still equals itself after the trip through the button id and
 * `Number`.
 */
const SHARES = [0.25, 0.5, 1];
/** Seconds that a march and its fight need. */
const HUNT_SECONDS = 36;

/** How each species fights. */
const ADVICE: Record<number, readonly [fr: string, en: string]> = {
  [COLOSSUS]: [
    'Il frappe une voie à la fois. Quitte la bande orange avant l’impact.',
    'It slams one lane at a time. Leave the orange strip before impact.',
  ],
  [WOLF]: [
    'Il bondit de côté. Suis ses déplacements pour infliger le maximum de dégâts.',
    'It leaps sideways. Follow its movements to deal full damage.',
  ],
  [SCARAB]: [
    'Sa carapace se referme par moments. Garde ton pouvoir pour la phase lumineuse.',
    'Its shell closes periodically. Save your power for its glowing phase.',
  ],
};

/** What the player has chosen for the hunt. */
export interface Hunt {
  /**
   * Used as an index into `phone.m.armies` and also compared with `entry.army`, so the two
   * numberings must agree.
   */
  army: number;
  /** Share of the free troops that leaves. */
  share: number;
  /** The titan for which army and share were chosen. */
  seen: string;
}

/**
 * Gives a new object on each call, because the taps change the hunt in place.
 */
export const freshHunt = (): Hunt => ({ army: 0, share: 1, seen: '' });

/** A new titan gets the first army that is free, with everybody. */
function follow(phone: Phone, id: string): void {
  // Keeps the player's choice while the same titan is shown; without this return, each redraw
  // would undo the last tap on an army or share.
  if (id === phone.chosen.journal.hunt.seen) return;
  phone.chosen.journal.hunt = { army: firstFreeArmy(phone), share: 1, seen: id };
}

/**
 * Rounds the share down, lifts it to MIN_TROOPS, then caps it at the free troops. With 101 free
 * and a share of 0.25 the product 25.25 becomes 25, or MIN_TROOPS if that is higher. The cap comes
 * last, so the result is below MIN_TROOPS only when the free troops themselves are, which is the
 * case `hunt` tests for.
 */
const troops = (phone: Phone): number =>
  Math.min(phone.m.available, Math.max(MIN_TROOPS, Math.floor(phone.m.available * phone.chosen.journal.hunt.share)));

function state(phone: Phone): string {
  const { active, hp, left } = phone.v.titan;
  // For an inactive titan the remaining health tells the outcome: above zero it escaped, at zero
  // it was defeated. The same `left` is then read as the wait for the next one.
  const text = () => {
    if (active) return t('Fuite dans ', 'Escapes in ');
    return hp ? t('Fuite · prochain dans ', 'Escaped · next in ') : t('Vaincu · prochain dans ', 'Defeated · next in ');
  };
  return text() + clock(left);
}

function intro(phone: Phone): string {
  const { index, level } = phone.v.titan;
  const caption = `${t('Titan mondial', 'World titan')} · ${t('Niv. ', 'Lv. ')}${level}`;
  return plaque(picture('titans', index), `<div>${title(caption, label(phone.v.titan))}</div><p>${state(phone)}</p>`);
}

/**
 * The advice is looked up by `titan.index`, so a new species needs its own entry in ADVICE;
 * spreading a missing one would throw.
 */
function health(phone: Phone): string {
  const { hp, max, tile, index } = phone.v.titan;
  return panel(`
    ${row(`<b>${n(hp)} / ${n(max)}${t(' PV', ' HP')}</b>`, button('msLocate', `${sectorName(tile, phone.v.w)} ›`))}
    <div class="danger">${meter(hp / max)}</div>
    <p>${t(...ADVICE[index]!)}</p>
  `);
}

function hunt(phone: Phone): string {
  const { army, share } = phone.chosen.journal.hunt;
  const { id, left } = phone.v.titan;
  const { armies, available } = phone.m;
  const { blocked, squad } = armies[army]!;
  const count = troops(phone);
  // Exactly 36 seconds left still allows a march; 35 disables the order and adds the line that
  // explains why.
  const late = left < HUNT_SECONDS;
  const choice = (entry: (typeof armies)[number]) =>
    button(
      'msArmy',
      `<b>${armyName(phone, entry.army)}</b><small>${entry.blocked ? t('Occupée', 'Busy') : `⚡ ${n(entry.power)}`}</small>`,
      { id: entry.army, pressed: entry.army === army },
    );
  const portion = (value: number) => button('msShare', `${value * 100} %`, { id: value, pressed: value === share });
  // A busy army takes precedence over too few troops. Lateness leaves this label alone, since it
  // has its own line in the panel.
  const text = () => {
    if (blocked) return t('Formation occupée', 'Formation busy');
    return count < MIN_TROOPS ? t(...TOO_FEW) : t('Partir à la chasse', 'Hunt the titan');
  };
  const order = control(phone, 'msHunt', text(), { id, disabled: blocked || count < MIN_TROOPS || late });
  return `${panel(`
    <h3>${t('Choisir une armée', 'Choose an army')}</h3>
    <div class="vr-three">${armies.map(choice).join('')}</div>
    <div class="vr-squad">${squad.map((hero) => art(hero)).join('')}</div>
    ${row(t('Effectif envoyé', 'Troops to send'), `<b>${n(count)} / ${n(available)}</b>`)}
    <div class="vr-three">${SHARES.map(portion).join('')}</div>
    ${late ? tiny(t('Trop tard pour une nouvelle marche.', 'Too late for another march.')) : ''}
    ${tiny(
      t(
        'Tous les joueurs partagent les mêmes PV. Tu peux repartir tant que le titan tient. La chasse ne change pas la propriété du secteur.',
        'All players share one health pool. Attack again while the titan stands. Hunting never transfers sector ownership.',
      ),
    )}
  `)}<div class="vr-sticky">${order}</div>`;
}

const prizes = (phone: Phone): string =>
  panel(`
    <h3>${t('Butin si le titan tombe', 'Rewards on defeat')}</h3>
    ${loot(phone.v.titan.reward)}
    <p>${t(
      'Chaque joueur qui inflige des dégâts reçoit ce butin. Le meilleur contributeur gagne un billet supplémentaire.',
      'Every player dealing damage receives this loot. The top contributor earns an extra ticket.',
    )}</p>
  `);

function standings(phone: Phone): string {
  const { scores } = phone.v.titan;
  // A player who has dealt no damage may have no entry in `scores`, and then sees 0.
  const own = scores.find(({ id }) => id === phone.m.id)?.damage ?? 0;
  // The rank is the position in `scores` plus one; nothing is sorted here, so the list must arrive
  // in ranking order.
  const entry = ({ id, damage }: (typeof scores)[number], i: number) => {
    const name = esc(phone.v.players.find((player) => player.id === id)?.name);
    return row(`${i + 1} · ${name}`, `<b>${n(damage)}</b>`);
  };
  return panel(`
    <h3>${t('Dégâts de la chasse', 'Hunt damage')}</h3>
    ${rows(...scores.map(entry), row(t('Ta contribution', 'Your contribution'), `<b>${n(own)}</b>`))}
  `);
}

export function titanPage(phone: Phone): string {
  if (!phone.v.titan) return panel(`<p>${t('En attente du monde', 'Waiting for world')}</p>`);
  // Must run before the sections are built, because `hunt` reads the choice that this may replace.
  follow(phone, phone.v.titan.id);
  return `
    ${intro(phone)}
    ${health(phone)}
    ${phone.v.titan.active ? hunt(phone) : ''}
    ${prizes(phone)}
    ${standings(phone)}
    ${nav(phone, 'msBook')}
  `;
}

export const titanTaps: Screens['taps'] = {
  msArmy(phone, id) {
    phone.chosen.journal.hunt.army = Number(id);
  },
  msShare(phone, id) {
    phone.chosen.journal.hunt.share = Number(id);
  },
  msLocate(phone) {
    if (phone.v.titan) locateSector(phone, phone.v.titan.tile);
  },
  msHunt(phone) {
    const { titan } = phone.v;
    const { army } = phone.chosen.journal.hunt;
    if (!titan) return;
    // The count is worked out again at the tap, from the troops free at that moment.
    phone.send({ type: 'hunt', id: titan.id, army, count: troops(phone) });
    closeDialog(phone);
    track(phone, army);
  },
};
