import { clamp } from '../../../../shared/drawing/canvas.ts';
import type { LaneBattleView } from '../../battles/lane/rules.ts';
import { CONTACT, MOST_TROOPS, SLIDE } from '../../battles/lane/tables.ts';
import type { LaneAbility } from '../../battles/powers/rules.ts';
import { isFoe } from '../../ground/lane-combat.ts';
import { HEROES } from '../../ground/vocabulary.ts';
import { art } from '../kit/heroes.ts';
import { own } from '../kit/lookups.ts';
import { button, meter } from '../kit/markup.ts';
import { unavailable } from '../kit/orders.ts';
import type { Phone } from '../kit/phone.ts';
import { label, t } from '../kit/text.ts';
import { skillType, wholeSeconds } from './words.ts';

/** After his last order the player's aim counts as under way for this long, ms; then the host's own aim holds. */
const UNDER_WAY = 600;
/** Longest step of the column between two frames, s. */
const LONGEST_STEP = 0.1;
/** From this height on a gate pair is too near for an order that the host does not have yet. */
const DECIDED = CONTACT - 0.08;

const hasTarget = (battle: LaneBattleView): boolean => battle.objects.some(isFoe);

/** Where the column is drawn between two snapshots. Times are those of the animation clock, ms. */
export interface Column {
  /** The snapshot that was last followed, and when it came. */
  known: LaneBattleView | null;
  since: number;
  /** The last frame. */
  before: number;
  /** 0 to 1. */
  x: number;
}

// Powers.

/** Why a power cannot be cast now, or nothing. */
function obstacle(battle: LaneBattleView, { kind }: LaneAbility, left: number): string {
  if (left > 0) return `${wholeSeconds(left)} s`;
  if ((kind === 'strike' || kind === 'wave') && !hasTarget(battle)) return t('Attente', 'Wait');
  const full = (kind === 'heal' && battle.count >= MOST_TROOPS) || (kind === 'shield' && battle.barrier >= MOST_TROOPS);
  return full ? 'Max' : '';
}

function power(phone: Phone, battle: LaneBattleView, ability: LaneAbility): string {
  const { hero, kind, cd, ready, relay } = ability;
  const left = Math.max(0, ready - battle.t);
  const reason = obstacle(battle, ability, left);
  const status = (relay ? `⚡ +${relay}% · ` : '') + (reason || skillType(kind));
  const name = `${label(own(HEROES, hero))} · ${label(ability)} · ${status}`;
  const face = `${art(hero)}<span>${status}</span>${meter(1 - left / Math.max(1, cd))}`;
  const off = !!reason || unavailable(phone);
  return button('laneSkill', face, { id: hero, look: `ln-power ${kind}`, disabled: off, spoken: name });
}

/** The heroes' powers. */
export function powers(phone: Phone): string {
  const { battle } = phone;
  if (!battle) return '';
  const { abilities, autoPowers } = battle;
  const auto = `${t('Auto héros', 'Auto heroes')}<b>${autoPowers ? t('OUI', 'ON') : t('NON', 'OFF')}</b>`;
  const help = `aria-label="${t('Pouvoirs des héros', 'Hero powers')}"`;
  return `<div class="ln-powers">
    ${abilities.map((ability) => power(phone, battle, ability)).join('')}
    ${button('autoPowers', auto, { look: 'ln-tool', disabled: unavailable(phone), pressed: autoPowers })}
    ${button('powersHelp', '?', { look: 'ln-tool', attributes: help })}
  </div>`;
}

// Steering.

function squadPower(phone: Phone, battle: LaneBattleView): string {
  const left = Math.max(0, battle.burstReady - phone.v.time);
  const target = hasTarget(battle);
  const status =
    left > 0 ? `${wholeSeconds(left)} s` : target ? t('Déclencher', 'Activate') : t('En attente', 'Waiting');
  const whole = left + battle.t - (battle.burstAt ?? 0);
  const ready = left === 0 && target;
  const text = `<span>${t('Groupe', 'Squad')} · ${status}</span>${meter(1 - left / Math.max(0.1, whole))}`;
  return button('burst', text, { look: ready ? 'vr-go' : 'ln-burst', disabled: !ready || unavailable(phone) });
}

function pilot(phone: Phone, battle: LaneBattleView): string {
  if (phone.manual) return t('Manuel', 'Manual');
  return battle.auto ? 'Auto' : `Auto · ${wholeSeconds(battle.manualUntil - battle.t)} s`;
}

/** Slider, arrows, squad power and the options. */
export function steering(phone: Phone): string {
  const { battle, manual } = phone;
  if (!battle) return '';
  const off = unavailable(phone);
  const arrow = (act: string, sign: string, name: string) =>
    button(act, sign, { look: 'ln-arrow', disabled: off, spoken: name });
  const value = Math.round(100 * battle.x);
  return `<div class="ln-steer" data-steer role="slider" tabindex="0" aria-label="${t('Direction', 'Steering')}"
      aria-valuemin="0" aria-valuemax="100" aria-valuenow="${value}" aria-disabled="${off}"
      style="--x:${value / 100}"><i></i></div>
    <div class="ln-row">
      ${arrow('left', '◀', t('Gauche', 'Left'))}${squadPower(phone, battle)}${arrow('right', '▶', t('Droite', 'Right'))}
    </div>
    <div class="vr-two">
      ${button('auto', pilot(phone, battle), { look: 'ln-pilot', disabled: off, pressed: !manual })}
      ${button('abandon', t('Repli', 'Retreat'), { look: 'ln-retreat', disabled: off })}
    </div>`;
}

/** The host has the last word on the half in which the column meets a gate, so the picture does not run ahead of it. */
function heldBack(phone: Phone, battle: LaneBattleView, next: number): number {
  const { x } = phone.column;
  const left = x < 0.5;
  if (next < 0.5 === left || battle.x < 0.5 !== left) return next;
  const near = battle.objects.some((o) => o.kind === 'gate' && o.y > DECIDED);
  return near ? (left ? 0.4999 : 0.5) : next;
}

/**
 * An order needs a fifth of a second to come back as a snapshot. Until then the column is shown where the host's own rule
 * will bring it: towards the aim, at the speed at which columns slide. Whatever counts is still read from the snapshot.
 */
export function lead(phone: Phone, now: number): number | undefined {
  const { battle, drag, nextX, heldAim, lastMove, column } = phone;
  if (!battle || unavailable(phone)) {
    column.known = null;
    return undefined;
  }
  if (battle !== column.known) {
    if (battle.key !== column.known?.key || battle.t < column.known.t) column.x = battle.x;
    column.known = battle;
    column.since = now;
  }
  const reach = SLIDE * Math.min(LONGEST_STEP, Math.max(0, now - column.before) / 1000);
  column.before = now;
  const steered = nextX !== null || drag || now - lastMove < UNDER_WAY;
  const sliding = SLIDE * Math.min(2 * LONGEST_STEP, (now - column.since) / 1000);
  const goal = steered ? (nextX ?? heldAim) : battle.x + clamp(battle.aim - battle.x, -sliding, sliding);
  column.x = heldBack(phone, battle, column.x + clamp(goal - column.x, -reach, reach));
  moveKnob(phone);
  return column.x;
}

function moveKnob({ regions, column }: Phone): void {
  const slider = regions.scroll.querySelector<HTMLElement>('[data-steer]');
  slider?.style.setProperty('--x', column.x.toFixed(3));
}
