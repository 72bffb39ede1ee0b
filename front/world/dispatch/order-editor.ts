/** The editor of a detachment's three orders, one a round of the siege. */
import { esc } from '../../kit/markup.ts';
import type { SiegeOrder, WorldArmy } from '../../snapshot.ts';
import { draft, neutral } from '../map/rules.ts';
import type { MapCamera, OrderDraft } from '../map/rules.ts';
import { terrainOrder, orders } from '../../ground/siege-orders.ts';
import type { OrderCard } from '../../ground/siege-orders.ts';

/** Percent that an order adds by itself, and with the ground's favour; countering the whole enemy adds the last. */
const PLAIN = 5;
const FAVOURED = 10;
const COUNTER = 20;

const card = (id: SiegeOrder): OrderCard => orders.find((order) => order.id === id)!;

const bonus = (order: SiegeOrder, sector: number): number =>
  order === 'balance' || order === terrainOrder(sector) ? FAVOURED : PLAIN;

const art = (id: SiegeOrder): string => {
  const { cell } = card(id);
  return `<i class="wm-order-art" aria-hidden="true" style="background-position:${(cell % 3) * 50}% ${Math.floor(cell / 3) * 50}%"></i>`;
};

/** "+25 à +65 %", by how much of the enemy the orders counter. */
export function projection(plan: readonly SiegeOrder[], sector: number): string {
  const low = plan.reduce((sum, order) => sum + bonus(order, sector), 0);
  const high = low + COUNTER * plan.filter((order) => order !== 'balance').length;
  return low === high ? `+${low} %` : `+${low} à +${high} %`;
}

/** The inside of an editor; every copy of a draft on the page shows the same. */
export function orderContents(d: OrderDraft, sector: number, army?: WorldArmy): string {
  const names = d.plan.map((id) => card(id).name);
  const head = `<button type="button" class="wm-orders" data-wm-orders aria-expanded="${d.open}">${art(d.plan[d.round]!)}<span><b>Ordres · 3 manches</b><small>${names.join(' · ')}</small></span><span aria-hidden="true">${d.open ? '−' : '+'}</span></button>`;
  return d.open ? `${head}<div class="wm-orders-open">${editing(d, names, sector, army)}</div>` : head;
}

function editing(d: OrderDraft, names: string[], sector: number, army: WorldArmy | undefined): string {
  const favoured = terrainOrder(sector);
  const rounds = d.plan.map(
    (id, i) =>
      `<button type="button" data-round="${i}" aria-pressed="${i === d.round}"><small>Manche ${i + 1}</small>${art(id)}<b>${names[i]}</b></button>`,
  );
  const choices = orders.map(({ id, name, counters }) => {
    const against = counters ? `Contre ${card(counters).name}` : 'Bonus fixe';
    return `<button type="button" data-tactic="${id}" aria-pressed="${id === d.plan[d.round]}">${art(id)}<span><b>${name}</b><small>${against}</small></span><b class="gain">+${bonus(id, sector)} %${id === favoured ? ' · Terrain' : ''}</b></button>`;
  });
  const changed = army && d.saved !== d.plan.join('/');
  const end = army
    ? `<button type="button" class="btn blue wide" data-wm-save-plan${changed ? '' : ' disabled'}>${changed ? 'Enregistrer les ordres' : 'Ordres enregistrés'}</button>`
    : '<p class="muted">Ces ordres seront transmis avec tes soldats.</p>';
  return `<p>Secteur ${sector} · Terrain favorable à <b>${card(favoured).name}</b><br><small class="muted">La milice utilise cet ordre aux trois manches.</small></p><div class="wm-rounds" role="group" aria-label="Manche à modifier">${rounds.join('')}</div><h4>Ordre de la manche ${d.round + 1}</h4><div class="wm-tactics" role="group" aria-label="Ordre de la manche ${d.round + 1}">${choices.join('')}</div><button type="button" class="btn wide" data-wm-repeat>Appliquer ${names[d.round]} aux 3 manches</button><p role="status">Bonus total possible <b>${projection(d.plan, sector)}</b></p>${end}<details data-disclosure="orders-rules"><summary>Calcul des bonus</summary><p class="muted">Équilibre donne 10 % par manche. Les autres ordres donnent 5 %, plus 5 % sur terrain favorable. Contrer toute la force adverse ajoute 20 %. En contrer la moitié ajoute 10 %. La milice ne gagne aucun bonus. Le serveur arrondit le bonus cumulé de chaque détachement.</p></details>`;
}

export function orderEditor(
  c: MapCamera,
  key: string,
  sector: number,
  army?: WorldArmy,
  plan: readonly SiegeOrder[] = army?.plan ?? neutral,
): string {
  return `<div class="wm-plan" data-plan-key="${esc(key)}" data-plan-sector="${sector}" data-plan-army="${army?.id ?? ''}">${orderContents(draft(c, key, plan), sector, army)}</div>`;
}
