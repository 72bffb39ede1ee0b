/** The main front, which frames the city: its latest word, and the way to its pages. */
import { icon } from '../kit/icons.ts';
import { button, noticeDot } from '../kit/markup.ts';

/** The main front's latest word to the city page; every field may be missing. */
export interface MainFrontContext {
  world?: string;
  /** A test world. */
  scenario?: boolean;
  season?: number;
  week?: number;
  /** 1 to 7. */
  day?: number;
  enemy?: string;
  /** 0 to 100. */
  infection?: number;
  updateVersion?: string;
  alliance?: string;
  announcement?: string;
  admin?: boolean;
  /** A summary waits. */
  pending?: boolean;
  /** The next step that it suggests, and that step's page. */
  next?: string;
  nextTab?: string;
  inventoryCount?: number;
  /** Messages in its chat, and what waits for the player at the alliance: requests, lands under attack. */
  unread?: number;
  admissions?: number;
}

let read = { text: '', context: {} as MainFrontContext };

/** The page that frames the city leaves its word on the document. */
export function mainFront(): MainFrontContext {
  const text = document.documentElement.dataset.context ?? '';
  if (text !== read.text) read = { text, context: JSON.parse(text || '{}') as MainFrontContext };
  return read.context;
}

/** Embedded: a button to a page of the main front. */
export const strategic = (page: string, key: string, title: string, waits = false): string =>
  button('dominion', `${icon(key)}<span>${title}</span>${noticeDot(waits)}`, { id: page });
