/** Messages that players have reported. */
import { esc } from '../kit/markup.ts';
import { note, order, section, text } from '../kit/pieces.ts';
import type { ChatReport, StateSnapshot } from '../snapshot.ts';
import { MUTED_HOURS } from './tables.ts';

/**
 * Without administrator's rights the result is empty, whatever reports the snapshot holds. Missing
 * and empty reports both end in the note.
 */
export const render = ({ admin, reports = [] }: StateSnapshot): string =>
  admin
    ? section(
        'card',
        '<h2>Signalements du chat</h2>',
        reports.map(report).join('') || note('Aucun signalement en attente.'),
      )
    : '';

/**
 * The number is tested first, so room 0 would still read Alliance 0. Other names pass unchanged,
 * while null and an empty string become Public. The caller escapes the result.
 */
const roomName = (room: ChatReport['room'] | null): string =>
  typeof room === 'number' ? `Alliance ${room}` : room || 'Public';

/**
 * The field text is renamed words here because text is also the helper that wraps them.
 */
function report({ id, world, room, count, name, text: words }: ChatReport): string {
  const place = `Monde ${esc(world)} · ${esc(roomName(room))} · ${esc(count)} signalement(s)`;
  const decisions = [
    order('adminModerateDismiss', { id }, 'Classer sans suite'),
    order('adminModerateHide', { id }, 'Masquer'),
    order('adminModerateMute', { id }, `Masquer et suspendre le chat ${MUTED_HOURS} h de jeu`),
  ];
  const said = text('', `<b>${esc(name)}</b> · ${esc(words)}`);
  return `<article class="ad-report"><small class="muted">${place}</small>${said}${decisions.join('')}</article>`;
}
