/*
 * Builds bilingual table entries as plain records: four texts, French before English in each pair,
 * and for `skill` a kind and rate too.
 */
import type { Label } from './records.ts';

export function label(fr: string, en: string, descFr: string, descEn: string): Label {
  return { fr, en, descFr, descEn };
}

/** One hero's ability in a siege. */
export interface SiegeSkill extends Label {
  kind: string;
  rate: number;
}

export function skill(kind: string, rate: number, fr: string, en: string, descFr: string, descEn: string): SiegeSkill {
  return { kind, rate, fr, en, descFr, descEn };
}
