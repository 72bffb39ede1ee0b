/** What the hub's screens ask about the season: where the seat's side stands, and what places and sides are called. */
import { tileOf } from '../../ground/lookups.ts';
import type { PhoneSnapshot } from '../../../frames.ts';
import type { PublicAlliance, PublicCommander } from '../../engine/snapshots.ts';
import { regionOf } from '../../ground/geography.ts';
import { seasonOrder, sideOf } from '../../ground/sides.ts';
import { alliance, coords, player, until } from '../../phone/kit/board.ts';
import { once } from '../../phone/kit/lookups.ts';
import type { Phone } from '../../phone/kit/phone.ts';
import { clock, esc, label, t } from '../../phone/kit/text.ts';
import { type MoveAdvice, nextMove } from '../network/advice.ts';
import { holder, network, type NetworkTeam, type SupplyNetwork } from '../network/rules.ts';
import { CROWN_EPS, EPS, HOLD, REGIONS } from '../season/tables.ts';
import { phaseEnd, warPhase, type WarPhase } from '../war/rules.ts';
import type { PublicWar } from '../season/view.ts';
import { ownWar } from './panel.ts';

type Texts = readonly [fr: string, en: string];

// The seat's side.

export const side = ({ m }: Pick<Phone, 'm'>): string => sideOf(m);
export const net = ({ v }: Pick<Phone, 'v'>): SupplyNetwork => network(v);

/** The side's share of the land. */
export const team = (phone: Phone): Readonly<NetworkTeam> | undefined => net(phone).teams.get(side(phone));

/** The site that carries the side's banner. */
export const bannerSite = ({ m }: Phone): number | null => m.tarrowen.objective;

export const mayLead = ({ m }: Phone): boolean => !m.alliance || !!m.command?.directs;

/** The side holds the sector, linked or not. */
export const isOurs = (phone: Phone, sector: number): boolean =>
  holder(net(phone), phone.v.tiles[sector]) === side(phone);

const bestMove = once((v: PhoneSnapshot) =>
  nextMove(v, network(v), v.me, v.me.tarrowen.objective ?? ownWar({ v })?.front),
);

/** The best that the seat could do next for its side. */
export const plan = ({ v }: Phone): MoveAdvice | undefined => bestMove(v);

// Names.

export const regionAt = ({ v }: Phone, sector: number): number => regionOf(v, tileOf(v, sector));
export const siteName = (phone: Phone, sector: number): string => label(REGIONS[regionAt(phone, sector)]);
/** A city by its region and sector. */
export const cityName = (phone: Phone, sector: number): string =>
  `${siteName(phone, sector)} · ${coords(phone, sector)}`;

export function ownerName(phone: Phone, sector: number): string {
  const { owner } = tileOf(phone.v, sector);
  if (owner === 'ai') return t('La Varrow', 'The Varrow');
  return esc(player(phone, owner)?.name) || t('Neutre', 'Neutral');
}

export const sideTitle = (phone: Phone, id: string): string =>
  esc(alliance(phone, id)?.name ?? phone.v.players.find((who) => sideOf(who) === id)?.name ?? '—');

// The race for the title.

export type Contender = PublicAlliance | PublicCommander;

/** All sides by score, the first one first. */
export const contenders = once((v: PhoneSnapshot): Contender[] => seasonOrder(v));

export const sideId = (who: Contender): string => ('leader' in who ? who.id : sideOf(who));

// Times.

/** Something due at that play time still comes in this season. */
export const comes = ({ v }: Phone, time: number): boolean => time <= v.time + v.left + EPS;

/** Who holds the crown, and how long until it reigns. */
export function crownLine(phone: Phone): string {
  const { hold } = phone.v.tarrowen;
  if (!hold) return t('Couronne vacante', 'Vacant crown');
  const left = hold.start + HOLD - phone.v.time;
  return `♛ ${sideTitle(phone, hold.id)} · ${left > CROWN_EPS ? clock(left) : t('Règne en cours', 'Reigning')}`;
}

const PHASES: Record<WarPhase, Texts> = {
  prepare: ['Mobilisation', 'Muster'],
  advance: ['Tarrowen', 'Advance'],
  final: ['Dernière poussée', 'Final push'],
  legacy: ['Guerre en cours', 'War in progress'],
};

export const phaseLine = (phone: Phone, war: PublicWar): string =>
  `${t(...PHASES[warPhase(war, phone.v.time)])} · ${until(phone, phaseEnd(war, phone.v.time))}`;
