/*
 * Builds the markup of a running lane battle and of its help dialog. `fight` puts the header, the
 * road canvas and the line of effects above the controls that `powers` and `steering` return.
 * Nothing is kept here: the texts are worked out from `phone.battle` on each call, and the
 * exported functions return an empty string without a battle. Times such as `cast.at` and
 * `furyUntil` are compared with the battle's own `t`, not with the world's clock.
 */
import './panel.css';
import type { LaneBattleView } from '../../battles/lane/rules.ts';
import type { LaneCast } from '../../battles/powers/rules.ts';
import { MANUAL } from '../../battles/powers/tables.ts';
import { HEROES } from '../../ground/vocabulary.ts';
import * as journeys from '../../missions/journeys/screens.ts';
import { laneName } from '../kit/armies.ts';
import { art } from '../kit/heroes.ts';
import { own } from '../kit/lookups.ts';
import { button, meter, panel, row, tiny } from '../kit/markup.ts';
import type { Phone } from '../kit/phone.ts';
import { clock, desc, esc, label, n, t } from '../kit/text.ts';
import { powers, steering } from './controls.ts';
import { laneStars, skillType, wholeSeconds } from './words.ts';

/** Battle seconds for which a cast is named. */
const CAST_SHOWN = 1.65;
/** Powers whose amount is troops or shield points, and the effect that they may add. */
const EXTRA = { shield: 'heal', heal: 'shield' } as const;

/** What the player is here for. */
function aim({ expedition: run }: LaneBattleView): string {
  if (!run) return t('Glisse pour diriger', 'Drag to steer');
  if (run.trail) return t('Portes à coffre', 'Cargo gates');
  // The goal is plain text and `head` puts it into markup as it is, so it is escaped here.
  if (!run.road?.elite) return esc(t(run.goalFr, run.goalEn));
  const { charged, hits } = run.road;
  return `${t('Élite · Portes', 'Elite · Gates')} ${charged}/2 · ${t('Chocs', 'Hits')} ${hits}`;
}

function head(phone: Phone, battle: LaneBattleView): string {
  const { expedition: run, duration, t: time } = battle;
  // A trail run shows no stage number; on another expedition, stage 12 puts "12 · " before the
  // lane's name.
  const stage = run && !run.trail ? `${run.stage} · ` : '';
  // The clock counts down and rounds up: with a duration of 90 and `t` at 87.4, it reads 0:03.
  return `<header class="ln-head">
    ${button('backMap', `‹ ${t('Carte', 'Map')}`)}
    <div class="vr-flex"><h2>${stage}${laneName(phone, battle)}</h2><small>${aim(battle)}</small></div>
    <div class="ln-time">${laneStars({ expedition: run ?? null })}<b>${clock(duration - time)}</b></div>
  </header>`;
}

function castLine(cast: LaneCast): string {
  const { kind, amount, extra, bonus } = cast;
  // Strikes and waves take away, the other kinds add; `amount` itself is written without regard to
  // the kind.
  const sign = kind === 'strike' || kind === 'wave' ? '−' : '+';
  const percent = kind === 'fury' || kind === 'haste' ? ' %' : '';
  // `EXTRA` knows only shield and heal, and the cast to these two hides that from the compiler: a
  // new kind that sets `extra` needs an entry there. A heal of 40 with an extra of 12 ends in "+40
  // · +12" and the word for shield.
  const more = extra ? ` · +${n(extra)} ${skillType(EXTRA[kind as 'shield' | 'heal'])}` : '';
  const relay = bonus ? ` · ⚡ +${bonus}%` : '';
  return `<b>${label(own(HEROES, cast.hero))} · ${label(cast)} ${sign}${n(amount)}${percent}${more}${relay}</b>`;
}

export function activeEffects(phone: Phone): string {
  const { battle } = phone;
  if (!battle) return '';
  const { cast, barrier, furyUntil, hasteUntil, t: time } = battle;
  // `until` is the battle second at which the effect ends; once `t` reaches it, the text is empty.
  const timed = (kind: 'fury' | 'haste', until: number) =>
    until > time ? `${skillType(kind)} ${wholeSeconds(until - time)} s` : '';
  // A cast made at second 10 is named until just before 11.65. Empty parts are dropped before
  // joining, so no separator is left over and no effect at all gives an empty string, on which
  // `fight` relies.
  return [
    cast && time - cast.at < CAST_SHOWN ? castLine(cast) : '',
    barrier > 0 ? `${skillType('shield')} ${n(barrier)}` : '',
    timed('fury', furyUntil),
    timed('haste', hasteUntil),
  ]
    .filter(Boolean)
    .join(' · ');
}

/** The body while a battle is shown. Its canvas is `data-art="battle"`, its steering slider is marked `data-steer`. */
export function fight(phone: Phone): string {
  const { battle } = phone;
  if (!battle) return '';
  const name = t(
    'Glisse pour déplacer ton groupe. Le tir est automatique.',
    'Drag to steer your group. Firing is automatic.',
  );
  // Read once, since it gives both the text and the `hidden` attribute.
  const effects = activeEffects(phone);
  // The effects paragraph stays in the page even when it is empty. It has the class `right` while
  // the column is in the left half.
  return `<div class="ln-lane">
    ${head(phone, battle)}
    <div class="ln-road">
      <canvas data-art="battle" role="img" aria-label="${name}"></canvas>
      ${meter(battle.t / battle.duration)}
      <p class="ln-effects${battle.x < 0.5 ? ' right' : ''}"${effects ? '' : ' hidden'}>${effects}</p>
    </div>
    <div class="ln-hand">${powers(phone)}${steering(phone)}</div>
    <canvas class="ln-land" data-art="surroundings" aria-hidden="true"></canvas>
  </div>`;
}

/** The `powersHelp` dialog. */
export function powersHelp(phone: Phone): string {
  const { battle } = phone;
  if (!battle) return '';
  // `cd` is the full cooldown, not the seconds that remain.
  const card = (ability: LaneBattleView['abilities'][number]) =>
    panel(
      row(
        `<b>${label(own(HEROES, ability.hero))} · ${label(ability)}</b>
        <p>${desc(ability)}</p>${journeys.powerHint(phone, ability.hero)}
        ${tiny(`${t('Recharge', 'Cooldown')} · ${ability.cd} s`)}`,
        art(ability.hero, 'vr-face'),
      ),
    );
  // The bonus comes from `MANUAL`, so both languages follow the rules' table.
  return `<p>${t(
    `Touche un portrait doré pour activer son pouvoir. En manuel, son effet gagne ${MANUAL} %. Le chiffre indique les secondes de recharge. Les frappes et les ondes attendent une cible.`,
    `Tap a gold portrait to use that hero’s power. Manual casts are ${MANUAL}% stronger. The number shows seconds until ready. Strikes and waves require a target.`,
  )}</p><p>${t(
    'Auto héros gère les pouvoirs de toutes tes armées et reste mémorisé. Tu peux toujours intervenir. Le pilotage automatique et le pouvoir collectif se règlent séparément. Le combat continue ici.',
    'Auto heroes uses skills for all your armies and remembers your setting. You can still intervene. Steering and the squad power are separate. The battle continues while this is open.',
  )}</p>${battle.abilities.map(card).join('')}`;
}
