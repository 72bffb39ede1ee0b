import { isFoe } from '../../ground/lane-combat.ts';
import type { Shell } from '../kit/state.ts';
import type { LaneAbility } from '../../battles/powers/rules.ts';
import type { LaneBattleView } from '../../battles/lane/rules.ts';
import { HEROES } from '../../ground/vocabulary.ts';
import { own } from '../kit/display.ts';
import { skillType } from '../kit/markup.ts';
import { CONTACT, MOST_TROOPS, SLIDE } from '../../battles/lane/tables.ts';

/** What lies under the thumb while a lane battle runs. */
export interface LaneControls {
  /** The heroes' powers. */
  powers(): string;
  /** Slider, arrows, squad power and the options. */
  steering(): string;
  /** Where the column is shown at this time of the animation clock, 0 to 1; the slider's knob goes with it. */
  lead(now: number): number | undefined;
}

/** After his last order the player's aim counts as under way for this long, ms; then the host's own aim holds. */
const UNDER_WAY = 600;
/** Longest step of the column between two frames, s. */
const LONGEST_STEP = 0.1;
/** From this height on a gate pair is too near for an order that the host does not have yet. */
const DECIDED = CONTACT - 0.08;

const clamp = (n: number, low: number, high: number): number => Math.max(low, Math.min(high, n));
const hasTarget = (battle: LaneBattleView): boolean => battle.objects.some(isFoe);

export function laneControls(shell: Shell): LaneControls {
  const { state, t, label } = shell;

  // Powers.

  /** Why a power cannot be cast now, or nothing. */
  function obstacle(battle: LaneBattleView, { kind }: LaneAbility, left: number): string {
    if (left > 0) return `${Math.ceil(left)} s`;
    if ((kind === 'strike' || kind === 'wave') && !hasTarget(battle)) return t('Attente', 'Wait');
    const full =
      (kind === 'heal' && battle.count >= MOST_TROOPS) || (kind === 'shield' && battle.barrier >= MOST_TROOPS);
    return full ? 'Max' : '';
  }

  function power(battle: LaneBattleView, ability: LaneAbility): string {
    const { hero, kind, cd, ready, relay } = ability;
    const left = Math.max(0, ready - battle.t);
    const reason = obstacle(battle, ability, left);
    const status = (relay ? `⚡ +${relay}% · ` : '') + (reason || skillType(kind, shell.lang));
    const name = `${label(own(HEROES, hero))} · ${label(ability)} · ${status}`;
    const face = `${shell.art(hero)}<span>${status}</span>${shell.meter(1 - left / Math.max(1, cd))}`;
    const off = !!reason || shell.unavailable();
    return shell.button('laneSkill', face, `vr-power ${kind}`, off, hero, `aria-label="${name}"`);
  }

  function powers(): string {
    const { battle } = state;
    if (!battle) return '';
    const { abilities, autoPowers } = battle;
    const auto = `${t('Auto héros', 'Auto heroes')}<b>${autoPowers ? t('OUI', 'ON') : t('NON', 'OFF')}</b>`;
    const help = `aria-label="${t('Pouvoirs des héros', 'Hero powers')}"`;
    return `<div class="vr-powers">
      ${abilities.map((ability) => power(battle, ability)).join('')}
      ${shell.button('autoPowers', auto, 'vr-lanetool', shell.unavailable(), '', `aria-pressed="${autoPowers}"`)}
      ${shell.button('powersHelp', '?', 'vr-lanetool', false, '', help)}
    </div>`;
  }

  // Steering.

  function squadPower(battle: LaneBattleView): string {
    const left = Math.max(0, battle.burstReady - shell.v.time);
    const target = hasTarget(battle);
    const status =
      left > 0 ? `${Math.ceil(left)} s` : target ? t('Déclencher', 'Activate') : t('En attente', 'Waiting');
    const whole = left + battle.t - (battle.burstAt ?? 0);
    const ready = left === 0 && target;
    const text = `<span>${t('Groupe', 'Squad')} · ${status}</span>${shell.meter(1 - left / Math.max(0.1, whole))}`;
    return shell.button('burst', text, ready ? 'vr-go' : 'vr-burst', !ready || shell.unavailable());
  }

  function pilot(battle: LaneBattleView): string {
    if (state.manual) return t('Manuel', 'Manual');
    return battle.auto ? 'Auto' : `Auto · ${Math.max(1, Math.ceil(battle.manualUntil - battle.t))} s`;
  }

  function steering(): string {
    const { battle, manual } = state;
    if (!battle) return '';
    const off = shell.unavailable();
    const arrow = (act: string, sign: string, name: string) =>
      shell.button(act, sign, 'vr-arrow', off, '', `aria-label="${name}"`);
    const value = Math.round(100 * battle.x);
    return `<div class="vr-steer" data-steer role="slider" tabindex="0" aria-label="${t('Direction', 'Steering')}"
        aria-valuemin="0" aria-valuemax="100" aria-valuenow="${value}" aria-disabled="${off}"
        style="--x:${value / 100}"><i></i></div>
      <div class="vr-lanerow">
        ${arrow('left', '◀', t('Gauche', 'Left'))}${squadPower(battle)}${arrow('right', '▶', t('Droite', 'Right'))}
      </div>
      <div class="vr-two">
        ${shell.button('auto', pilot(battle), 'vr-pilot', off, '', `aria-pressed="${!manual}"`)}
        ${shell.button('abandon', t('Repli', 'Retreat'), 'vr-retreat', off)}
      </div>`;
  }

  // The column under the thumb.

  /** The snapshot that was last followed, and when it came. */
  let known: LaneBattleView | null = null;
  let since = 0;
  let before = 0;
  let x = 0.5;

  /** The host has the last word on the half in which the column meets a gate, so the picture does not run ahead of it. */
  function heldBack(battle: LaneBattleView, next: number): number {
    const left = x < 0.5;
    if (next < 0.5 === left || battle.x < 0.5 !== left) return next;
    const near = battle.objects.some((o) => o.kind === 'gate' && o.y > DECIDED);
    return near ? (left ? 0.4999 : 0.5) : next;
  }

  /**
   * An order needs a fifth of a second to come back as a snapshot. Until then the column is shown where the host's own rule
   * will bring it: towards the aim, at the speed at which columns slide. Whatever counts is still read from the snapshot.
   */
  function lead(now: number): number | undefined {
    const { battle, drag, nextX, heldAim, lastMove } = state;
    if (!battle || shell.unavailable()) {
      known = null;
      return undefined;
    }
    if (battle !== known) {
      if (battle.key !== known?.key || battle.t < known.t) x = battle.x;
      known = battle;
      since = now;
    }
    const reach = SLIDE * Math.min(LONGEST_STEP, Math.max(0, now - before) / 1000);
    before = now;
    const steered = nextX !== null || drag || now - lastMove < UNDER_WAY;
    const sliding = SLIDE * Math.min(2 * LONGEST_STEP, (now - since) / 1000);
    const goal = steered ? (nextX ?? heldAim) : battle.x + clamp(battle.aim - battle.x, -sliding, sliding);
    x = heldBack(battle, x + clamp(goal - x, -reach, reach));
    moveKnob();
    return x;
  }

  function moveKnob(): void {
    const slider = shell.regions.scroll.querySelector<HTMLElement>('[data-steer]');
    slider?.style.setProperty('--x', x.toFixed(3));
  }

  return { powers, steering, lead };
}
