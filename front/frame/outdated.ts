import { keepDrafts } from '../social/memory.ts';

/** A page that was loaded so recently is not outdated, ms. */
const FRESH = 60_000;

/**
 * To be called when a part of the page did not come. A page that is older than its server asks for files that are gone:
 * it loads itself again, for the present one knows the new ones. False when the line was to blame.
 */
export async function renewed(): Promise<boolean> {
  const { ok } = await fetch(location.pathname, { cache: 'no-store' }).catch(() => ({ ok: false }));
  if (!ok || performance.now() <= FRESH) return false;
  keepDrafts();
  location.reload();
  return true;
}
