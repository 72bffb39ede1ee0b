import type { PanelContext } from '../../phone/kit/context.ts';
import { banner, picture, rows } from '../../phone/kit/pieces.ts';
import { festivalRows } from './goals.ts';
import { type GoalPieces, journalPicture } from './goal-panel.ts';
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

const GROUPS = [0, 1, 2, 3];
const GROUP_TIERS = 10;
const GLORY_PICTURE = 5;
/** Festivals announced behind the current one. */
const UPCOMING = [1, 2, 3];

const insignia = (id: number): string => picture('insignia', 4, 4, id);

/** The season's track of renown, what earns it, and the festival. */
export function seasonPanel(ui: PanelContext, pieces: GoalPieces) {
  const { t } = ui;
  /** The ten tiers on the page; −1 follows the tiers paid. */
  let group = -1;

  const rate = new Intl.NumberFormat(ui.lang === 'en' ? 'en-US' : 'fr-CA', { maximumFractionDigits: 3 });

  function progress(book: JournalView, tier: number): string {
    const { points, season, paid } = book.track;
    const complete = tier === TOP_TIER;
    const left = complete
      ? t('Parcours terminé', 'Track complete')
      : `${(tier + 1) * TIER_POINTS - points}${t(' avant le prochain', ' to next tier')}`;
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
    return ui.panel(`
      ${ui.row(`<b>${ui.n(points)} ✦</b>`, `<span>${left}</span>`)}
      ${ui.meter(complete ? 1 : (points % TIER_POINTS) / TIER_POINTS)}
      ${tier > paid ? pieces.claim(`season:${season}`, collect, 'vr-go vr-wide') : ''}
      ${pieces.lead('msRenown', t('Comment progresser', 'How to earn renown'))}
      ${ui.tiny(rule)}
    `);
  }

  function emblems({ badges }: JournalView): string {
    if (!badges.length) return '';
    const choice = (id: number | 'none', text: string) => {
      const worn = id === (ui.m.badge ?? 'none');
      const mark = worn && id !== 'none' ? ' ✓' : '';
      return ui.control('msClaim', text + mark, false, `badge:${id}`, worn ? 'on' : '');
    };
    return ui.panel(`
      <h3>${t('Emblème public', 'Public insignia')}</h3>
      <div class="ms-badges">${badges.map((id) => choice(id, insignia(id))).join('')}${choice('none', t('Aucun', 'None'))}</div>
    `);
  }

  function tiers({ track }: JournalView, tier: number): string {
    const { season, paid } = track;
    const shown = group < 0 ? Math.min(GROUPS.length - 1, Math.floor(paid / GROUP_TIERS)) : group;
    const tab = (index: number) => {
      const last = (index + 1) * GROUP_TIERS;
      const text = `${insignia(badgeAt(season, last))}<small>${last - GROUP_TIERS + 1}–${last}</small>`;
      return ui.button('msGroup', text, '', false, index, `aria-pressed="${index === shown}"`);
    };
    const line = (_: unknown, i: number) => {
      const number = shown * GROUP_TIERS + i + 1;
      const state = () => {
        if (number <= paid) return pieces.claimed();
        return `<b>${number <= tier ? t('Disponible', 'Ready') : `${number * TIER_POINTS} ✦`}</b>`;
      };
      const badge = number % GROUP_TIERS ? '' : insignia(badgeAt(season, number));
      return ui.row(`<b>${t('Palier ', 'Tier ')}${number}</b>${badge}${pieces.loot(seasonLoot(number))}`, state());
    };
    return `
      <div class="ms-groups">${GROUPS.map(tab).join('')}</div>
      ${ui.panel(rows(...Array.from({ length: GROUP_TIERS }, line)))}
    `;
  }

  function track(book: JournalView): string {
    const tier = tierAt(book.track.points);
    const cycle = book.shared ? t('Cycle personnel ', 'Personal cycle ') : t('Saison ', 'Season ');
    const head = ui.title(
      `${cycle}${book.track.season} · ${ui.clock(ui.v.left)}`,
      `${t('Renommée', 'Renown')} · ${tier}/${TOP_TIER}`,
    );
    return `
      ${banner(journalPicture(GLORY_PICTURE), `<div>${head}</div>${ui.meter(tier / TOP_TIER)}`)}
      ${progress(book, tier)}
      ${emblems(book)}
      ${tiers(book, tier)}
    `;
  }

  function renown({ track: { activity } }: JournalView): string {
    const entry = ([kind, [points, cap]]: [string, readonly [number, number]]) => {
      const goal = kind as GoalKind;
      const earned = Math.floor((activity[kind] ?? 0) / 100);
      return ui.panel(`
        ${ui.row(`<b>${pieces.goalName(goal)}</b>`, pieces.goButton(goal))}
        ${ui.row(`+${rate.format(points)} ✦`, `<b>${ui.n(earned)} / ${ui.n(cap)}</b>`)}
        ${ui.meter(earned / cap)}
      `);
    };
    const rule = t(
      'Chaque activité a son propre plafond par saison. Varie tes actions pour avancer. Le classement de guerre est indépendant.',
      'Each activity has its own seasonal cap. Mix activities to advance. War standings are separate.',
    );
    return `<p>${rule}</p>${Object.entries(pieces.rules().RENOWN).map(entry).join('')}`;
  }

  // The festival.

  function leaders({ leaders: list }: JournalView): string {
    const entry = ({ id, points }: JournalView['leaders'][number], i: number) => {
      const name = ui.esc(ui.v.players.find((player) => player.id === id)?.name);
      return ui.row(`${i + 1} · ${name}`, `<b>${ui.n(points)}</b>`);
    };
    return ui.panel(`<h3>${t('Classement en direct', 'Live standings')}</h3>${rows(...list.map(entry))}`);
  }

  function event(book: JournalView): string {
    const { FESTIVALS } = pieces.rules();
    const { event: round, shared } = book;
    const { left } = ui.v.festival;
    const festival = FESTIVALS[round.id % FESTIVALS.length];
    const points = round.counts.points ?? 0;
    const top = eventSteps.at(-1)!;
    const chest = ({ id, done, reward }: ReturnType<typeof festivalRows>[number], i: number) => {
      const state = () => {
        if (round.claimed.includes(id)) return pieces.claimed();
        return done ? pieces.claim(id) : `<b>${ui.n(points)}/${eventSteps[i]}</b>`;
      };
      return ui.row(`<b>${eventSteps[i]} pts</b>${pieces.loot(reward)}`, state());
    };
    const score = ([kind, value]: [string, number]) =>
      ui.row(`${pieces.goalName(kind as GoalKind)} · +${rate.format(value)}`, pieces.goButton(kind as GoalKind));
    const upcoming = (i: number) =>
      ui.row(
        ui.label(FESTIVALS[(round.id + i) % FESTIVALS.length]),
        `<b>${ui.clock(left + (i - 1) * EVENT_SECONDS)}</b>`,
      );
    const title = ui.title(`${t('Fin dans ', 'Ends in ')}${ui.clock(left)}`, ui.label(festival));
    return `
      ${banner(journalPicture(festival.pic), `<div>${title}</div><b>${ui.n(points)} pts</b>${ui.meter(points / top)}`)}
      ${ui.panel(`<h3>${t('Gagner des points', 'Earn points')}</h3>${rows(...Object.entries(festival.points).map(score))}`)}
      ${ui.panel(`<h3>${t('Coffres individuels', 'Personal chests')}</h3>${rows(...festivalRows(book).map(chest))}`)}
      <p>${t(
        'Un défi toutes les 12 minutes de jeu. Les gains mérités sont livrés à la fin. Le classement ne change pas les récompenses.',
        'A new challenge every 12 minutes of play. Earned rewards arrive at the end. Standings do not affect prizes.',
      )}</p>
      ${shared ? '' : leaders(book)}
      ${ui.panel(`<h3>${t('À suivre', 'Up next')}</h3>${rows(...UPCOMING.map(upcoming))}`)}
      ${pieces.nav('msBook')}
    `;
  }

  return {
    panels: { msSeason: track, msRenown: renown, msEvent: event },
    click(action: string, id: string): boolean {
      if (action !== 'msGroup') return false;
      group = Number(id);
      return true;
    },
    reset() {
      group = -1;
    },
  };
}
