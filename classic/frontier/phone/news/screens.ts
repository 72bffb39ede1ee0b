/*
 * Maps each news dialog to its render function, under the same keys as the headings, and handles
 * the tap that folds the away summary.
 */
import './panel.css';
import type { Screens } from '../kit/phone.ts';
import { command, treasury } from './command.ts';
import { mailbox } from './mailbox.ts';
import { archive, reports } from './reports.ts';

export const dialogs: Screens['dialogs'] = { command, treasury, mailbox, archive, reports };

export const taps: Screens['taps'] = {
  awayToggle({ chosen }) {
    chosen.news.awayExpanded = !chosen.news.awayExpanded;
  },
};
