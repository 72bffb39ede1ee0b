/** Lineups as arena, towers and champions show them. */
import './panel.css';
import { armyName } from '../../phone/kit/armies.ts';
import { art } from '../../phone/kit/heroes.ts';
import { button } from '../../phone/kit/markup.ts';
import type { Phone } from '../../phone/kit/phone.ts';
import { picture } from '../../phone/kit/pieces.ts';
import { n, t } from '../../phone/kit/text.ts';
import { rating } from './engine.ts';
import type { ArenaFighter, Bout } from './records.ts';
import { fieldOf, point, SCENE, sideOf } from './renderer.ts';

export const power = (team: readonly ArenaFighter[]): string => `<b class="lg-power">⚡ ${n(rating(team))}</b>`;

export const faces = (team: readonly Pick<ArenaFighter, 'id' | 'dressed'>[]): string =>
  `<span class="lg-faces">${team.map(({ id, dressed }) => art(id, '', dressed)).join('')}</span>`;

function standing(team: readonly ArenaFighter[], side: number): string {
  const place = ({ id }: ArenaFighter, slot: number) => {
    const { x, y } = point(side, slot, team.length);
    const at = `left:${((100 * x) / SCENE.w).toFixed(1)}%;top:${((100 * y) / SCENE.h).toFixed(1)}%;z-index:${Math.round(y)}`;
    return `<span class="lg-stand${side ? ' rival' : ''}${slot < 2 ? '' : ' back'}" style="${at}">${picture(...sideOf(id))}</span>`;
  };
  return team.map(place).join('');
}

/** Both teams at the place of their fight, as its first frame shows them. */
export const faceToFace = (bout: Bout, signs = ''): string =>
  `<div class="lg-field">${picture(...fieldOf(bout))}${bout.teams.map(standing).join('')}${signs}</div>`;

/** A duel that a sheet leads to, the teams' strength over them and what it is about below. */
export function meeting(bout: Bout, caption: string): string {
  const [own, rivals] = bout.teams;
  const signs = `
    <span class="lg-tag">${t('Ma formation', 'My formation')} ${own.length ? power(own) : '—'}</span>
    <span class="lg-tag rival">${t('Adversaires', 'Rivals')} ${power(rivals)}</span>
  `;
  return `<section class="lg-meeting">${faceToFace(bout, signs)}<div class="lg-caption">${caption}</div></section>`;
}

/** One button a formation, with its strength; one without heroes cannot be chosen. */
export function armies(phone: Phone, action: string, chosen: number): string {
  const { teams } = phone.m.arena;
  const choice = (team: ArenaFighter[], army: number) =>
    button(action, `${armyName(phone, army)}<small>⚡ ${n(rating(team))}</small>`, {
      id: army,
      pressed: army === chosen,
      disabled: !team.length,
    });
  return `<div class="vr-three">${teams.map(choice).join('')}</div>`;
}
