import { renewed as renewedPage } from '../../shared/drawing/newer-pages.ts';
import { keepDrafts } from '../social/memory.ts';

/** To be called when a part of the page did not come. False when the line is to blame, else the page loads itself again. */
export const renewed = (): Promise<boolean> => renewedPage(keepDrafts);
