/** The map of the world: its life in the page. */
import type { StateSnapshot } from '../../snapshot.ts';
import type { Send } from '../../sync.ts';

/** Called after each render of the map; what the last call installed ends with it. */
export function bind(root: HTMLElement, s: StateSnapshot, send: Send): void {}
