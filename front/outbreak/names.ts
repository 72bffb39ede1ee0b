/** What screens call the outbreak's sites and their levels. */
import { amount } from '../kit/markup.ts';
import { capital, mine, village } from './rules.ts';

const NAMES: Record<number, string> = {
  [mine]: 'Convoi minier',
  [village]: 'Refuge du village',
  [capital]: 'Varrow centrale',
};

/** Bands of a site's own level; the world's infection has others. */
export const stages: [from: number, name: string][] = [
  [0, 'Maîtrise'],
  [10, 'Créatures'],
  [25, 'Contamination'],
  [40, 'Perturbations'],
  [60, 'Boss'],
  [80, 'Crise'],
];

export const reliefName = (id: number): string => NAMES[id] ?? `Secteur ${id}`;

/** The band that an exact level has reached, from 0 to 5. */
export const stage = (level: number): number => Math.max(0, stages.filter(([from]) => level >= from).length - 1);

export const stageName = (level: number): string => stages[stage(level)]![1];

export const localPct = (n: number): string => `${amount(n)} %`;
