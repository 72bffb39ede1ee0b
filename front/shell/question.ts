/** Asks the player in the game's own words and with its pictures, where a browser would show its grey box. */
import { glue } from '../../shared/typography.ts';
import { openDialog } from '../kit/dialog.ts';
import { esc } from '../kit/markup.ts';

export interface Question {
  text: string;
  /** Markup of what it is about. */
  picture: string;
  /** On the button that agrees. */
  yes: string;
}

export function ask({ text, picture, yes }: Question): Promise<boolean> {
  const dialog = document.createElement('dialog');
  dialog.className = 'question';
  dialog.setAttribute('aria-labelledby', 'question');
  dialog.innerHTML = glue(
    `${picture}<p id="question">${esc(text)}</p><form method="dialog" class="two"><button class="btn">Retour</button><button class="go" value="yes">${esc(yes)}</button></form>`,
  );
  return new Promise((resolve) => openDialog(dialog, () => resolve(dialog.returnValue === 'yes')));
}
