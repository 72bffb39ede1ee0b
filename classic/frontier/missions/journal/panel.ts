/*
 * Turns the seat's journal view into the short texts and the progress value that the phone shows
 * for the campaign. The book is read afresh on each call, so nothing here can go stale; a panel's
 * own choices live in the object that `fresh` makes.
 */
import type { Phone } from '../../phone/kit/phone.ts';
import { label, n, t } from '../../phone/kit/text.ts';
import { book, goalName, journalHeadings, rules } from './goal-panel.ts';
import type { JournalView } from './records.ts';
import { type Chapter, type Target } from './tables.ts';
import { freshHunt, type Hunt } from './titan-panel.ts';

interface Choice {
  /** The open chapter of the list; −1 for the current one. */
  expanded: number;
  /** The ten tiers of the season's track on the page; −1 follows the tiers paid. */
  group: number;
  hunt: Hunt;
}

/**
 * A function rather than a constant, so that each caller gets its own object to change.
 */
export const fresh = (): Choice => ({ expanded: -1, group: -1, hunt: freshHunt() });

export const headings = journalHeadings;

/**
 * A kind that was never counted is missing from `life` and reads as 0.
 */
export const met = (journal: JournalView, [kind, target]: Target): boolean => (journal.life[kind] ?? 0) >= target;
export const chapterNumber = (phone: Phone, index: number): string =>
  `${t('Chapitre ', 'Chapter ')}${index + 1} / ${rules(phone).CHAPTERS.length}`;
/**
 * Undefined in two cases: there is no book, or `chapter` equals the number of chapters because the
 * story is complete. `objective` tells them apart by the book.
 */
export const currentChapter = (phone: Phone): Chapter | undefined => {
  const journal = book(phone);
  return journal ? rules(phone).CHAPTERS[journal.chapter] : undefined;
};

/** The current chapter’s goal; progress from 0 to 1. */
export function objective(phone: Phone): { title: string; subtitle: string; progress: number } {
  const journal = book(phone);
  const chapter = currentChapter(phone);
  if (!journal || !chapter) {
    return {
      title: t('Journal de campagne', 'Campaign journal'),
      subtitle: t('Opérations', 'Operations'),
      progress: journal ? 1 : 0,
    };
  }
  const open = chapter.goals.find((goal) => !met(journal, goal));
  // Each share is capped at 1 so that a surplus in one goal cannot hide another still open: shares
  // of 0.5, 1 and 0 average to 0.5.
  const shares = chapter.goals.map(([kind, target]) => Math.min(1, (journal.life[kind] ?? 0) / target));
  return {
    title: open
      ? `${goalName(open[0])} · ${n(journal.life[open[0]])}/${n(open[1])}`
      : t('Ouvrir le coffre', 'Open chest'),
    subtitle: `${chapterNumber(phone, journal.chapter)} · ${label(chapter)}`,
    progress: shares.reduce((sum, share) => sum + share, 0) / shares.length,
  };
}

export const screens = () => import('./screens.ts');
