/*
 * Draws the relic forge: the workshop's state, the choice of a wearer, and a card per relic with
 * its price and buttons. The selected hero in `phone.chosen.relicForge` ties these together, since
 * the wearer card and the equip buttons both act for that hero. Costs and wearers come from the
 * rules, and the screen uses them to disable buttons and name what is lacking. Forging goes out as
 * a command at once, while equipping may first ask for a second tap.
 */
import { inEnglish, spelled } from '../../../../shared/typography.ts';
import type { Order } from '../../engine/commands.ts';
import { BUILDINGS } from '../../ground/vocabulary.ts';
import {
  bar,
  funds,
  hq,
  level,
  link,
  notice,
  ownedHeroes,
  price,
  siteLink,
  timeLeft,
} from '../../phone/development/display.ts';
import { deployed } from '../../phone/kit/armies.ts';
import { art, heroName, unspoken } from '../../phone/kit/heroes.ts';
import { inWorld } from '../../phone/kit/in-world.ts';
import { own } from '../../phone/kit/lookups.ts';
import { button, panel, row, tiny, title } from '../../phone/kit/markup.ts';
import { control, sendConfirmed } from '../../phone/kit/orders.ts';
import { buildingName } from '../../phone/kit/building.ts';
import type { Phone, Screens } from '../../phone/kit/phone.ts';
import { caption, picture } from '../../phone/kit/pieces.ts';
import { desc, label, t } from '../../phone/kit/text.ts';
import { bestMastery } from '../hero-mastery/rules.ts';
import { forgeCost, type ForgeCost, isRelic, wearer } from './rules.ts';
import { MAX_RELIC_LEVEL, type RelicId, RELICS } from './tables.ts';

/**
 * The table's key order sets the order of the cards and the position of each picture in the sheet,
 * so a relic inserted midway shifts the pictures after it.
 */
const RELIC_IDS = Object.keys(RELICS) as RelicId[];

/** The sheet's third row holds other relics. */
const relicPicture = (id: RelicId): string => picture('relics', RELIC_IDS.indexOf(id));

/**
 * A relic without a wearer passes undefined here and counts as not away, so it does not block a
 * transfer.
 */
const isAway = (phone: Phone, hero: string | undefined): boolean => !!hero && deployed(phone, hero);
/**
 * The relic on the selected hero, or undefined if there is none or the stored id is no known
 * relic.
 */
const worn = (phone: Phone): RelicId | undefined => {
  const { recipient } = phone.chosen.relicForge;
  const id = own(phone.m.equippedRelics, recipient);
  return id !== undefined && isRelic(id) ? id : undefined;
};

/** A card that leads to the forge. */
export function forgeSummary(phone: Phone): string {
  const { forging, relics, buildings } = phone.m;
  // The card shows the relic being forged, failing that the one on the selected hero, and failing
  // that the first in the table.
  const id = forging && isRelic(forging.id) ? forging.id : (worn(phone) ?? RELIC_IDS[0]!);
  const state = forging ? timeLeft(phone, forging) : t('Forge des reliques', 'Relic forge');
  return link(
    'pgForge',
    caption(
      relicPicture(id),
      `${buildingName('workshop')} · ${level(buildings.workshop)}`,
      `${label(RELICS[id])} · ${state}`,
      `${t('Reliques forgées', 'Relics forged')} · ${Object.keys(relics).length} / ${RELIC_IDS.length}`,
    ),
  );
}

function workshop(phone: Phone): string {
  const { forging, buildings } = phone.m;
  // A function, so that the assertions on `forging` are reached only when the template below has
  // found a job.
  const running = () => `
    ${row(
      `<b>${label(own(RELICS, forging!.id))} · ${level(forging!.level)}</b>`,
      `<span class="vr-gold">${timeLeft(phone, forging!)}</span>`,
    )}
    ${bar(phone, forging!)}
  `;
  // The mastery shown is the best among the heroes, the same figure that `missing` compares with
  // the required rank.
  return panel(`
    ${title(
      `${t('Atelier', 'Workshop')} · ${level(buildings.workshop)}`,
      `${t('Meilleure maîtrise', 'Highest mastery')} · ${bestMastery(phone.m)}`,
    )}
    <p>${t(
      `Forge un exemplaire de chaque relique, puis améliore-le ${spelled(MAX_RELIC_LEVEL)} niveaux au maximum. Le rang requis peut être atteint par n’importe quel héros.`,
      `Forge one copy of each relic and upgrade it to level ${inEnglish(MAX_RELIC_LEVEL)}. Any hero can meet the mastery requirement.`,
    )}</p>
    ${siteLink('workshop', buildingName('workshop'))}
    ${forging ? running() : ''}
  `);
}

function wearerCard(phone: Phone): string {
  const { recipient } = phone.chosen.relicForge;
  // A hero who is deployed can neither take off a relic nor receive one, so the same test disables
  // the buttons in both places.
  const busy = isAway(phone, recipient);
  const relic = worn(phone);
  const choice = (hero: string) =>
    button('pgWearer', `${unspoken(art(hero))}<span>${heroName(hero)}</span>`, {
      id: hero,
      look: hero === recipient ? 'on' : '',
      pressed: hero === recipient,
    });
  // Called only with a worn relic, whose level is taken to exist. The id `none` is the rules' word
  // for taking a relic off.
  const equipped = (id: RelicId) => `
    ${caption(
      relicPicture(id),
      heroName(recipient),
      `${label(RELICS[id])} · ${level(phone.m.relics[id]!)}`,
      desc(RELICS[id]),
    )}
    ${control(phone, 'pgEquip', t('Retirer la relique', 'Unequip relic'), { id: 'none', look: 'vr-wide', disabled: busy })}
  `;
  return panel(`
    <h3>${t('Choisir le porteur', 'Choose wearer')}</h3>
    <div class="vr-filters pg-heroes">${ownedHeroes(phone).map(choice).join('')}</div>
    ${relic ? equipped(relic) : `<p>${heroName(recipient)}${t(' ne porte aucune relique.', ' has no relic equipped.')}</p>`}
    ${
      busy
        ? notice(
            t('Ce héros doit rentrer avant de changer de relique.', 'This hero must return before changing relics.'),
          )
        : ''
    }
  `);
}

/**
 * Lists the unmet requirements, and an empty list means that all are met. The cost's `hq` is
 * renamed because the imported `hq` formats it. For level 2 of the compass the needs are
 * headquarters 5, workshop 5 and mastery 1.
 */
function missing(phone: Phone, { hq: hqText, shop, rank }: ForgeCost): string[] {
  const { buildings } = phone.m;
  const list: string[] = [];
  if (buildings.hq < hqText) list.push(hq(hqText));
  if (buildings.workshop < shop) list.push(`${label(BUILDINGS.workshop)} ${shop}`);
  if (bestMastery(phone.m) < rank) list.push(`${t('Maîtrise ', 'Mastery ')}${rank}`);
  return list;
}

function forging(phone: Phone, id: RelicId): string {
  const job = phone.m.forging;
  const cost = forgeCost(phone.m, id);
  // The id is a known relic here, so a null cost can only mean that the last level is reached.
  if (!cost) return tiny(t('Niveau maximal', 'Maximum level'));
  // A job for this relic replaces price and button with its progress. A job for another relic
  // falls through and shows a disabled button marked busy.
  if (job?.id === id) return `${bar(phone, job)}<span class="vr-gold">${timeLeft(phone, job)}</span>`;
  const needs = missing(phone, cost);
  // Hides the imported `caption` within this function. The running job is tested first, so "busy"
  // wins over "upgrade" and "forge".
  const caption = () => {
    if (job) return t('Forge occupée', 'Forge busy');
    return phone.m.relics[id] ? `${t('Améliorer', 'Upgrade')} · ${level(cost.level)}` : t('Forger', 'Forge');
  };
  return `
    ${price(phone, cost)}
    ${needs.length ? notice([t('Prérequis', 'Requires'), ...needs].join(' · ')) : ''}
    ${control(phone, 'pgForgeItem', caption(), { id, look: 'vr-wide', disabled: !!job || needs.length > 0 || !funds(phone, cost), about: label(RELICS[id]) })}
  `;
}

function relicCard(phone: Phone, id: RelicId): string {
  const { recipient } = phone.chosen.relicForge;
  const rank = phone.m.relics[id] ?? 0;
  const holder = wearer(phone.m, id);
  // The key must match the one that `equip` passes to `sendConfirmed`, or the button would not
  // change to its confirming text.
  const armed = phone.armed === `equip:${id}`;
  // Level 0 means not forged yet, and the card then shows neither a level nor an equip button.
  const tag = rank
    ? `${level(rank)} / ${MAX_RELIC_LEVEL} · ${holder ? heroName(holder) : t('En réserve', 'In storage')}`
    : t('Plan de forge', 'Blueprint');
  // Both ends of a transfer have to be at home: the hero who receives the relic and the one who
  // wears it now.
  const equip = () =>
    control(
      phone,
      'pgEquip',
      armed ? t('Confirmer le transfert', 'Confirm transfer') : `${t('Équiper ', 'Equip ')}${heroName(recipient)}`,
      {
        id,
        look: armed ? 'vr-go vr-wide' : 'vr-wide',
        disabled: isAway(phone, recipient) || isAway(phone, holder),
        about: label(RELICS[id]),
      },
    );
  return panel(`
    ${caption(relicPicture(id), tag, label(RELICS[id]), desc(RELICS[id]))}
    ${inWorld(phone, `relic.${id}`)}
    ${rank && worn(phone) !== id ? equip() : ''}
    ${forging(phone, id)}
  `);
}

/** A relic that changes hands, or pushes another out, takes a second tap. */
function equip(phone: Phone, id: string): void {
  const { recipient } = phone.chosen.relicForge;
  const order: Order = { type: 'equipRelic', hero: recipient, id };
  // With ember on nova and nothing on rex, giving ember to rex needs confirmation because nova
  // loses it. A stored relic for a hero who already wears one needs it too. Removal goes out at
  // once.
  const free = id === 'none' || !isRelic(id) || (!wearer(phone.m, id) && !worn(phone));
  if (free) phone.send(order);
  else sendConfirmed(phone, `equip:${id}`, order);
}

export const dialogs: Screens['dialogs'] = {
  pgForge: (phone) => workshop(phone) + wearerCard(phone) + RELIC_IDS.map((id) => relicCard(phone, id)).join(''),
};

export const taps: Screens['taps'] = {
  pgWearer(phone, id) {
    // Changes the local selection and sends nothing; equipping takes a separate tap.
    phone.chosen.relicForge.recipient = id;
  },
  pgEquip: equip,
  pgForgeItem: (phone, id) => phone.send({ type: 'forge', id }),
};
