/** Builds what tests start again and again: the host, and for browsers the pages. */
import type { TestProject } from 'vitest/node';
import { buildHost, buildPages } from '../tools/build.mjs';

export default function setup({ name }: TestProject): void {
  buildHost();
  if (name === 'browser') buildPages();
}
