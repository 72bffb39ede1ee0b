/** The heirlooms of the heroes, which sparks from the towers make stronger. */
import { comma } from '../../ground/gains.ts';
import { art, heroName } from '../../phone/kit/heroes.ts';
import { own } from '../../phone/kit/lookups.ts';
import { button, go, meter, panel, row, shortcuts } from '../../phone/kit/markup.ts';
import { openDialog } from '../../phone/kit/navigation.ts';
import { control, unavailable } from '../../phone/kit/orders.ts';
import type { Phone, Screens } from '../../phone/kit/phone.ts';
import { earned } from '../../phone/kit/pieces.ts';
import { decimal, n, t } from '../../phone/kit/text.ts';
import { gems, heroes, mode, price, rank, skill } from '../../progression/heirlooms/rules.ts';
import { type HeirloomMode, MAX_RANK, MODES, RANK_SKILL, RANKS_PER_GEM } from '../../progression/heirlooms/tables.ts';
import { heirloom } from './heirloom-panel.ts';
import { heirloomName } from './panel.ts';

export const sparks = (amount: number): string => `✦ ${n(amount)} ${t('éclats', 'sparks')}`;

/**
 * One decimal at most, so 1.5 keeps its half and 3 stays whole.
 */
const percent = (value: number): string => `${decimal(value, { maximumFractionDigits: 1 })} %`;

/**
 * Lists the heirlooms of the heroes that the player owns, in the order of the heroes table. A tap
 * on one goes to spPick.
 */
export function items(phone: Phone): string {
  const { m } = phone;
  const entry = (id: string) => {
    const level = rank(m, id);
    const content = `${heirloom(id)}<b>${heroName(id)}</b><small>${heirloomName(id)}</small>${meter(level / MAX_RANK)}<small>${level}/${MAX_RANK}</small>`;
    return button('spPick', content, { id, look: 'sp-item' });
  };
  return `
    <section class="sp-purse"><div><b>${sparks(m.heirlooms.dust)}</b><small>${t(
      'Chaque étage des tours en rapporte.',
      'Every tower floor brings some.',
    )}</small></div>${go('spHome', t('Tours des lignées', 'Lineage towers'))}</section>
    <div class="sp-items">${heroes
      .filter((id) => own(m.heroes, id))
      .map(entry)
      .join('')}</div>
  `;
}

/**
 * Each pair is spread into t, so French has to stay first.
 */
const MODE_NAMES: Record<HeirloomMode, readonly [fr: string, en: string]> = {
  force: ['Force', 'Force'],
  ward: ['Protection', 'Ward'],
  pulse: ['Impulsion', 'Pulse'],
};

/** What a mode gives with so many gems. */
function gain(key: HeirloomMode, count: number): string {
  // The factors 1.5, 7 and 8 are written here, so a change to what a mode gives elsewhere leaves
  // this text as it is. With two gems, force reads +3 % in formation and +14 % in duels, and pulse
  // reads +16 %.
  const field = percent(1.5 * count);
  const duel = percent(7 * count);
  if (key === 'force')
    return `${t('Puissance de la formation +', 'Formation power +')}${field} · ${t('attaque en duel +', 'attack in duels +')}${duel}`;
  if (key === 'ward')
    return `${t('Protection de la formation +', 'Formation protection +')}${field} · ${t('vie en duel +', 'health in duels +')}${duel}`;
  return `${t('Pouvoir personnel +', 'Personal skill +')}${percent(8 * count)}`;
}

/**
 * Shows the price of the next rank beside what the player has. At the last rank price gives
 * nothing, and the panel shows the maximum without requirements or button.
 */
function upgrade(phone: Phone, hero: string, locked: boolean): string {
  const { m } = phone;
  const cost = price(rank(m, hero));
  // A hero who is not owned counts as level 0 with no stars, so the requirements still render.
  const level = own(m.heroes, hero) ?? 0;
  const stars = own(m.stars, hero) ?? 0;
  const held = m.heirlooms.dust;
  const mark = (enough: boolean, text: string) => `<b class="${enough ? 'vr-good' : 'vr-low'}">${text}</b>`;
  // A function and not a ready string: it reads cost!, which would throw at the last rank, so it
  // may run only once cost is known to exist.
  const steps = () => `
    ${row(t('Niveau du héros', 'Hero level'), mark(level >= cost!.hero, `${level}/${cost!.hero}`))}
    ${row(t('Étoiles', 'Stars'), mark(stars >= cost!.stars, `★ ${stars}/${cost!.stars}`))}
    ${control(phone, 'spUp', t(`Améliorer · +${comma(100 * RANK_SKILL)} %`, `Upgrade · +${100 * RANK_SKILL}%`), {
      id: hero,
      disabled: locked || level < cost!.hero || stars < cost!.stars || held < cost!.dust,
    })}
  `;
  // The skill is a factor, so 1.2 is shown as +20 %.
  return panel(`
    ${row(t('Pouvoir du héros', 'Hero skill'), `<b>+${percent(100 * (skill(m, hero) - 1))}</b>`)}
    ${row(sparks(held), cost ? mark(held >= cost.dust, `−${cost.dust} ✦`) : `<b>${t('Maximum', 'Maximum')}</b>`)}
    ${locked ? `<p class="vr-note">${t('Attends le retour du héros.', 'Wait for the hero to return.')}</p>` : ''}
    ${cost ? steps() : ''}
  `);
}

/**
 * Draws the page of the hero held in phone.chosen.spire: portrait, upgrade panel and the choice of
 * affinity.
 */
export function item(phone: Phone): string {
  const { m } = phone;
  const { hero } = phone.chosen.spire;
  const level = rank(m, hero);
  const count = gems(m, hero);
  // A hero on a journey can neither gain a rank nor change affinity here.
  const locked = m.journeyLocks.includes(hero);
  const affinity = (key: HeirloomMode) => {
    const current = mode(m, hero) === key;
    // Without a gem the text shows what the first one would give, while the button stays disabled.
    const text = `<b>${current ? '✓ ' : ''}${t(...MODE_NAMES[key])}</b><small>${gain(key, Math.max(1, count))}</small>`;
    const disabled = !count || locked || current || unavailable(phone);
    return button('spMode', text, { id: key, look: `sp-mode${current ? ' current' : ''}`, disabled });
  };
  return `
    ${earned(art(hero), heirloom(hero), `<small>${heroName(hero)}</small><b>${heirloomName(hero)}</b>${meter(level / MAX_RANK)}<small>${level} / ${MAX_RANK}</small>`)}
    ${upgrade(phone, hero, locked)}
    ${panel(`
      <p>${t(
        `Une affinité se choisit au rang ${RANKS_PER_GEM} et grandit aux rangs ${2 * RANKS_PER_GEM} et ${3 * RANKS_PER_GEM}. Change-la librement tant que le héros est en ville.`,
        `Choose an affinity at rank ${RANKS_PER_GEM}; it grows at ranks ${2 * RANKS_PER_GEM} and ${3 * RANKS_PER_GEM}. Switch freely while the hero is at home.`,
      )}</p>
      ${MODES.map(affinity).join('')}
    `)}
    ${shortcuts(go('spHome', t('Gagner des éclats', 'Earn sparks')) + go('spItems', t('Héritages', 'Heirlooms')))}
  `;
}

export const taps: Screens['taps'] = {
  // The id arrives as a plain string, so it must name both an owned hero and one with an heirloom.
  // The choice is stored before the dialog opens, because the page and its heading read it from
  // there.
  spPick(phone, id) {
    if (!own(phone.m.heroes, id) || !heroes.includes(id)) return;
    phone.chosen.spire.hero = id;
    openDialog(phone, 'spItem');
  },
  // The rank shown at the tap travels with the order.
  spUp: (phone, id) => phone.send({ type: 'heirLevel', id, level: rank(phone.m, id) }),
  // Looking the id up in MODES narrows the string to a mode, and an unknown one sends nothing. The
  // hero comes from the open page, not from the button.
  spMode(phone, id) {
    const to = MODES.find((key) => key === id);
    if (to) phone.send({ type: 'heirMode', id: phone.chosen.spire.hero, mode: to });
  },
};
