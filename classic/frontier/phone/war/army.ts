/*
 * Builds the markup of the army dialog and the operations dialog as strings, from the seat's own
 * figures in `phone.m` and its running operations. The army dialog stacks the barracks, links to
 * other screens, the whole operations panel and the squads. For the operations panel, each army is
 * looked up among the operations and shown either as a card with its orders or as an idle row.
 * Nothing here changes state: buttons carry an action name and an id, and a new drawing shows the
 * result.
 */
import * as garrison from '../../battles/garrison/panel.ts';
import type { ArmySummary, PublicMarch } from '../../engine/snapshots.ts';
import * as freight from '../../events/freight/panel.ts';
import { clinicCard } from '../../progression/clinic/screens.ts';
import * as muster from '../../progression/muster/screens.ts';
import { recruitSpace } from '../../progression/specialists/rules.ts';
import * as cityWar from '../../alliance/city-war/screens.ts';
import { squads } from '../heroes/squads.ts';
import { armyName, operation, operations, orderLabel, orderTime, teamStatus } from '../kit/armies.ts';
import { coords, isMarch } from '../kit/board.ts';
import { jobLine } from '../kit/jobs.ts';
import { button, go, jumpTo, launch, meter, panel, row, shortcuts, tiny, title } from '../kit/markup.ts';
import { control } from '../kit/orders.ts';
import type { Operation, Phone } from '../kit/phone.ts';
import { picture } from '../kit/pieces.ts';
import { afford, fullCost, numeric } from '../kit/stocks.ts';
import { levelName, n, t } from '../kit/text.ts';
import { recallButton } from './rallies.ts';

/**
 * Only the figure after the slash in the operations title. The rows come from `phone.m.armies`,
 * and the link to this panel says "three" in its own words, so a change here adds no army.
 */
const ARMIES = 3;
/** The soldiers on the barracks’ picture by its grade, cells of the sheet `units`. */
const SOLDIERS = { steel: [0, 1, 3, 2, 0], gold: [4, 0, 3, 2, 4], crystal: [11, 4, 3, 4, 11] };

/** The barracks’ picture. */
function musterScene(phone: Phone): string {
  // A barracks at level 0 is drawn and named as level 1, so the picture has a grade in any case.
  const level = Math.max(1, phone.m.buildings.barracks);
  // The highest threshold is tested first: level 7 is steel, 8 to 17 gold, 18 and above crystal.
  // The grade is both the key into `SOLDIERS` and a CSS class.
  const grade = level >= 18 ? 'crystal' : level >= 8 ? 'gold' : 'steel';
  // The picture thins out with the troops at home: with 3 available at level 9, the cells 4, 0 and
  // 3 are drawn. From 5 available upwards all five figures stand there.
  const figures = SOLDIERS[grade].slice(0, phone.m.available);
  return `<div class="wa-muster ${grade}">
    <div>${figures.map((cell) => picture('units', cell)).join('')}</div>
    <b>${t('Caserne', 'Barracks')} · ${levelName(level)}</b>
  </div>`;
}

/** What the barracks are doing, or the next group that they could train. */
function training(phone: Phone): string {
  // A running training hides everything else, so no second one can be ordered from here. Without
  // one, a missing `trainCost` means that no further group is on offer, and the advice takes the
  // place of cost and button.
  const { training: running, trainCost, troops, capacity } = phone.m;
  if (running) return jobLine(phone, running, `+${n(running.count)} ${t('en formation', 'in training')}`);
  if (!trainCost) {
    return `<p>${t(
      'Garnison pleine. Améliore la caserne ou agrandis ta ville.',
      'Garrison full. Upgrade the barracks or expand your city.',
    )}</p>`;
  }
  // Troops and `recruitSpace` are added before comparing with the capacity: 90 troops and a space
  // of 10 already close a garrison of 100. The cost stays visible then; only the button is
  // disabled, as it is when the stocks do not suffice.
  const full = troops + recruitSpace(phone.m) >= capacity;
  const label = `${t('Former', 'Train')} +${n(trainCost.count)}`;
  return fullCost(phone, trainCost) + control(phone, 'train', label, { disabled: !afford(phone, trainCost) || full });
}

/**
 * `troops` against `capacity` fills the bar, while `available` is the number that the deploy
 * dialog takes as its upper limit. The two are shown apart because they can differ.
 */
function barracks(phone: Phone): string {
  const { troops, capacity, available, power, support } = phone.m;
  const strength = `${t('Puissance', 'Power')} ${n(power)}\u3000${t('Renforts', 'Support')} +${n(support)}`;
  return panel(`
    ${musterScene(phone)}
    ${row(t('Garnison', 'Garrison'), `<b>${n(troops)} / ${n(capacity)}</b>`)}
    ${meter(troops / capacity)}
    <p><b>${n(available)} ${t('soldats disponibles', 'available troops')}</b></p>
    ${tiny(strength)}
    ${training(phone)}
  `);
}

/**
 * An absent cargo, or an absent resource in it, counts as 0 and is dropped. That filter is what
 * justifies the `!` below: a key that gets through has an amount above 0.
 */
function cargo(order: PublicMarch): string {
  const load = (['food', 'metal'] as const).filter((key) => (order.cargo?.[key] ?? 0) > 0);
  return load.length ? `<div class="vr-cost">${load.map((key) => numeric(key, order.cargo![key])).join('')}</div>` : '';
}

/**
 * Marches can be tracked and may carry cargo; other operations offer the fight instead. The
 * button's id is the army's number, not the sector.
 */
function operationCard(phone: Phone, order: Operation): string {
  // An expedition's card leaves out the coordinates, which the other operations show before the
  // time.
  const solo = !isMarch(order) && !!order.expedition;
  const place = solo ? '' : `${coords(phone, order.tile)} · `;
  const details = `${place}${orderTime(phone, order)} · ${n(order.count)} ${t('soldats', 'troops')}`;
  return panel(`
    <h3>${armyName(phone, order.army)} · ${orderLabel(order)}</h3>
    <p>${details}</p>
    ${isMarch(order) ? cargo(order) : ''}
    <div class="vr-two">
      ${button('operation', isMarch(order) ? t('Suivre', 'Track') : t('Combattre', 'Fight'), {
        id: order.army,
        look: 'vr-blue',
        about: armyName(phone, order.army),
      })}
      ${cityWar.order(phone, order)}
      ${recallButton(phone, order)}
    </div>
  `);
}

/**
 * An army with an operation gets the card with its orders; only an idle one gets the row that
 * leads to its heroes.
 */
function armyRow(phone: Phone, army: ArmySummary): string {
  const order = operation(phone, army.army);
  if (order) return operationCard(phone, order);
  return panel(
    row(
      `<b>${armyName(phone, army.army)}</b><br>${tiny(teamStatus(phone, army))}`,
      button('roster', t('Héros', 'Heroes'), { spoken: `${t('Héros', 'Heroes')} · ${armyName(phone, army.army)}` }),
    ),
  );
}

/** The `operations` dialog. */
export const operationsPanel = (phone: Phone): string => `
  ${title(t('Commandement', 'Command'), `${t('Mes armées', 'My armies')} · ${operations(phone).length}/${ARMIES}`)}
  ${phone.m.armies.map((army) => armyRow(phone, army)).join('')}
  ${tiny(
    t(
      'Ouvre une opération pour la suivre. En quittant un combat, tu confies la conduite à ton escouade.',
      'Open an operation to follow it. Leaving a battle hands control to your squad.',
    ),
  )}
  ${freight.link(phone)}
  ${button('world', t('Envoyer une autre armée', 'Send another army'), { look: 'vr-wide' })}
`;

/** The `army` dialog. */
export const army = (phone: Phone): string => `
  ${barracks(phone)}
  ${jumpTo('armies', t('Voir mes trois armées', 'View my three armies'))}
  ${muster.link(phone)}
  ${clinicCard(phone)}
  ${garrison.link(phone)}
  ${shortcuts(
    go('prPairs', t('Manœuvres combinées', 'Combined maneuvers')) +
      go('prRanks', t('Prestige des régiments', 'Regiment prestige')),
  )}
  ${launch('drHome', 'drone', t('Drone compagnon', 'Companion drone'), `N° ${n(phone.m.drone?.level)}`)}
  ${launch('pgArmy', 'tank', t('Spécialiser mes troupes', 'Specialize troops'))}
  <section class="vr-stack" data-gd-anchor="armies">${operationsPanel(phone)}</section>
  ${squads(phone)}
  ${go('heroes', t('Composer mes escouades', 'Edit squads'))}
`;
