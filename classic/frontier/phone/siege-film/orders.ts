/** What a player can do while a siege runs: two orders and one hero's power. */
import { SIEGE_SKILLS } from '../../battles/siege/tables.ts';
import { modifier } from '../../battles/garrison/rules.ts';
import { STANCES } from '../../battles/garrison/tables.ts';
import type { SiegeCombat, SiegeSide } from '../../battles/siege/rules.ts';
import {
  activeOrders,
  elapsed,
  prime,
  remaining,
  share,
  sideOf,
  type TacticalCombat,
} from '../../battles/tactics/rules.ts';
import {
  DURATION,
  JAM_EFFECT,
  LINK_OTHER_KIND,
  LINK_SAME_KIND,
  ORDERS,
  type TacticalOrder,
  VOLLEY_EFFECT,
  WINDOW,
} from '../../battles/tactics/tables.ts';
import { dressed } from '../../events/laurels/rules.ts';
import { comma, percent } from '../../ground/gains.ts';
import { siegeHint } from '../../missions/journeys/screens.ts';
import { stageCell } from '../../missions/journeys/tints.ts';
import { art } from '../kit/heroes.ts';
import { button } from '../kit/markup.ts';
import { unavailable } from '../kit/orders.ts';
import type { Phone } from '../kit/phone.ts';
import { picture } from '../kit/pieces.ts';
import { desc, esc, label, t } from '../kit/text.ts';
import { signed } from './report.ts';

const GLYPHS: Record<TacticalOrder, string> = { press: '➤', hold: '◆', jam: 'ϟ' };

/** Both lines under an order's name; effects shrink with the player's part of the camp. */
function effects(order: TacticalOrder, part: number): [string, string] {
  // `full` is the effect for a share of 1; `part` scales it before rounding. With 0.2 and half the
  // camp, 100 × 0.2 × 0.5 shows "+10 %", while a tiny share can round down to "0 %".
  const value = (full: number) => `${signed(Math.round(100 * full * part))} %`;
  const { press, hold } = VOLLEY_EFFECT;
  const volley = t('Volées ', 'Volley ');
  const taken = t('Subis ', 'Taken ');
  if (order === 'press') return [volley + value(press.own), taken + value(press.received)];
  if (order === 'hold') return [taken + value(hold.received), volley + value(hold.own)];
  // JAM_EFFECT is negated so that a positive constant reads as a loss. Both strings form one
  // phrase, which tacticalControls splits over two lines.
  return [t('Prochain pouvoir', 'Next enemy'), t('ennemi ', 'power ') + value(-JAM_EFFECT)];
}

/**
 * Empty without a stance or with the balanced one, so tacticalControls can insert the result
 * unchecked.
 */
function stanceLine(combat: SiegeCombat): string {
  const { stance } = combat;
  if (!stance || stance === 'balanced') return '';
  // The modifier is a factor around 1: 1.15 becomes 15 and 0.9 becomes −10. Rounding also clears
  // the floating-point residue of the subtraction.
  const change = (side: SiegeSide) => Math.round(100 * (modifier(combat, side) - 1));
  // Both figures take the garrison's view: what it deals follows the defence's modifier, what it
  // suffers follows the attackers'.
  const parts = [
    [t('infligées ', 'dealt '), change('defense')],
    [t('subies ', 'taken '), change('attack')],
  ] as const;
  // A change of 0 is dropped along with its name, so 15 and 0 give just "dealt +15 %", without a
  // slash.
  const text = parts.flatMap(([name, value]) => (value ? `${name}${signed(value)} %` : [])).join(' / ');
  return `<p>${t('QG · ', 'HQ · ')}${label(STANCES[stance])} · ${t('volées ', 'volleys ')}${text}</p>`;
}

/** Whether the player's power would strengthen an ally's. */
function linkLine(combat: TacticalCombat, side: SiegeSide, id: string, part: number): string {
  const opening = prime(combat, side);
  const used = combat.used.includes(id);
  // Only an opening made by somebody else calls for advice; otherwise the general hint below may
  // apply.
  if (opening && opening.id !== id) {
    const camp = side === 'attack' ? combat.attackers : combat.defenders;
    const ally = esc(camp.find((unit) => unit.id === opening.id)?.name);
    // Rounded up, so 0.4 s left still reads as 1 s.
    const left = Math.ceil(WINDOW - elapsed(opening.t, combat.t));
    const advice = used
      ? t('Duo possible sur un pouvoir automatique', 'Automatic power can link')
      : t('Enchaîne ton pouvoir maintenant', 'Link your power now');
    return `<p class="sf-chance"><b>${ally} · ${left} s · ${advice}</b></p>`;
  }
  // With a share of 1 there is no ally to link with, and a spent power cannot be linked by hand
  // any more.
  if (part >= 1 || used) return '';
  return `<p>${t(`Duo · Joue dans les ${comma(WINDOW)} s après un allié. Même type +${percent(LINK_SAME_KIND - 1)} %, autre type +${percent(LINK_OTHER_KIND - 1)} %.`, `Link within ${WINDOW} s of an ally. Same type +${percent(LINK_SAME_KIND - 1)}%, different type +${percent(LINK_OTHER_KIND - 1)}%.`)}</p>`;
}

/** The order strip; empty for whoever has no troops in the siege. */
export function tacticalControls(combat: TacticalCombat, id: string): string {
  // Null both for a siege without tactics and for an id that sideOf places in neither camp; either
  // way the strip stays empty.
  const side = combat.tactics ? sideOf(combat, id) : null;
  if (!side) return '';
  const part = share(combat, side, id);
  const { count, wait } = remaining(combat, id);
  const active = activeOrders(combat).find((order) => order.id === id);
  // The order of the cases matters: a running order comes first, so a player's last order still
  // counts down before "No orders left" appears. The waiting time is told only while orders
  // remain.
  const status = active?.order
    ? `${label(ORDERS[active.order])} · ${Math.ceil(DURATION - elapsed(active.t, combat.t))} s`
    : count <= 0
      ? t('Ordres épuisés', 'No orders left')
      : wait > 0
        ? `${t('Prêt dans ', 'Ready in ')}${Math.ceil(wait)} s`
        : t('Choisis un ordre', 'Choose an order');
  const control = (order: TacticalOrder) => {
    const [first, second] = effects(order, part);
    const name = `<b><i>${GLYPHS[order]}</i> ${label(ORDERS[order])}</b>`;
    // Count and wait belong to the player, not to one order, so all three buttons lock together.
    // The running order keeps its "on" look even while disabled.
    return button('siegeOrder', `${name}<small>${first}</small><small>${second}</small>`, {
      id: order,
      look: `sf-order ${order}${active?.order === order ? ' on' : ''}`,
      disabled: count <= 0 || wait > 0,
    });
  };
  return `<section class="sf-orders">
    <p class="sf-status"><b>${status}</b><span>${count} ${count === 1 ? t('ordre', 'order') : t('ordres', 'orders')} · 3 s</span></p>
    <div class="sf-three">${(Object.keys(ORDERS) as TacticalOrder[]).map(control).join('')}</div>
    ${stanceLine(combat)}
    ${linkLine(combat, side, id, part)}
  </section>`;
}

/** The heroes whose power the player may call, once a siege. */
export function powers(phone: Phone, combat: SiegeCombat): string {
  const { m, film } = phone;
  // Searches both camps and keeps the side with each hero, because healing is judged by that
  // side's pool. Any `left` time, even 0, rules a contingent out. The hasOwn filter is what makes
  // the non-null lookup in `control` hold.
  const heroes = (['attack', 'defense'] as const).flatMap((side) =>
    (side === 'attack' ? combat.attackers : combat.defenders)
      .filter(({ id, left }) => id === m.id && left === undefined)
      .flatMap((unit) => unit.heroes.filter((hero) => Object.hasOwn(SIEGE_SKILLS, hero)))
      .map((hero) => ({ hero, side })),
  );
  if (!heroes.length) return '';
  const used = combat.used.includes(m.id);
  const control = ({ hero, side }: (typeof heroes)[number]) => {
    const skill = SIEGE_SKILLS[hero]!;
    // Healing is pointless at full strength: at 500 of 500 the button locks and its note says why.
    // Other kinds of power are not held back by this.
    const needless = skill.kind === 'heal' && combat[side] >= combat[`${side}Max`];
    const note = needless ? t('Résistance pleine', 'At full strength') : desc(skill);
    const face = `<span class="sf-face">${art(hero, '', dressed(m, hero))}${picture('crests', stageCell(hero))}</span>`;
    return button(
      'siegeSkill',
      `${face}<span><b>${label(skill)}${siegeHint(phone, combat, side, hero)}</b><small${needless ? ' class="sf-why"' : ''}>${note}</small></span>`,
      { id: hero, look: 'sf-power', disabled: used || needless || !!film?.pending || unavailable(phone) },
    );
  };
  return `<section class="sf-powers">
    <p class="sf-status"><b>${used ? t('Pouvoir utilisé', 'Power used') : t('Choisis un pouvoir · 1 par siège', 'Choose one power per siege')}</b></p>
    <div class="sf-hand">${heroes.map(control).join('')}</div>
  </section>`;
}
