/*
 * Draws the season track, the list of renown sources and the current festival. Each page is a
 * function from the phone and the journal view to markup, registered in seasonDialogs. Tiers are
 * derived from the track's points by tierAt and compared with `paid`, the last tier handed out, to
 * tell claimed, ready and future tiers apart. Choosing a group of tiers is kept in
 * phone.chosen.journal and sends no command, whereas claims use the shared `msClaim` tap.
 */
import { inTurn } from '../../../../shared/arithmetic.ts';
import { button, meter, panel, row, tiny, title } from '../../phone/kit/markup.ts';
import { control } from '../../phone/kit/orders.ts';
import type { Phone, Screens } from '../../phone/kit/phone.ts';
import { banner, howTo, picture, rows } from '../../phone/kit/pieces.ts';
import { clock, decimal, esc, label, n, t } from '../../phone/kit/text.ts';
import {
  claim,
  claimed,
  goalName,
  goalSign,
  goButton,
  journalPicture,
  lead,
  loot,
  nav,
  rules,
  journalPage,
} from './goal-panel.ts';
import { festivalRows } from './goals.ts';
import type { JournalView } from './records.ts';
import {
  badgeAt,
  EVENT_SECONDS,
  eventSteps,
  type GoalKind,
  seasonLoot,
  TIER_POINTS,
  tierAt,
  TOP_TIER,
} from './tables.ts';

/**
 * Four groups of ten tiers cover the track exactly, so a change of TOP_TIER needs a change here
 * too.
 */
const GROUPS = [0, 1, 2, 3];
const GROUP_TIERS = 10;
const GLORY_PICTURE = 5;
/** Festivals announced behind the current one. */
const UPCOMING = [1, 2, 3];

const insignia = (id: number): string => picture('insignia', id);

/**
 * Three decimals keep small rates readable: 0.035 per unit would lose its last digit at two.
 */
const rate = (value: number): string => decimal(value, { maximumFractionDigits: 3 });

function progress(phone: Phone, book: JournalView, tier: number): string {
  const { points, season, paid } = book.track;
  const complete = tier === TOP_TIER;
  // With 250 points the tier is 2, so (2 + 1) * 100 - 250 = 50 are left and the bar below stands
  // at 0.5. On the last tier both are replaced by fixed values, because points can go on rising
  // past it.
  const left = complete
    ? t('Parcours terminé', 'Track complete')
    : `${(tier + 1) * TIER_POINTS - points}${t(' avant le prochain', ' to next tier')}`;
  // One claim covers the tiers from `paid` up to the present one; the button appears only when
  // that number is above zero.
  const collect = `${t('Recevoir les paliers', 'Collect tiers')} · ${tier - paid}`;
  const rule = book.shared
    ? t(
        'Ce cycle de cité est indépendant de la guerre mondiale. Les gains sont livrés en fin de cycle.',
        'This city cycle runs independently from the world war. Rewards arrive at cycle end.',
      )
    : t(
        'Les gains non réclamés sont livrés à la fin de la saison. Tu conserves tes emblèmes.',
        'Unclaimed rewards arrive at season end. You keep your insignia.',
      );
  return panel(`
    ${row(`<b>${n(points)} ✦</b>`, `<span>${left}</span>`)}
    ${meter(complete ? 1 : (points % TIER_POINTS) / TIER_POINTS)}
    ${tier > paid ? control(phone, 'msClaim', collect, { id: `season:${season}` }) : ''}
    ${lead('msRenown', t('Comment progresser', 'How to earn renown'))}
    ${tiny(rule)}
  `);
}

function emblems(phone: Phone, { badges }: JournalView): string {
  if (!badges.length) return '';
  const choice = (id: number | 'none', text: string) => {
    // `??` matters here: insignia 0 is a real choice, and `||` would turn it into 'none'.
    const worn = id === (phone.m.badge ?? 'none');
    const mark = worn && id !== 'none' ? ' ✓' : '';
    // Ids start at 0, the spoken number at 1.
    const spoken = id === 'none' ? '' : `${t('Emblème', 'Insignia')} ${id + 1}${mark}`;
    return control(phone, 'msClaim', text + mark, { id: `badge:${id}`, look: worn ? 'on' : '', spoken });
  };
  return panel(`
    <h3>${t('Emblème public', 'Public insignia')}</h3>
    <div class="ms-badges">${badges.map((id) => choice(id, insignia(id))).join('')}${choice('none', t('Aucun', 'None'))}</div>
  `);
}

function tiers(phone: Phone, { track }: JournalView, tier: number): string {
  const { group } = phone.chosen.journal;
  const { season, paid } = track;
  // Until a group is chosen, the one with the next unpaid tier is shown: 10 paid tiers give group
  // 1, tiers 11 to 20. With all 40 paid the division gives 4, so the minimum holds it at the last
  // group.
  const shown = group < 0 ? Math.min(GROUPS.length - 1, Math.floor(paid / GROUP_TIERS)) : group;
  const tab = (index: number) => {
    // Group 1 ends at tier 20 and is labelled 11–20. Its picture is the insignia that this last
    // tier brings.
    const last = (index + 1) * GROUP_TIERS;
    const text = `${insignia(badgeAt(season, last))}<small>${last - GROUP_TIERS + 1}–${last}</small>`;
    return button('msGroup', text, { id: index, pressed: index === shown });
  };
  const line = (_: unknown, i: number) => {
    const number = shown * GROUP_TIERS + i + 1;
    const state = () => {
      // The order counts, since a paid tier is also a reached one. With 3 paid and tier 5 reached,
      // tier 4 is ready and tier 6 shows its threshold of 600.
      if (number <= paid) return claimed();
      return `<b>${number <= tier ? t('Disponible', 'Ready') : `${number * TIER_POINTS} ✦`}</b>`;
    };
    // badgeAt gives whole ids for multiples of ten only, so other tiers must not ask it.
    const badge = number % GROUP_TIERS ? '' : insignia(badgeAt(season, number));
    return row(`<b>${t('Palier ', 'Tier ')}${number}</b>${badge}${loot(seasonLoot(number))}`, state());
  };
  return `
    <div class="ms-groups">${GROUPS.map(tab).join('')}</div>
    ${panel(rows(...Array.from({ length: GROUP_TIERS }, line)))}
  `;
}

function track(phone: Phone, book: JournalView): string {
  const tier = tierAt(book.track.points);
  const cycle = book.shared ? t('Cycle personnel ', 'Personal cycle ') : t('Saison ', 'Season ');
  const head = title(
    `${cycle}${book.track.season} · ${clock(phone.v.left)}`,
    `${t('Renommée', 'Renown')} · ${tier}/${TOP_TIER}`,
  );
  return `
    ${banner(journalPicture(GLORY_PICTURE), `<div>${head}</div>${meter(tier / TOP_TIER)}`)}
    ${progress(phone, book, tier)}
    ${emblems(phone, book)}
    ${tiers(phone, book, tier)}
  `;
}

function renown(phone: Phone, { track: { activity } }: JournalView): string {
  const entry = ([kind, [points, cap]]: [string, readonly [number, number]]) => {
    const goal = kind as GoalKind;
    // Activity is stored in hundredths and rounded down for each kind, as in the points total: 250
    // shows as 2. A kind not yet practised has no entry and counts as 0.
    const earned = Math.floor((activity[kind] ?? 0) / 100);
    const state = `+${rate(points)} ✦ · ${n(earned)} / ${n(cap)}`;
    return row(
      goalSign(goal, `<span class="ms-rate"><b>${goalName(goal)}</b>${tiny(state)}${meter(earned / cap)}</span>`),
      goButton(goal),
    );
  };
  const rule = t(
    'Chaque activité a son propre plafond par saison. Varie tes actions pour avancer. Le classement de guerre est indépendant.',
    'Each activity has its own seasonal cap. Mix activities to advance. War standings are separate.',
  );
  return panel(rows(...Object.entries(rules(phone).RENOWN).map(entry))) + howTo(rule);
}

// The festival.

function leaders(phone: Phone, { leaders: list }: JournalView): string {
  const entry = ({ id, points }: JournalView['leaders'][number], i: number) => {
    const name = esc(phone.v.players.find((player) => player.id === id)?.name);
    return row(`${i + 1} · ${name}`, `<b>${n(points)}</b>`);
  };
  return panel(`<h3>${t('Classement en direct', 'Live standings')}</h3>${rows(...list.map(entry))}`);
}

function event(phone: Phone, book: JournalView): string {
  const { FESTIVALS } = rules(phone);
  const { event: round, shared } = book;
  const { left } = phone.v.festival;
  // The round's id picks the festival, so the page needs no stored name.
  const festival = inTurn(FESTIVALS, round.id);
  const points = round.counts.points ?? 0;
  // The bar is measured against the last chest, so it is full at 390 points.
  const top = eventSteps.at(-1)!;
  const chest = ({ id, done, reward }: ReturnType<typeof festivalRows>[number], i: number) => {
    const state = () => {
      // A claimed chest is still done, so this test has to come before the claim button.
      if (round.claimed.includes(id)) return claimed();
      return done ? claim(phone, id, `${eventSteps[i]} pts`) : `<b>${n(points)}/${eventSteps[i]}</b>`;
    };
    return row(`<b>${eventSteps[i]} pts</b>${loot(reward)}`, state());
  };
  const score = ([kind, value]: [string, number]) =>
    row(goalSign(kind as GoalKind, `${goalName(kind as GoalKind)} · +${rate(value)}`), goButton(kind as GoalKind));
  // The next festival begins when this one ends, and each later one a full round after that. With
  // 100 seconds left, the waits are 100, 820 and 1540. The modulo returns to the first row after
  // the last: round 4 of six is followed by rows 5, 0 and 1.
  const upcoming = (i: number) =>
    row(label(FESTIVALS[(round.id + i) % FESTIVALS.length]), `<b>${clock(left + (i - 1) * EVENT_SECONDS)}</b>`);
  const heading = title(`${t('Fin dans ', 'Ends in ')}${clock(left)}`, label(festival));
  return `
    ${banner(journalPicture(festival.pic), `<div>${heading}</div><b>${n(points)} pts</b>${meter(points / top)}`)}
    ${panel(`<h3>${t('Gagner des points', 'Earn points')}</h3>${rows(...Object.entries(festival.points).map(score))}`)}
    ${panel(`<h3>${t('Coffres individuels', 'Personal chests')}</h3>${rows(...festivalRows(book).map(chest))}`)}
    <p>${t(
      `Un défi toutes les ${EVENT_SECONDS / 60} minutes de jeu. Les gains mérités sont livrés à la fin. Le classement ne change pas les récompenses.`,
      `A new challenge every ${EVENT_SECONDS / 60} minutes of play. Earned rewards arrive at the end. Standings do not affect prizes.`,
    )}</p>
    ${shared ? '' : leaders(phone, book)}
    ${panel(`<h3>${t('À suivre', 'Up next')}</h3>${rows(...UPCOMING.map(upcoming))}`)}
    ${nav(phone, 'msBook')}
  `;
}

export const seasonDialogs: Screens['dialogs'] = {
  msSeason: journalPage(track),
  msRenown: journalPage(renown),
  msEvent: journalPage(event),
};

export const seasonTaps: Screens['taps'] = {
  msGroup(phone, id) {
    phone.chosen.journal.group = Number(id);
  },
};
