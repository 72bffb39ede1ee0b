import { MIN_TROOPS } from '../../progression/sorties/tables.ts';
import type { Cost, Requirement } from '../../ground/records.ts';
import { type BuildingId, BUILDINGS } from '../../ground/vocabulary.ts';
import { CHAPTERS, type GoalKind, GOALS, type Target } from '../../missions/journal/tables.ts';
import { operations, teams } from '../kit/armies.ts';
import { own } from '../kit/lookups.ts';
import type { Phone } from '../kit/phone.ts';
import { afford } from '../kit/stocks.ts';
import { label, n, t } from '../kit/text.ts';

/** What a commander chose on this device. */
export interface Preferences {
  /** Favourite destinations in the order of their pinning. */
  pins: string[];
  /** The favourites over the city are hidden. */
  folded: boolean;
  /** The city shows essential shortcuts only. */
  simple: boolean;
}

/** The destination that helps most now. */
interface Step {
  id: string;
  /** Markup. */
  label: string;
  /** What it counts for, where the place alone does not tell. */
  goal?: GoalKind;
}

export const MOST_PINS = 3;
/** How far the next step follows buildings that need each other. */
const MOST_HOPS = 3;
/** A longer word matches without its plural. */
const SHORT_WORD = 4;

export const freshPreferences = (): Preferences => ({ pins: [], folded: false, simple: true });

/** Reads stored preferences; pins that no longer lead anywhere are dropped. */
export function readPreferences(stored: string | null, known: (id: string) => boolean): Preferences {
  if (!stored) return freshPreferences();
  try {
    const { pins, folded, simple } = JSON.parse(stored) as Record<keyof Preferences, unknown>;
    const kept = Array.isArray(pins) ? [...new Set(pins as string[])].filter(known) : [];
    return { pins: kept.slice(0, MOST_PINS), folded: folded === true, simple: simple === true };
  } catch {
    return freshPreferences();
  }
}

/** A text as the search compares it: lower case, without accents, only letters and digits. */
export const normalize = (text: string): string =>
  text
    .normalize('NFD')
    .replace(/[\u0300-\u036F]/g, '')
    .toLowerCase()
    .replaceAll('œ', 'oe')
    .replace(/[^a-z0-9]+/g, ' ')
    .trim();

/** A test for texts that hold every word of the search. */
export function matcher(search: string): (text: string) => boolean {
  const words = normalize(search)
    .split(' ')
    .map((word) => (word.length > SHORT_WORD && word.endsWith('s') ? word.slice(0, -1) : word));
  return (text) => {
    const plain = normalize(text);
    return words.every((word) => plain.includes(word));
  };
}

/** What to do next for the journal's chapter; without one, whatever is useful. */
export function nextStep(phone: Phone): Step {
  const { m } = phone;
  const step = (id: string, fr: string, en: string, more = ''): Step => ({ id, label: t(fr, en) + more });
  if (phone.embedded) return step('world', 'Explorer la carte et visiter les alliés', 'Explore and visit allies');
  if (phone.v.rallies.some((rally) => rally.tile === m.home)) return step('defend', 'Défendre mon QG', 'Defend my HQ');

  const book = m.operationsBook;
  const chapter = book && CHAPTERS[book.chapter];
  if (!book || !chapter) return step('msBook', 'Choisir une mission', 'Choose a mission');
  const count = (kind: GoalKind) => book.life[kind] ?? 0;
  const open = chapter.goals.filter(([kind, target]) => count(kind) < target);
  if (!open.length) return step('msBook', 'Ouvrir le coffre', 'Open chest');

  const jobs = m.jobs ?? [];
  const free = jobs.length < Math.max(1, m.builders ?? 1);
  const possible = (id: string) => free && !jobs.some((job) => job.id === id) && afford(phone, m.buildCosts[id]);
  /** The building that a price still waits for. */
  const missing = (cost: Cost | null | undefined) =>
    [...(cost?.requires ?? []), { id: 'hq', level: cost?.hq ?? 0, have: m.buildings.hq }].find(
      ({ have, level }) => have < level,
    );
  const orders = operations(phone);
  const mobile = m.available >= MIN_TROOPS && teams(phone).length > 0;
  const marching = (kinds: string[]) => orders.some((order) => 'kind' in order && kinds.includes(order.kind));
  const fighting = orders.some((order) => !('kind' in order) && !order.expedition);

  /** The building to raise for another: itself or what its next level still needs; null when that has to wait. */
  function reachable(gate: Requirement, hops = MOST_HOPS): Requirement | null {
    if (possible(gate.id)) return gate;
    const next = missing(m.buildCosts[gate.id]);
    return next && hops ? reachable(next, hops - 1) : null;
  }

  function raise(id: 'hq' | 'lab', name: string, progress: string): Step | null {
    const gate = reachable({ id, level: 0, have: 0 });
    if (!gate) return null;
    if (gate.id === id) return { id, label: name + progress };
    const building = `${label(BUILDINGS[gate.id as BuildingId])} ${t('niv.', 'Lv.')} ${gate.level}`;
    return { id: gate.id, label: `${building} · ${gate.have}/${gate.level}` };
  }

  /** The step towards one goal; null when it has to wait. */
  function towards([kind, target]: Target): Step | null {
    const progress = ` · ${n(count(kind))}/${n(target)}`;
    switch (kind) {
      case 'hq':
        return raise('hq', t('Améliorer le QG', 'Upgrade HQ'), progress);
      case 'lab':
        return raise('lab', t('Améliorer le labo', 'Upgrade lab'), progress);
      case 'sites':
        if (!m.buildings.bureau && possible('bureau')) return step('bureau', 'Bâtir le bureau', 'Build the office');
        return Object.keys(m.buildCosts).some((id) => !m.buildings[id] && possible(id))
          ? step('buildings', 'Bâtir un édifice', 'Build a facility', progress)
          : null;
      case 'capture':
      case 'territory':
        return mobile && m.targets.length && !fighting && !marching(['attack'])
          ? step('capture', 'Prendre un secteur', 'Capture a sector')
          : null;
      case 'gathered':
        return mobile && m.gatherTargets.length && !marching(['gather', 'harvest', 'return'])
          ? step('gather', 'Récolter', 'Gather', progress)
          : null;
      case 'research':
        return m.study ? null : step('science', 'Lancer une étude', 'Start research');
      case 'trained':
        return !m.training && m.troops < m.capacity ? step('army', 'Former des troupes', 'Train troops') : null;
      default: {
        const names: Partial<Record<GoalKind, [fr: string, en: string]>> = {
          levels: ['Améliorer un héros', 'Upgrade a hero'],
          best: ['Améliorer un héros', 'Upgrade a hero'],
          gear: ['Équiper un héros', 'Equip a hero'],
          heroes: ['Recruter un héros', 'Recruit a hero'],
        };
        const { fr, en, go } = GOALS[kind];
        const name = own(names, kind);
        return name ? { ...step(go, ...name), goal: kind } : { id: go, label: label({ fr, en }) };
      }
    }
  }

  for (const goal of open) {
    const next = towards(goal);
    if (next) return next;
  }
  if (m.daily.ready) return step('dailies', 'Ouvrir le cadeau', 'Claim your gift');
  if (!count('research') && !m.study) return step('science', 'Découvrir le labo', 'Visit the lab');
  if (orders.length) return step('operations', 'Suivre mes armées', 'Track my armies');
  if (mobile && m.gatherTargets.length) return step('gather', 'Faire des réserves', 'Gather supplies');
  return step('msBook', 'Voir mes objectifs', 'View objectives');
}
