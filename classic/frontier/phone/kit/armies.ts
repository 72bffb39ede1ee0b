/** The seat's armies, and what they are doing. */
import type { PhoneSnapshot } from '../../../frames.ts';
import type { LaneBattleView } from '../../battles/lane/rules.ts';
import type { ArmySummary } from '../../engine/snapshots.ts';
import type { WorldTeam } from '../../ground/records.ts';
import { coords, isMarch, terrain } from './board.ts';
import { once } from './lookups.ts';
import type { Operation, Phone } from './phone.ts';
import { clock, esc, label, t } from './text.ts';

type Texts = readonly [fr: string, en: string];

/** A garrison shows its countdown only while its end is this near, in seconds. */
const GUARD_COUNTDOWN = 181;

/** March kinds as the operations strip names them; a convoy's name depends on its side. */
const ORDERS: Record<string, Texts> = {
  freight: ['Livraison', 'Delivery'],
  intercept: ['Interception', 'Intercept'],
  cityWait: ['Mobilisation', 'Mobilizing'],
  cityMarch: ['Vers la ville', 'To city'],
  cityFight: ['Bataille de ville', 'City battle'],
  breach: ['Vers la brèche', 'To the breach'],
  bastion: ['Au bastion', 'At bastion'],
  signal: ['Signal', 'Signal'],
  survey: ['Analyse', 'Survey'],
  hunt: ['Chasse', 'Hunt'],
  attack: ['Marche', 'March'],
  return: ['Retour', 'Return'],
  gather: ['Collecte', 'Gather'],
  harvest: ['Récolte', 'Harvest'],
  rally: ['Rassemblement', 'Rally'],
  siege: ['En route', 'Marching'],
  assault: ['Siège', 'Siege'],
  reinforce: ['Renforts', 'Reinforcing'],
  guard: ['Garnison', 'Garrison'],
};

const ownOperations = once((v: PhoneSnapshot): Operation[] =>
  [...v.marches, ...v.battles].filter(({ id }) => id === v.me.id).sort((a, b) => a.army - b.army),
);

/** The seat's marches and lane battles, by army. */
export const operations = ({ v }: Pick<Phone, 'v'>): Operation[] => ownOperations(v);

export const operation = (phone: Pick<Phone, 'v'>, army: number): Operation | undefined =>
  operations(phone).find((order) => order.army === army);

/** The seat has a march or lane battle of its own. */
export const busy = (phone: Phone): boolean => operations(phone).length > 0;

/** The army's detachment on the main front's world. */
const worldTeam = ({ m }: Phone, army: number): WorldTeam | undefined =>
  m.worldTeams?.find((team) => team.army === army);

/** The army has an operation or such a detachment. */
export const occupied = (phone: Phone, army: number): boolean => !!operation(phone, army) || !!worldTeam(phone, army);

/** The army is on a march or in a lane battle. */
export function isAway({ v, m }: Phone, army: number): boolean {
  const sent = (entry: { id: string; army?: number }) => entry.id === m.id && entry.army === army;
  return v.marches.some(sent) || v.battles.some(sent);
}

/** The armies that are not blocked and have heroes. */
export const teams = ({ m }: Phone): ArmySummary[] => m.armies.filter((army) => !army.blocked && army.squad.length > 0);

/** The army that a panel proposes: the first one at home, or the first of all. */
export const firstFreeArmy = ({ m }: Phone): number =>
  Math.max(
    0,
    m.armies.findIndex(({ blocked }) => !blocked),
  );

/** The hero is in the field. */
export const deployed = ({ m }: Phone, hero: string): boolean => m.deployedHeroes.includes(hero);

/** Heroes that fit into a squad. */
export const squadSize = ({ m }: Phone): number => m.formationSize || 3;

export function armyName({ m }: Phone, army: number, owner = m.id): string {
  const plan = owner === m.id ? m.formationPlans?.[army]?.name : '';
  return plan ? `${army + 1} · ${esc(plan)}` : `${t('Armée', 'Army')} ${army + 1}`;
}

export function orderLabel(order: Operation): string {
  if (isMarch(order)) {
    if (order.kind === 'convoy') return order.escort ? t('Escorte', 'Escort') : t('Interception', 'Intercept');
    return Object.hasOwn(ORDERS, order.kind) ? t(...ORDERS[order.kind]!) : '';
  }
  const { expedition: run } = order;
  if (run) return run.trail || run.site !== undefined ? label(run) : `${t('Expédition', 'Expedition')} ${run.stage}`;
  return order.titan ? t('Chasse', 'Hunt') : t('Assaut', 'Battle');
}

export function orderTime({ v }: Phone, order: Operation): string {
  if (!isMarch(order)) return clock(order.duration - order.t);
  const left = order.end - v.time;
  return order.kind === 'guard' && left > GUARD_COUNTDOWN ? t('En poste', 'Stationed') : clock(left);
}

/** What an army is doing, in a few words. */
export function teamStatus(phone: Phone, army: ArmySummary): string {
  const team = worldTeam(phone, army.army);
  if (team) {
    const phases: Record<string, string> = { guard: t('Garnison', 'Guard'), return: t('Retour', 'Returning') };
    const phase = phases[team.phase ?? ''] ?? t('En mission', 'Deployed');
    return `${phase} · ${t('secteur ', 'sector ')}${esc(team.sector)}`;
  }
  const order = operation(phone, army.army);
  if (order) return orderLabel(order);
  if (!army.squad.length) return t('Aucun héros', 'No heroes');
  return army.blocked ? t('Héros déjà en mission', 'Hero already deployed') : t('Disponible', 'Ready');
}

/** What a lane battle is fought for. */
export function laneName(phone: Phone, battle: LaneBattleView): string {
  if (battle.expedition) return label(battle.expedition);
  if (battle.titan) return label(phone.v.titan);
  return `${coords(phone, battle.tile)} · ${terrain(phone.v.tiles[battle.tile]?.kind)}`;
}
