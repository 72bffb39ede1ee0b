/** Messages that players have reported. */
import { esc } from '../kit/markup.ts';
import type { ChatReport, StateSnapshot } from '../snapshot.ts';

export function render({ admin, reports = [] }: StateSnapshot): string {
  if (!admin) return '';
  const lines = reports.map(report).join('') || '<p class="muted">Aucun signalement en attente.</p>';
  return `<section class="card"><h2>Signalements du chat</h2>${lines}</section>`;
}

const roomName = (room: ChatReport['room'] | null): string =>
  typeof room === 'number' ? `Alliance ${room}` : room || 'Public';

function report({ id, world, room, count, name, text }: ChatReport): string {
  const decide = (action: string, label: string): string =>
    `<button type="button" class="btn" data-action="${action}" data-id="${esc(id)}">${label}</button>`;
  return `<article class="ad-report"><small class="muted">Monde ${esc(world)} · ${esc(roomName(room))} · ${esc(count)} signalement(s)</small><p><b>${esc(name)}</b> · ${esc(text)}</p>${decide('adminModerateDismiss', 'Classer sans suite')}${decide('adminModerateHide', 'Masquer')}${decide('adminModerateMute', 'Masquer et suspendre le chat 24 h de jeu')}</article>`;
}
