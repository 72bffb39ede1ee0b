/** What an engagement would change, shown beside its form. */
import type { StateSnapshot } from '../snapshot.ts';

/** Called after each render of the war screen that holds an impact box. */
export function bindImpact(root: HTMLElement, war: NonNullable<StateSnapshot['war']>): void {}
