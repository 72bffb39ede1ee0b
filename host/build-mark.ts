import { existsSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import { PAGES } from './settings.ts';

const START = join(PAGES, 'index.html');

/** The mark that the build has written into each of its pages, so that open ones learn of a new one; null when there is none. */
export const buildMark: string | null =
  (existsSync(START) && / data-build="(\w+)"/.exec(readFileSync(START, 'utf8'))?.[1]) || null;
