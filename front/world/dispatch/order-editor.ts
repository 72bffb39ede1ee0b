/** The editor of a detachment's three orders, one a round of the siege. */
import { attributes, box, fold, note, text } from '../../kit/pieces.ts';
import type { SiegeOrder, WorldArmy } from '../../snapshot.ts';
import { button, words } from '../markup.ts';
import { draft, neutral } from '../choices.ts';
import type { MapChoices, OrderDraft } from '../choices.ts';
import { terrainOrder, orders } from '../../ground/siege-orders.ts';
import type { OrderCard } from '../../ground/siege-orders.ts';
import { GAINS } from '../siege/tables.ts';

/**
 * Draws the editor for a plan of orders and works out the bonus range that the plan can bring. The
 * draft comes from the map's choices under a key; orderEditor wraps it in an element that carries
 * this key, and orderContents draws the inside alone, so it can be redrawn without the wrapper.
 * The head is always there, and the choices are built only while the draft is open. Looking up a
 * card assumes that its id is in the orders list.
 */
const card = (id: SiegeOrder): OrderCard => orders.find((order) => order.id === id)!;

/** Percent that an order adds whatever the enemy does. */
const bonus = (order: SiegeOrder, sector: number): number =>
  order === 'balance' ? GAINS.steady : GAINS.daring + (order === terrainOrder(sector) ? GAINS.favoured : 0);

const art = (id: SiegeOrder): string => {
  // The picture is cut from a sheet of three columns, in steps of 50%. Cell 5 is column 2, row 1,
  // which gives 100% 50%.
  const { cell } = card(id);
  return `<i class="wm-order-art" aria-hidden="true" style="background-position:${(cell % 3) * 50}% ${Math.floor(cell / 3) * 50}%"></i>`;
};

/** "+25 à +65 %", by how much of the enemy the orders counter. */
export function projection(plan: readonly SiegeOrder[], sector: number): string {
  // The low end counts what each round brings on its own. The high end adds one full counter for
  // each order other than balance, so a plan with two balanced rounds spans exactly one
  // GAINS.counter.
  const low = plan.reduce((sum, order) => sum + bonus(order, sector), 0);
  const high = low + GAINS.counter * plan.filter((order) => order !== 'balance').length;
  return low === high ? `+${low} %` : `+${low} à +${high} %`;
}

/** The inside of an editor; every copy of a draft on the page shows the same. */
export function orderContents(d: OrderDraft, sector: number, army?: WorldArmy): string {
  const names = d.plan.map((id) => card(id).name);
  // The picture is that of the round being edited, while the words name the whole plan.
  const head = button(
    { wmOrders: true },
    'wm-orders',
    `${art(d.plan[d.round]!)}${words('Ordres · 3 manches', names.join(' · '))}<span aria-hidden="true">${d.open ? '−' : '+'}</span>`,
    { 'aria-expanded': String(d.open) },
  );
  return d.open ? head + box('wm-orders-open', editing(d, names, sector, army)) : head;
}

/** Buttons of which one is chosen. */
const group = (look: string, label: string, buttons: string[]): string =>
  `<div class="${look}" role="group" aria-label="${label}">${buttons.join('')}</div>`;

function editing(d: OrderDraft, names: string[], sector: number, army: WorldArmy | undefined): string {
  const favoured = terrainOrder(sector);
  const chosen = `Ordre de la manche ${d.round + 1}`;
  // Rounds are stored from 0 and shown from 1. The names share the plan's order, so one index
  // serves both.
  const rounds = d.plan.map((id, i) =>
    button({ round: i }, '', `<small>Manche ${i + 1}</small>${art(id)}<b>${names[i]}</b>`, {
      'aria-pressed': String(i === d.round),
    }),
  );
  // An order without counters is labelled as a fixed bonus. The percentage leaves out what a
  // counter could add, since that depends on the enemy.
  const choices = orders.map(({ id, name, counters }) => {
    const against = counters ? `Contre ${card(counters).name}` : 'Bonus fixe';
    const gain = `<b class="gain">+${bonus(id, sector)} %${id === favoured ? ' · Terrain' : ''}</b>`;
    return button({ tactic: id }, '', art(id) + words(name, against) + gain, {
      'aria-pressed': String(id === d.plan[d.round]),
    });
  });
  return [
    text(
      '',
      `Secteur ${sector} · Terrain favorable à <b>${card(favoured).name}</b><br><small class="muted">La milice utilise cet ordre aux trois manches.</small>`,
    ),
    group('wm-rounds', 'Manche à modifier', rounds),
    `<h4>${chosen}</h4>`,
    group('wm-tactics', chosen, choices),
    button({ wmRepeat: true }, 'btn wide', `Appliquer ${names[d.round]} aux 3 manches`),
    `<p role="status">Bonus total possible <b>${projection(d.plan, sector)}</b></p>`,
    fold('orders-rules', 'Calcul des bonus', '', note(RULE)),
    army ? saving(d.saved !== d.plan.join('/')) : note('Ces ordres seront transmis avec tes soldats.'),
  ].join('');
}

/**
 * The figures come from GAINS, so this text follows the table when it changes. The constant may
 * stand below editing because it is read only when an editor is drawn.
 */
const RULE = `Équilibre donne ${GAINS.steady} % par manche. Les autres ordres donnent ${GAINS.daring} %, plus ${GAINS.favoured} % sur terrain favorable. Contrer toute la force adverse ajoute ${GAINS.counter} %. En contrer la moitié ajoute ${GAINS.counter / 2} %. La milice ne gagne aucun bonus. Le serveur arrondit le bonus cumulé de chaque détachement.`;

const saving = (changed: boolean): string =>
  button({ wmSavePlan: true }, 'btn blue wide', changed ? 'Enregistrer les ordres' : 'Ordres enregistrés', {
    disabled: !changed,
  });

/**
 * Without a plan of its own, a draft starts from the army's orders, or from neutral ones. A caller
 * can pass a plan and no army: the editor then starts from those orders but has no save button,
 * because they leave with the soldiers.
 */
export function orderEditor(
  c: MapChoices,
  key: string,
  sector: number,
  army?: WorldArmy,
  plan: readonly SiegeOrder[] = army?.plan ?? neutral,
): string {
  const data = { 'data-plan-key': key, 'data-plan-sector': sector, 'data-plan-army': army?.id ?? '' };
  return `<div class="wm-plan"${attributes(data)}>${orderContents(draft(c, key, plan), sector, army)}</div>`;
}
