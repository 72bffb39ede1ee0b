/*
 * Turns the phone's open dialog into one HTML string: a heading, a menu button where it fits, a
 * warning, the content and a single foot button.
 */
import { line } from '../kit/icons.ts';
import { own } from '../kit/lookups.ts';
import { button } from '../kit/markup.ts';
import type { Phone } from '../kit/phone.ts';
import { t } from '../kit/text.ts';
import { sheetWarning } from '../news/alerts.ts';
import { dialogBody } from './later.ts';

/** The sheet around the open dialog; empty when none is open. */
export function sheet(phone: Phone): string {
  const { dialog, trail, battle, placement } = phone;
  if (!dialog) return '';
  const heading = own(phone.headings, dialog) ?? '';
  // An empty body counts as missing too, so the sheet then says "Unavailable".
  const content = dialogBody(phone, dialog) || `<p class="vr-empty">${t('Indisponible', 'Unavailable')}</p>`;
  // No menu button during a battle or placement, nor in help, which is the dialog that button
  // opens.
  const menu =
    battle || placement || dialog === 'help'
      ? ''
      : button('gdMenu', `${line('menu')}<span>Menu</span>`, { spoken: t('Ouvrir le menu', 'Open menu') });
  const back = `<span aria-hidden="true">←</span> ${t('Retour', 'Back')}`;
  return `<section class="vr-sheet" role="dialog" aria-modal="true" aria-labelledby="vr-heading">
    <header class="vr-handle"><h2 id="vr-heading">${heading}</h2>${menu}</header>
    <div class="vr-warning">${sheetWarning(phone)}</div>
    <div class="vr-content" tabindex="-1">${content}</div>
    <footer class="vr-foot">${button(trail.length ? 'back' : 'close', back)}</footer>
  </section>`;
}
