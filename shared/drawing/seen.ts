/** Whether an element takes part in what the page shows. Older iPhones have no word for it. */
export const isSeen = (element: Element): boolean =>
  'checkVisibility' in element ? element.checkVisibility() : (element as Element).getClientRects().length > 0;
