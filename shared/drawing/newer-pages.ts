/**
 * A page that stays open over an update misreads what the new server sends. Each page carries the mark of the build that it
 * came with, and hears the server's.
 */
import { keep, recall } from './tab-storage.ts';

/** The mark for which this tab has loaded its page again: whatever lies between may hold on to the old one. */
const TRIED = 'varrow.build';

/** The page's own mark; for a page without one, the first that it hears. */
let own: string | undefined;

function ownMark(): string | undefined {
  keep(TRIED, recall(TRIED) ?? '');
  // A tab that cannot note what it has tried would load its page for ever.
  return recall(TRIED) === null ? undefined : document.documentElement.dataset.build;
}

/** Whether the server has other pages than this one, and they have not been asked for yet. */
export function isOutdated(offered: string): boolean {
  own ??= ownMark() ?? offered;
  return offered !== own && offered !== recall(TRIED);
}

export function loadNewer(offered: string): void {
  keep(TRIED, offered);
  location.reload();
}
