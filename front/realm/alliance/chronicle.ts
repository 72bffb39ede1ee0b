import { relations } from '../../social/tables.ts';
import { type Checks, text, whole } from '../checks.ts';
import { insert, listBy, remove, type Row, type World } from '../record.ts';
import type { Scene, Turn } from '../subject.ts';

/** A line in an alliance's journal. */
export interface Chronicle extends Row {
  alliance: number;
  at: number;
  text: string;
}

export interface Tables {
  chronicles: Chronicle;
}

export const tables: Checks<Tables> = { chronicles: { alliance: whole, at: whole, text } };

const KEPT = 20;

/** Oldest first. */
export const chronicleOf = (world: World, alliance: number): readonly Readonly<Chronicle>[] =>
  listBy(world, 'chronicles', 'alliance', alliance);

// Whoever ends a pact for an hour can't hide it by a new one.
const { neutral: _, ...pacts } = relations;
/** Behind the name of whoever declared it, which may be Guerre, too. */
const RELATION = new RegExp(`^(.*? · )?(?:${Object.values(pacts).join('|')}) · `);

/** What a line is about: a new level, or a new relation with somebody, takes the place of the one before. */
const matterOf = (line: string): string => line.replace(/ · niveau \d+$/, '').replace(RELATION, '$1Pacte · ');

/** Writes into the journal. What repeats itself takes one line only, so that nobody can flood it. */
export function note({ world, time }: Scene, alliance: number, line: string): void {
  if (!world.alliances[alliance]) return;
  const same = chronicleOf(world, alliance).find((entry) => matterOf(entry.text) === matterOf(line));
  if (same) remove(world, 'chronicles', same.id);
  const lines = chronicleOf(world, alliance);
  if (lines.length >= KEPT) remove(world, 'chronicles', lines[0]!.id);
  insert(world, 'chronicles', { alliance, at: time, text: line });
}

/** What a member decides for all stands beside the name, so that the others know whom to ask. */
export const noteBy = (turn: Turn, line: string): void => note(turn, turn.me.alliance, `${turn.me.name} · ${line}`);
