import { keepDrafts } from '../social/memory.ts';

/** A page that was loaded so recently is not outdated, ms. */
const FRESH = 60_000;

/**
 * To be called when a part of the page did not come. A page that is older than its server asks for files that are gone:
 * it loads itself again, for the present one knows the new ones. False when the line was to blame.
 */
export async function renewed(): Promise<boolean> {
  // A café that wants a sign-in first answers everywhere, too, with a page from which no way leads back.
  const page = await fetch(location.pathname, { cache: 'no-store' })
    .then((answer) => answer.text())
    .catch(() => '');
  if (!page.includes('id="app"') || performance.now() <= FRESH) return false;
  keepDrafts();
  location.reload();
  return true;
}
