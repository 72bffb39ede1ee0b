/** Limits end what hangs, and nothing else: on a busy machine everything takes its time. All in ms. */

/** Whatever a page or a host is to show. `vitest.config.ts` shortens it where a few tests run on a quiet machine. */
export const LONGEST_WAIT = Number(process.env.LONGEST_WAIT ?? 120_000);
/** A whole test, or what has to stand before it. */
export const LONGEST_TEST = 600_000;
