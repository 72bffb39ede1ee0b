import './panel.css';
import type { Shell } from '../kit/state.ts';
import type { LaneCast } from '../../battles/powers/rules.ts';
import type { LaneBattleView } from '../../battles/lane/rules.ts';
import { HEROES } from '../../ground/vocabulary.ts';
import { own } from '../kit/display.ts';
import { laneStars, skillType } from '../kit/markup.ts';
import { laneControls } from './controls.ts';

/** The lane battle on the phone. */
export interface LaneScreen {
  /** The body while a battle is shown. Its canvas is `data-art="battle"`, its steering slider is marked `data-steer`. */
  fight(): string;
  powers(): string;
  activeEffects(): string;
  /** The `powersHelp` dialog. */
  powersHelp(): string;
  /** Where the player's thumb leads the column at this time of the animation clock, 0 to 1. */
  lead(now: number): number | undefined;
}

/** Battle seconds for which a cast is named. */
const CAST_SHOWN = 1.65;
/** Powers whose amount is troops or shield points, and the effect that they may add. */
const EXTRA = { shield: 'heal', heal: 'shield' } as const;

export function laneScreen(shell: Shell): LaneScreen {
  const { state, t, n, label } = shell;
  const controls = laneControls(shell);

  /** What the player is here for. */
  function aim({ expedition: run }: LaneBattleView): string {
    if (!run) return t('Glisse pour diriger', 'Drag to steer');
    if (run.trail) return t('Portes à coffre', 'Cargo gates');
    if (!run.road?.elite) return shell.esc(t(run.goalFr, run.goalEn));
    const { charged, hits } = run.road;
    return `${t('Élite · Portes', 'Elite · Gates')} ${charged}/2 · ${t('Chocs', 'Hits')} ${hits}`;
  }

  function head(battle: LaneBattleView): string {
    const { expedition: run, duration, t: time } = battle;
    const stage = run && !run.trail ? `${run.stage} · ` : '';
    return `<header class="vr-lanehead">
      ${shell.button('backMap', `‹ ${t('Carte', 'Map')}`)}
      <div class="vr-flex"><h2>${stage}${shell.laneName(battle)}</h2><small>${aim(battle)}</small></div>
      <div class="vr-lanetime">${laneStars({ expedition: run ?? null })}<b>${shell.clock(duration - time)}</b></div>
    </header>`;
  }

  function castLine(cast: LaneCast): string {
    const { kind, amount, extra, bonus } = cast;
    const sign = kind === 'strike' || kind === 'wave' ? '−' : '+';
    const percent = kind === 'fury' || kind === 'haste' ? ' %' : '';
    const more = extra ? ` · +${n(extra)} ${skillType(EXTRA[kind as 'shield' | 'heal'], shell.lang)}` : '';
    const relay = bonus ? ` · ⚡ +${bonus}%` : '';
    return `<b>${label(own(HEROES, cast.hero))} · ${label(cast)} ${sign}${n(amount)}${percent}${more}${relay}</b>`;
  }

  function activeEffects(): string {
    const { battle } = state;
    if (!battle) return '';
    const { cast, barrier, furyUntil, hasteUntil, t: time } = battle;
    const timed = (kind: 'fury' | 'haste', until: number) =>
      until > time ? `${skillType(kind, shell.lang)} ${Math.ceil(until - time)} s` : '';
    return [
      cast && time - cast.at < CAST_SHOWN ? castLine(cast) : '',
      barrier > 0 ? `${skillType('shield', shell.lang)} ${n(barrier)}` : '',
      timed('fury', furyUntil),
      timed('haste', hasteUntil),
    ]
      .filter(Boolean)
      .join(' · ');
  }

  function fight(): string {
    const { battle } = state;
    if (!battle) return '';
    const name = t(
      'Glisse pour déplacer ton groupe. Le tir est automatique.',
      'Drag to steer your group. Firing is automatic.',
    );
    const effects = activeEffects();
    return `<div class="vr-lane">
      ${head(battle)}
      <div class="vr-laneroad">
        <canvas data-art="battle" role="img" aria-label="${name}"></canvas>
        ${shell.meter(battle.t / battle.duration)}
        <p class="vr-laneeffects"${effects ? '' : ' hidden'}>${effects}</p>
      </div>
      <div class="vr-lanehand">${controls.powers()}${controls.steering()}</div>
    </div>`;
  }

  function powersHelp(): string {
    const { battle } = state;
    if (!battle) return '';
    const card = (ability: LaneBattleView['abilities'][number]) =>
      shell.panel(
        shell.row(
          `<b>${label(own(HEROES, ability.hero))} · ${label(ability)}</b>
          <p>${shell.desc(ability)}</p>${shell.panels.journeys.powerHint(ability.hero)}
          ${shell.tiny(`${t('Recharge', 'Cooldown')} · ${ability.cd} s`)}`,
          shell.art(ability.hero, 'vr-face'),
        ),
      );
    return `<p>${t(
      'Touche un portrait doré pour activer son pouvoir. En manuel, son effet gagne 30 %. Le chiffre indique les secondes de recharge. Les frappes et les ondes attendent une cible.',
      'Tap a gold portrait to use that hero’s power. Manual casts are 30% stronger. The number shows seconds until ready. Strikes and waves require a target.',
    )}</p><p>${t(
      'Auto héros gère les pouvoirs de toutes tes armées et reste mémorisé. Tu peux toujours intervenir. Le pilotage automatique et le pouvoir collectif se règlent séparément. Le combat continue ici.',
      'Auto heroes uses skills for all your armies and remembers your setting. You can still intervene. Steering and the squad power are separate. The battle continues while this is open.',
    )}</p>${battle.abilities.map(card).join('')}`;
  }

  return { fight, powers: controls.powers, activeEffects, powersHelp, lead: controls.lead };
}
