/*
 * Draws the hall of champions and the page of a single hero, and turns taps there into orders. A
 * tap in the hall stores the hero and formation in the phone's choices; the hero page reads them
 * back, derives the next trial from the rank already held, and shows either the reason it is
 * blocked or the button that starts it. Ranks and eligibility come from the shared rules, so
 * nothing about progress is stored here.
 */
import './panel.css';
import { BRANCHES, HEROES } from '../../ground/vocabulary.ts';
import { formationEffects } from '../../numbers/armies.ts';
import { art, heroName, unspoken } from '../../phone/kit/heroes.ts';
import { own } from '../../phone/kit/lookups.ts';
import { button, go, panel, shortcuts, title } from '../../phone/kit/markup.ts';
import { openDialog } from '../../phone/kit/navigation.ts';
import { control } from '../../phone/kit/orders.ts';
import type { Phone, Screens } from '../../phone/kit/phone.ts';
import { earned, howTo, picture, plaque } from '../../phone/kit/pieces.ts';
import { label, t } from '../../phone/kit/text.ts';
import { exhibition, type Exhibition } from '../league/league.ts';
import { armies, meeting } from '../league/lineup-screens.ts';
import { watchTrial } from '../league/panel.ts';
import { picturesAt, picturesOf } from '../league/renderer.ts';
import { link, total } from './panel.ts';
import { dressed, eligible, rank } from './rules.ts';
import { tiers } from './tables.ts';

/** The hero's medal: one design a branch, in the metal of the rank. */
function medal(hero: string, reached: number): string {
  // Pictures lie in rows by branch and in columns by rank. With three tiers, row 1 at rank 2 gives
  // picture 1 * 3 + 2 - 1 = 4. An unknown hero falls back to the assault row, and rank 0 has no
  // medal.
  const row = Object.keys(BRANCHES).indexOf(own(HEROES, hero)?.branch ?? 'assault');
  return reached ? picture('distinctions', row * tiers.length + reached - 1, 'lr-medal') : '';
}

/**
 * Ranks count from one and tiers from zero, hence the step back; rank 0 shows a dash.
 */
const medalName = (reached: number): string => (reached ? label(tiers[reached - 1]) : '—');

const levelOf = ({ m }: Phone, hero: string): number => own(m.heroes, hero) ?? 0;

// The hall.

function hall(phone: Phone): string {
  const { m } = phone;
  // The rank held is also the index of the next tier: a hero with bronze, rank 1, is measured
  // against tier 1. After the last tier there is no entry, so a finished hero is not marked ready.
  const ready = (id: string): boolean => eligible(m, id, rank(m, id));
  // Ready heroes lead, then higher levels. Missing heroes count as level 0, and ties keep the
  // order of HEROES.
  const list = Object.keys(HEROES).sort(
    (a, b) => Number(ready(b)) - Number(ready(a)) || levelOf(phone, b) - levelOf(phone, a),
  );
  const card = (id: string) => {
    const reached = rank(m, id);
    const call = ready(id) ? ` · <b>${t('Prêt', 'Ready')}</b>` : '';
    const content = `<span class="lr-face">${unspoken(art(id, '', dressed(m, id)))}${medal(id, reached)}</span><b>${heroName(id)}</b><small>${medalName(reached)}${call}</small>`;
    const look = `lr-hero${ready(id) ? ' ready' : ''}${levelOf(phone, id) ? '' : ' missing'}`;
    return button('lrSelect', content, { id, look });
  };
  const intro = t(
    'Chaque héros affronte son double : seul pour le bronze, à deux pour l’argent, à trois pour l’or. L’argent débloque un portrait de cérémonie.',
    'Every hero faces a double: alone for bronze, in pairs for silver, in trios for gold. Silver unlocks a ceremonial portrait.',
  );
  return `
    ${plaque(
      picture('distinctions', 2),
      title(
        `${t('Distinctions', 'Distinctions')} · ${total(phone).replace('/', ' / ')}`,
        t('Ordre des champions', 'Order of Champions'),
      ),
    )}
    <div class="lr-hall">${list.map(card).join('')}</div>
    ${howTo(intro)}
  `;
}

// One hero.

/** What a rank gives, in the arena and on the road. */
function bonus(hero: string, reached: number): string {
  // The 8 and the 4 repeat the captain's barrier and factor in the rules, so a change there must
  // be made here as well. At rank 2 a guard reads +16 shield and other branches +8 %.
  const branch = own(HEROES, hero)?.branch;
  const captain = () => {
    if (branch === 'guard') return `+${8 * reached}${t(' de bouclier au départ', ' opening shield')}`;
    return `+${4 * reached} % ${branch === 'scout' ? t('de cadence', 'attack speed') : t('de puissance', 'power')}`;
  };
  return `+${3 * reached} % ${t(
    'de vie dans les duels de héros. En tête de formation sur la route, ',
    'health in hero duels. When leading a road formation, ',
  )}${captain()}.`;
}

/**
 * Indexed by tier, so the order must follow the tiers. The texts describe what empower does to the
 * rivals, including its 45 energy.
 */
const PERKS: readonly (readonly [fr: string, en: string])[] = [
  ['Ton double commence protégé.', 'Your double starts shielded.'],
  ['Les adversaires commencent avec 45 points d’énergie.', 'Rivals start with 45 energy.'],
  [
    'Ton double a plus de vie et frappe plus vite et plus fort.',
    'Your double has more health and hits harder and faster.',
  ],
];

function intro(phone: Phone, hero: string, reached: number): string {
  // The button names the change it would make, not the present state: a hero in ceremonial dress
  // is offered the classic portrait.
  const wears = dressed(phone.m, hero);
  const look = wears
    ? t('Reprendre le portrait initial', 'Use classic portrait')
    : t('Porter la tenue de cérémonie', 'Use ceremonial portrait');
  const dress =
    reached >= 2
      ? control(phone, 'lrLook', look, { look: 'vr-wide' })
      : `<small>${t('Débloqué en argent', 'Unlock at silver')}</small>`;
  const text = `<small>${t('Portrait de cérémonie', 'Ceremonial portrait')}</small><b>${heroName(hero)} · ${medalName(reached)}</b>${dress}`;
  // The fixed true shows the ceremonial portrait even before it is unlocked, unlike the hall,
  // which shows what the hero wears.
  return earned(art(hero, '', true), medal(hero, reached), text, 'lr-intro');
}

/** Why the trial cannot start, or the call to it. */
function call(phone: Phone, hero: string, { laurel, teams }: Exhibition): { text: string; ready: boolean } {
  // The first obstacle found is the one shown, so the order of these tests sets which advice the
  // player reads first.
  const { m, chosen } = phone;
  const blocked = (text: string) => ({ text, ready: false });
  if (!eligible(m, hero, laurel.tier)) return blocked(t('Améliore le héros', 'Upgrade the hero'));
  // Tier 1 needs a team of two and tier 2 a team of three. An empty formation also blocks the
  // bronze trial, although the hero fights that one alone.
  if (teams[0].length !== laurel.tier + 1 || !m.formations[chosen.laurels.army]?.length)
    return blocked(t('Formation incomplète', 'Incomplete formation'));
  if (m.arena.invite) return blocked(t('Invitation en attente', 'Invitation pending'));
  return { text: t('Lancer l’épreuve', 'Start trial'), ready: true };
}

function trial(phone: Phone, hero: string, show: Exhibition): string {
  const { tier } = show.laurel;
  // The tier must be a valid index into both tiers and PERKS; heroPage calls this only when there
  // is a next trial.
  const { level, stars } = tiers[tier]!;
  const { text, ready } = call(phone, hero, show);
  const caption = `<b>${medalName(tier + 1)}</b><span>${t('Niveau ', 'Level ')}${level} · ${'★'.repeat(stars)}</span><span>${t(...PERKS[tier]!)}</span>`;
  const companions = t(
    'Les premiers compagnons de la formation rejoignent le héros ; la véritable armée reste disponible.',
    'The formation’s first companions join the hero; the real army stays available.',
  );
  return `
    ${meeting(show, caption)}
    ${panel(armies(phone, 'lrArmy', phone.chosen.laurels.army))}
    <div class="vr-sticky">${
      phone.m.arena.live
        ? button('lgWatch', t('Reprendre le duel', 'Resume duel'), { look: 'vr-go vr-wide' })
        : control(phone, 'lrStart', text, { disabled: !ready })
    }</div>
    ${panel(`
      <p><b>${medalName(tier + 1)}</b> · ${bonus(hero, tier + 1)}</p>
      ${tier ? `<p class="vr-tiny">${companions}</p>` : ''}
      ${go('editTeam', t('Modifier mes formations', 'Edit formations'), phone.chosen.laurels.army)}
    `)}
  `;
}

/** The trial for the chosen hero's next distinction. */
const nextTrial = ({ m, chosen }: Phone): Exhibition | null =>
  exhibition(m, chosen.laurels.hero, chosen.laurels.army, { heroes: HEROES, effects: formationEffects });

function heroPage(phone: Phone): string {
  const { hero } = phone.chosen.laurels;
  // Also covers the page being opened before a known hero was chosen: the hall is shown in its
  // place.
  if (!own(HEROES, hero)) return hall(phone);
  const reached = rank(phone.m, hero);
  const head = intro(phone, hero, reached);
  // A hero at level 0 is not owned yet, so the page stops at the link for recruiting.
  if (!levelOf(phone, hero)) return head + go('selectHero', t('Recruter ce héros', 'Recruit this hero'), hero);
  // Null means that no trial can be offered, as after gold; the head, bonus and links are still
  // drawn.
  const next = nextTrial(phone);
  return `
    ${head}
    ${next ? trial(phone, hero, next) : ''}
    ${reached ? panel(title(t('Bonus actuel', 'Current bonus'), medalName(reached)) + `<p>${bonus(hero, reached)}</p>`) : ''}
    ${shortcuts(go('selectHero', t('Fiche du héros', 'Hero profile'), hero) + link(phone))}
  `;
}

export const dialogs: Screens['dialogs'] = { lrHall: hall, lrHero: heroPage };

export const ahead: Screens['ahead'] = { lrHall: picturesAt('arenas') };

export const fights: Screens['fights'] = {
  lrHero(phone) {
    // A duel in progress takes precedence over the next trial, so the pictures match the fight
    // that can be resumed.
    const duel = phone.m.arena.live ?? nextTrial(phone);
    return duel ? picturesOf(duel) : [];
  },
};

export const taps: Screens['taps'] = {
  lrSelect(phone, id) {
    // Choosing a hero also resets the formation to the commander's current one, or to the first if
    // none is set, so an earlier choice does not carry over.
    Object.assign(phone.chosen.laurels, { hero: id, army: phone.m.formation ?? 0 });
    openDialog(phone, 'lrHero');
  },
  lrArmy(phone, id) {
    // Converted because the value serves as an index into the formations.
    phone.chosen.laurels.army = Number(id);
  },
  lrLook(phone) {
    const { hero } = phone.chosen.laurels;
    // Sending the present dressed state as classic flips the portrait: a hero in ceremonial dress
    // sends true and goes back to the plain one. The rules refuse an order that would change
    // nothing.
    phone.send({ type: 'laurelLook', id: hero, classic: dressed(phone.m, hero) });
  },
  lrStart(phone) {
    const { hero, army } = phone.chosen.laurels;
    // The line-up is worked out before the order goes out, from the same rank that the order names
    // as its tier. Rank 1 therefore asks for tier 1, the silver trial.
    const duel = nextTrial(phone) ?? undefined;
    phone.send({ type: 'laurelFight', army, id: hero, tier: rank(phone.m, hero) });
    watchTrial(phone, duel);
  },
};
