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

/** What a line is about: a new level of something tells all that the one before told. */
const matterOf = (line: string): string => line.replace(/ · niveau \d+$/, '');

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
