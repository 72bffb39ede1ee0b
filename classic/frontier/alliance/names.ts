/** What an alliance may be called: the host keeps to it, and the page says so while the name is typed. */
import { clean } from '../ground/lookups.ts';

export const LONGEST_NAME = 20;

/** A typed name as it would stand; empty when nothing of it can. */
export const nameOf = (typed: string): string => clean(typed, LONGEST_NAME);

/** Another alliance has the name; capital letters make no difference. */
export const isTaken = (alliances: readonly { name: string }[], name: string): boolean =>
  alliances.some((alliance) => alliance.name.toLowerCase() === name.toLowerCase());
