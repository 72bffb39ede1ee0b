/*
 * Builds the markup of the heroes tab and of the dialog for one hero, as strings read from the
 * phone's model `m` and its chosen state. `heroes` joins the overview, the filtered collection and
 * the extra links, while `heroDetail` picks one of three layouts: owned, campaign hero still to be
 * earned, or open to recruitment. Small predicates such as `level` and `claimable` decide
 * grouping, labels and disabled buttons in both. Buttons carry only an action name and an id, and
 * the handlers for the heroes' own actions stand in screens.ts.
 */
import * as laurels from '../../events/laurels/panel.ts';
import * as spire from '../../events/spire/panel.ts';
import type { Cost } from '../../ground/records.ts';
import { BONDS, BRANCHES, GEAR, HEROES, heroOf } from '../../ground/vocabulary.ts';
import * as journeys from '../../missions/journeys/screens.ts';
import { FOCUS } from '../../numbers/economy/tables.ts';
import { nextStep } from '../guide/rules.ts';
import { armyName, deployed, occupied, teamStatus } from '../kit/armies.ts';
import { rarity, stars } from '../kit/heroes.ts';
import { icon } from '../kit/icons.ts';
import { own } from '../kit/lookups.ts';
import {
  button,
  countBadge,
  go,
  jumpTo,
  launch,
  meter,
  pair,
  panel,
  row,
  shortcuts,
  tiny,
  title,
} from '../kit/markup.ts';
import { control } from '../kit/orders.ts';
import type { Phone } from '../kit/phone.ts';
import { afford, fullCost, tickets } from '../kit/stocks.ts';
import { desc, label, levelName, n, t } from '../kit/text.ts';
import { drawButtons, recruitButton, sparing } from './draws.ts';
import { portrait } from './portrait.ts';
import { bondCard, editButton, faces } from './squads.ts';
import { synergy } from './synergy.ts';
import { exchangeLink } from './trade.ts';

const LEAGUE_STAGES = 30;

/**
 * One row of the owned hero's upgrade list. `upgrades` fills it from the model and `upgradePanel`
 * draws it; `action` is also the order that the button sends.
 */
interface Upgrade {
  action: 'gear' | 'armor' | 'scanner' | 'skill' | 'star';
  icon: string;
  title: string;
  level: number;
  line: string;
  /**
   * Null or undefined means that there is no further step, and the row then says that the maximum
   * is reached.
   */
  cost: Cost | null | undefined;
}
const ids = Object.keys(HEROES);
/**
 * Level 0 stands for a hero who is not owned; the rest of the code tests ownership by this number.
 */
const level = (phone: Phone, hero: string) => own(phone.m.heroes, hero) ?? 0;
const name = (hero: string) => label(own(HEROES, hero));
const earned = (phone: Phone, hero: string) => own(phone.m.paragons, hero);
/**
 * A campaign hero whose goal is met but who is not yet owned. At 5 of 5 with level 0 this is true;
 * once the hero has a level it turns false, whatever the task says.
 */
const claimable = (phone: Phone, hero: string) => {
  const task = earned(phone, hero);
  return !level(phone, hero) && !!task && task.progress >= task.goal;
};

/** Two tickets for five shards, while the hero needs them. */
function focusButton(phone: Phone, hero: string): string {
  const { starCosts, shards, tickets: paid } = phone.m;
  // Without a next star cost the need counts as 0, so a hero at the last star gets no button. With
  // a need of 20, the button shows at 19 shards and disappears at 20.
  if (shards[hero]! >= (starCosts[hero]?.shards ?? 0)) return '';
  const label = `+${FOCUS.shards} ${t('fragments', 'shards')} · ${tickets(FOCUS.tickets)}`;
  return row(
    tickets(paid),
    control(phone, 'focusShards', label, { id: hero, look: 'vr-small', disabled: paid < FOCUS.tickets }),
  );
}

// The tab.

function activeSquad(phone: Phone): string {
  const { formation, squad, formationSize } = phone.m;

  // A formation size of 0 or a missing one falls back to 3, as in `membership`; both places must
  // agree on when a squad is full.
  const label = `${faces(squad)}
    <span class="vr-flex"><b>${armyName(phone, formation)} · ${squad.length}/${formationSize || 3}</b>
    ${synergy(squad)}<span class="he-lead">${t('Composer mon équipe', 'Edit my squad')} ›</span></span>`;
  return button('editTeam', label, { id: formation, look: 'vr-choice he-squad he-first' });
}

/** The armies as buttons; embedded mode. */
const fieldSquads = (phone: Phone): string =>
  phone.m.armies
    .map((army) => {
      // Being away changes only the look and the status text; the button still opens the editor.
      const away = army.blocked || occupied(phone, army.army);
      const label = `${faces(army.squad)}
        <span class="vr-flex"><b>${armyName(phone, army.army)} ›</b><small>${teamStatus(phone, army)}</small></span>`;
      return button('editTeam', label, { id: army.army, look: `vr-choice he-squad${away ? ' away' : ''}` });
    })
    .join('');

function overview(phone: Phone): string {
  return `
    ${row(
      `<h2>${t('Héros', 'Heroes')}</h2>`,
      button('odds', `${tickets(phone.m.tickets)} · ${t('Tirages', 'Draws')} ›`),
    )}
    ${phone.embedded ? fieldSquads(phone) : activeSquad(phone)}
    <div class="vr-three">
      ${button('army', t('Armées', 'Squads'))}
      ${button('bonds', t('Liens', 'Bonds'))}
      ${button('pgHeroes', t('Évolution', 'Upgrades'))}
    </div>
    ${drawButtons(phone)}
    ${jumpTo('heroExtras', t('Ligue, tours et héritages', 'League, towers and heirlooms'))}
  `;
}

/**
 * A function rather than a constant, so the texts are looked up at each render and not once at
 * import. The ids mix three fixed words with rarities and branch ids, and `listed` has to
 * understand each of them.
 */
const filters = (): [filter: string, name: string][] => [
  ['all', t('Tous', 'All')],
  ['owned', t('Recrutés', 'Owned')],
  ['earned', t('Objectifs', 'Goals')],
  ['SSR', 'SSR'],
  ['SR', 'SR'],
  ['R', 'R'],
  ...Object.entries(BRANCHES).map(([id, branch]): [string, string] => [id, label(branch)]),
];

function listed(phone: Phone, hero: string): boolean {
  const { filter } = phone.chosen.heroes;
  if (filter === 'all') return true;
  if (filter === 'owned') return level(phone, hero) > 0;
  if (filter === 'earned') return !!earned(phone, hero);
  // What remains is a branch id or a rarity. Both share one set of filter ids, so a branch must
  // not be named like a rarity or like one of the words above.
  return heroOf(hero).branch === filter || rarity(hero) === filter;
}

/**
 * Sort key of the collection: heroes to claim, then owned ones, then those still missing.
 */
const group = (phone: Phone, hero: string) => (claimable(phone, hero) ? 0 : level(phone, hero) ? 1 : 2);

/** What a card says under the hero's name. */
function progress(phone: Phone, hero: string): string {
  if (level(phone, hero)) {
    const away = deployed(phone, hero) ? ` · ${t('Mission', 'Away')}` : '';
    return `${stars(phone, hero)}<small>${levelName(level(phone, hero))}${away}</small>`;
  }
  // From here on the hero is not owned. Those without a campaign task can only be recruited; the
  // others show a free claim or how far the task has come, so 2 of 5 fills the meter to 0.4.
  const task = earned(phone, hero);
  if (!task) return `<small>${t('À recruter', 'Recruit')}</small>`;
  if (claimable(phone, hero)) return `<small class="vr-good">${t('Gratuit', 'Claim free')}</small>`;
  return `<small>${n(task.progress)} / ${n(task.goal)}</small>${meter(task.progress / task.goal)}`;
}

/** The hero with whom the step that the player was sent here for can be taken now: of the squad, if there is one. */
function led(phone: Phone): string | undefined {
  // The guide's current goal chooses the test a hero must pass. For `gear`, one affordable piece
  // out of three is enough; for `levels` or `best`, the hero must be under the laboratory's cap
  // and the next level affordable. Any other goal marks nobody.
  const { goal } = nextStep(phone);
  const { heroCosts, gearCosts, armorCosts, scannerCosts, squad, buildings } = phone.m;
  const raised = (hero: string) => level(phone, hero) < 2 * buildings.lab && afford(phone, heroCosts[hero]);
  const equipped = (hero: string) => [gearCosts, armorCosts, scannerCosts].some((costs) => afford(phone, costs[hero]));
  const step = goal === 'gear' ? equipped : goal === 'levels' || goal === 'best' ? raised : null;
  // Squad members are tried before the full table, so they win over heroes who stand earlier in
  // it. Heroes who are not owned or are deployed are passed over, since the step could not be
  // taken with them now.
  return step
    ? [...squad, ...ids].find((hero) => level(phone, hero) && !deployed(phone, hero) && step(hero))
    : undefined;
}

function heroCard(phone: Phone, hero: string, next: boolean): string {
  const check = phone.m.squad.includes(hero)
    ? ` <i class="vr-check" role="img" aria-label="${t('Dans l’escouade', 'In squad')}">✓</i>`
    : '';
  // A claimable hero is not dimmed as missing, although the level is still 0.
  const known = level(phone, hero) || claimable(phone, hero);
  const classes = `vr-card he-card ${rarity(hero)}${known ? '' : ' missing'}${next ? ' next' : ''}`;
  return button('selectHero', `${portrait(phone, hero)}<b>${name(hero)}${check}</b>${progress(phone, hero)}`, {
    id: hero,
    look: classes,
  });
}

/** The collection with its filters. */
export function roster(phone: Phone): string {
  const { filter } = phone.chosen.heroes;
  // Claims and owned heroes are counted over the whole table, so the heading and the badge stay
  // the same under any filter.
  const claims = ids.filter((hero) => claimable(phone, hero)).length;
  const owned = ids.filter((id) => level(phone, id) > 0).length;
  // `filter` makes a new array, so sorting it in place leaves the shared `ids` in table order. The
  // sort is stable, which keeps that order within each group.
  const cards = ids.filter((hero) => listed(phone, hero)).sort((a, b) => group(phone, a) - group(phone, b));
  // Found once for the whole grid, so at most one card is marked. If the current filter hides that
  // hero, no card is.
  const next = led(phone);
  const pills = filters().map(([id, text]) => button('filter', text, { id, pressed: id === filter }));
  return `
    ${row(
      `<h3>${t('Collection', 'Collection')} · ${owned} / ${ids.length}</h3>`,
      claims ? button('earnedList', `${t('Gratuits', 'Claim free')} ${countBadge(claims)}`) : '',
    )}
    <div class="vr-filters">${pills.join('')}</div>
    <div class="vr-grid">${cards.map((hero) => heroCard(phone, hero, hero === next)).join('')}</div>
  `;
}

function extras(phone: Phone): string {
  return shortcuts(`
    ${laurels.link(phone)}
    ${go('lgHome', `${t('Ligue des héros', 'Hero league')} · ${n(phone.m.league.cleared)} / ${LEAGUE_STAGES}`)}
    ${go('spHome', `${t('Tours des lignées', 'Lineage towers')} · ${spire.progress(phone)}`)}
    ${go('spItems', t('Héritages', 'Heirlooms'))}
    ${journeys.galleryLink(phone)}
  `);
}

/**
 * The anchor name must match the one that `overview` gives to `jumpTo`, or the jump has no target.
 */
export const heroes = (phone: Phone): string => `<div class="he-tab">
  ${pair(overview(phone), roster(phone))}
  <div data-gd-anchor="heroExtras" class="he-extras">${extras(phone)}</div>
</div>`;

// One hero.

function intro(phone: Phone, hero: string): string {
  // Cuts the branch name off the description when the text starts with it and one of three
  // separators. For a branch `A`, the text `A · B` becomes `B`; without such a start the prefix is
  // empty and the text stays whole.
  const branch = label(BRANCHES[heroOf(hero).branch]);
  const text = desc(HEROES[hero]);
  // Some descriptions begin with the branch, which stands there already.
  const prefix = [' · ', ' : ', ': '].map((mark) => branch + mark).find((start) => text.startsWith(start)) ?? '';
  const owned = level(phone, hero) ? levelName(level(phone, hero)) : t('À recruter', 'Recruit');
  return `<div class="vr-intro ${rarity(hero)}">
    ${portrait(phone, hero)}
    <div>${title(owned, name(hero))}${stars(phone, hero)}
      <p><b>${branch}</b> ${text.slice(prefix.length)}</p>
    </div>
  </div>`;
}

/** Recruits or raises the hero; nothing at the last level or while a campaign hero's task is open. */
function levelControl(phone: Phone, hero: string): string {
  // No cost means that there is nothing to buy. The empty string matters to `owned`, which then
  // shows the maximum level notice instead.
  const cost = phone.m.heroCosts[hero];
  if (!cost) return '';
  // The cap is twice the laboratory's level: with laboratory 5, a hero at 9 can still rise to 10
  // and then stops. It applies to recruitment too, where the level is 0, so a laboratory at 0
  // blocks that as well.
  const capped = level(phone, hero) >= 2 * phone.m.buildings.lab;
  let label = level(phone, hero) ? t('Monter de niveau', 'Level up') : t('Recruter ce héros', 'Recruit this hero');
  // The cap's label replaces both others, because resources would not help before the laboratory
  // grows.
  if (capped) label = t('Améliore le laboratoire', 'Upgrade the laboratory');
  const off = deployed(phone, hero) || capped || !afford(phone, cost);
  return row(fullCost(phone, cost), control(phone, 'hero', label, { id: hero, look: 'vr-go', disabled: off }));
}

function bond(phone: Phone, hero: string): string {
  // Only the first bond that lists the hero is shown; a hero in none gets nothing.
  const index = BONDS.findIndex(({ heroes: members }) => members.includes(hero));
  return index < 0 ? '' : bondCard(phone, index);
}

/**
 * Lists the five upgrades in display order. The three pieces of equipment share one shape, as
 * their action is also the key of their level in `m` and of their texts in `GEAR`; skill and star
 * need their own texts.
 */
function upgrades(phone: Phone, hero: string): Upgrade[] {
  const { m } = phone;
  const item = (action: 'gear' | 'armor' | 'scanner', cost: Upgrade['cost']): Upgrade => ({
    action,
    icon: action,
    title: label(GEAR[action]),
    level: m[action][hero]!,
    line: desc(GEAR[action]),
    cost,
  });
  // Undefined at the last star, where the line shows the shards held without a target: `12/20`
  // becomes `12`.
  const needed = m.starCosts[hero]?.shards;
  return [
    item('gear', m.gearCosts[hero]),
    item('armor', m.armorCosts[hero]),
    item('scanner', m.scannerCosts[hero]),
    {
      action: 'skill',
      icon: 'bolt',
      title: t('Talent', 'Skill'),
      level: m.skills[hero]!,
      line: t('Renforce le talent de ce héros.', 'Improves this hero’s signature skill.'),
      cost: m.skillCosts[hero],
    },
    {
      action: 'star',
      icon: 'season',
      title: t('Promotion', 'Promotion'),
      level: m.stars[hero]!,
      line: `${t('Fragments', 'Shards')} · ${n(m.shards[hero])}${needed ? `/${n(needed)}` : ''}`,
      cost: m.starCosts[hero],
    },
  ];
}

function upgradePanel(
  phone: Phone,
  hero: string,
  { action, icon: symbol, title, level: rank, line, cost }: Upgrade,
): string {
  // Only equipment can be at rank 0 in the sense of not being worn, so only there does the first
  // step read as equipping.
  const equipment = Object.hasOwn(GEAR, action);
  const label = equipment && !rank ? t('Équiper', 'Equip') : t('Améliorer', 'Upgrade');
  // Shards belong to one hero, so they are compared here with that hero's own count, beside the
  // check of the cost as a whole. A star for 20 shards stays disabled at 15, however rich the
  // player is.
  const off = deployed(phone, hero) || !afford(phone, cost) || (cost?.shards ?? 0) > phone.m.shards[hero]!;
  // Only the star row deals in shards. A hero with shards to spare gets the link to the exchange,
  // any other the button that buys more with tickets.
  const shards = action !== 'star' ? '' : sparing(phone, hero) ? exchangeLink(hero) : focusButton(phone, hero);
  return `<section class="vr-panel he-upgraderow">
    <span class="he-tile">${icon(symbol)}</span>
    <div class="vr-stack">
      ${row(`<h3>${title}</h3>`, `<span>${t('Niv.', 'Lv.')} <b class="vr-level">${rank}</b></span>`)}
      ${tiny(line)}
      ${shards}
      ${
        cost
          ? row(
              fullCost(phone, cost),
              control(phone, action, label, { id: hero, look: '', disabled: off, about: title }),
            )
          : `<p class="vr-good">${t('Maximum atteint', 'Maximum reached')}</p>`
      }
    </div>
  </section>`;
}

/** The active army, and whether the hero belongs to it. */
function membership(phone: Phone, hero: string): string {
  const { squad, formation, formationSize } = phone.m;
  const inside = squad.includes(hero);
  const full = squad.length >= (formationSize || 3);
  const away = occupied(phone, formation);
  let label = t('Ajouter à l’escouade', 'Add to squad');
  if (inside) label = t('Retirer de l’escouade', 'Remove from squad');
  else if (full) label = t('Libère une place', 'Free a slot');
  // The last member cannot leave, so a squad is not emptied here, and nobody can join a full one.
  // While the army is away, neither is possible.
  const off = away || (inside ? squad.length === 1 : full);
  // The hero's own mission is named before the squad's, as the closer reason when both hold.
  const reason = deployed(phone, hero)
    ? ` · ${t('Héros en mission', 'Hero deployed')}`
    : away
      ? ` · ${t('Escouade en mission', 'Squad deployed')}`
      : '';
  return `
    <p><b>${armyName(phone, formation)}</b>${reason}</p>
    <div class="vr-two">
      ${control(phone, 'squad', label, { id: hero, look: 'vr-wide', disabled: off })}
      ${editButton(phone, formation)}
    </div>
  `;
}

function owned(phone: Phone, hero: string): string {
  const { welcomeId } = phone.chosen.heroes;

  // `welcomeId` is set when the recruit button is tapped, but this layout needs a level above 0.
  // The greeting therefore waits until the model shows the hero as owned.
  const greeting = welcomeId === hero;
  return `
    ${greeting ? journeys.welcome(phone, hero, t('Rejoint ton équipe', 'Joined your team')) : ''}
    ${intro(phone, hero)}
    ${laurels.shortcut(phone, hero)}
    ${journeys.shortcut(phone, hero)}
    ${spire.shortcut(phone, hero)}
    ${launch('pgHero', 'rank', t('Évolution de ce héros', 'Hero progression'), '', hero)}
    ${panel(membership(phone, hero))}
    ${panel(levelControl(phone, hero) || `<p class="vr-good">${t('Niveau maximal', 'Maximum level')}</p>`)}
    ${upgrades(phone, hero)
      .map((upgrade) => upgradePanel(phone, hero, upgrade))
      .join('')}
    ${bond(phone, hero)}
  `;
}

/**
 * Offers two separate ways to the hero: direct recruitment at a price, through the same control
 * that later raises levels, and a random draw that may bring someone else.
 */
const unowned = (phone: Phone, hero: string) => `
  ${intro(phone, hero)}
  ${panel(
    `<p>${t(
      'Le QG permet un recrutement direct avec des ressources. Les billets offrent un tirage indépendant.',
      'Headquarters unlocks direct recruitment with resources. Tickets give a separate random draw.',
    )}</p>${levelControl(phone, hero)}`,
  )}
  ${panel(
    row(`<h3>${t('Recrutement aléatoire', 'Random recruitment')}</h3>`, tickets(phone.m.tickets)) +
      recruitButton(phone),
  )}
  ${bond(phone, hero)}
`;

/**
 * Claiming sends the same `hero` order as a paid recruitment. Until the goal is met, the button
 * leads to the place where it can be worked on.
 */
function goalPanel(phone: Phone, hero: string): string {
  const task = earned(phone, hero);
  if (!task) return '';
  return panel(`
    ${title(t('Héros de campagne', 'Campaign hero'), label(task))}
    ${row(t('Progression', 'Progress'), `<b>${n(task.progress)} / ${n(task.goal)}</b>`)}
    <div class="good">${meter(task.progress / task.goal)}</div>
    ${
      claimable(phone, hero)
        ? control(phone, 'hero', t('Recruter gratuitement', 'Claim free hero'), { id: hero })
        : button('goalGo', t('Voir l’objectif', 'Go to objective'), { id: hero, look: 'vr-wide' })
    }
  `);
}

/** The `selectHero` dialog. */
export function heroDetail(phone: Phone): string {
  const { hero } = phone;
  // An id outside the table gives an empty dialog. This has to come first, because the layouts
  // below look up the hero's branch and texts without a check.
  if (!Object.hasOwn(HEROES, hero)) return '';
  if (level(phone, hero)) return owned(phone, hero);
  // A campaign hero's task takes the place of both recruitment panels.
  return earned(phone, hero) ? intro(phone, hero) + goalPanel(phone, hero) + bond(phone, hero) : unowned(phone, hero);
}
