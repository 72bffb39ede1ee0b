import type { ActionRequest, StateSnapshot } from '../snapshot.ts';

/**
 * What the notice line tells when this action is accepted, from the economy as it is before it. Nothing leaves the
 * usual words; false means that the action isn't sent.
 */
export function supplyReceipt(
  economy: StateSnapshot['economy'],
  action: ActionRequest,
  gold: number,
): string | false | undefined {
  return undefined;
}
