/** What an army is sent out for, and how the deployment dialog begins. */
import { MIN_TROOPS } from '../../progression/sorties/tables.ts';
import { journalRules } from '../../missions/journal/goals.ts';
import { teams } from '../kit/armies.ts';
import { centerMap, openDialog, showTab } from '../kit/navigation.ts';
import type { Phone } from '../kit/phone.ts';

export type Mission = 'attack' | 'gather' | 'siege' | 'rally' | 'joinRally' | 'reinforce';

/** Cargo per soldier of the chosen army on the chosen sector. */
export function cargoRate({ m, v, tile, chosen }: Phone): number {
  const army = m.armies[chosen.war.selection];
  return (v.tiles[tile]?.kind === 'mine' ? army?.mineYield : army?.yield) ?? 0;
}

/** What the chapter still wants brought home, the troops that would do it, and what the chosen ones would bring. */
export function chapterHaul(phone: Phone): { remaining: number; need: number; expected: number } | null {
  const { operationsBook: book } = phone.m;
  if (!book) return null;
  const goals = journalRules(book).CHAPTERS[book.chapter]?.goals ?? [];
  const goal = goals.find(([kind]) => kind === 'gathered')?.[1] ?? 0;
  const remaining = Math.max(0, goal - (book.life.gathered ?? 0));
  const rate = cargoRate(phone);
  if (!remaining || !rate) return null;
  return {
    remaining,
    need: Math.max(MIN_TROOPS, Math.ceil(remaining / rate)),
    expected: Math.floor(rate * phone.chosen.war.amount),
  };
}

/** Prepares and opens the deployment dialog for the selected sector. */
export function chooseMission(phone: Phone, mission: Mission): void {
  const choice = phone.chosen.war;
  phone.watching = null;
  choice.mission = mission;
  openDialog(phone, 'deploy');
  const { available, formation } = phone.m;
  const free = teams(phone).map(({ army }) => army);
  choice.selection = free.includes(formation) ? formation : (free[0] ?? 0);
  choice.amount = Math.max(MIN_TROOPS, Math.floor(available / Math.max(1, free.length)));
  const haul = mission === 'gather' ? chapterHaul(phone) : null;
  if (haul && haul.need <= Math.floor(available / 2)) choice.amount = Math.max(choice.amount, haul.need);
}

/** Prepares the capture of a sector. */
export function planAttack(phone: Phone, sector: number): void {
  if (!phone.m.targets.includes(sector)) return;
  showTab(phone, 'world');
  if (phone.embedded) return;
  centerMap(phone, sector);
  chooseMission(phone, 'attack');
}
