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

/** An answer that takes longer comes over a line on which no page should be loaded anew, ms. */
const PATIENCE = 5000;

/** Whether the game's own page can be had there now: a café that wants a sign-in first answers everywhere, too. */
export const isServed = (address: string): Promise<boolean> =>
  fetch(address, { cache: 'no-store', signal: AbortSignal.timeout(PATIENCE) })
    .then((answer) => answer.text())
    .then(
      (page) => page.includes('<title>Tarrowen'),
      () => false,
    );

/** So soon after it was loaded a page is not loaded again, ms. */
const FRESH = 15_000;
/** Many parts may be missed at once. */
let renewal: Promise<boolean> | undefined;

/**
 * To be called when a part of the page did not come: it loads itself again. A page that is older than its server asks for
 * files that are gone, and iPhones never ask again for a module that was lost once. False when the line is to blame.
 */
export const renewed = (keepDrafts: () => void): Promise<boolean> =>
  (renewal ??= renew(keepDrafts).finally(() => (renewal = undefined)));

async function renew(keepDrafts: () => void): Promise<boolean> {
  if (performance.now() < FRESH || !(await isServed(location.pathname))) return false;
  keepDrafts();
  location.reload();
  return true;
}
