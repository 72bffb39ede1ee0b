import type { Cost } from '../../ground/records.ts';
import { BONDS, BRANCHES, GEAR, HEROES } from '../../ground/vocabulary.ts';
import type { ParagonTask } from '../../progression/paragons/rules.ts';
import { own } from '../kit/display.ts';
import { drawsScreen, type DrawsScreen, sparing } from './draws.ts';
import type { Shell } from '../kit/state.ts';

/** The heroes tab and a hero’s profile. */
export interface HeroesScreen extends DrawsScreen {
  heroes(): string;
  /** The collection with its filters. */
  roster(): string;
  /** The armies as buttons; embedded mode. */
  fieldSquads(): string;
  /** The `selectHero` dialog. */
  heroDetail(): string;
  goalPanel(hero: string): string;
  /** Two tickets for five shards, while the hero needs them. */
  focusButton(hero: string): string;
}

const FOCUS_TICKETS = 2;
const LEAGUE_STAGES = 30;

interface Upgrade {
  action: 'gear' | 'armor' | 'scanner' | 'skill' | 'star';
  icon: string;
  title: string;
  level: number;
  line: string;
  cost: Cost | null | undefined;
}

export function heroesScreen(shell: Shell): HeroesScreen {
  const { t, n, state, control, button } = shell;

  const draws = drawsScreen(shell);
  const ids = Object.keys(HEROES);
  const level = (hero: string) => own(shell.m.heroes, hero) ?? 0;
  const name = (hero: string) => shell.label(own(HEROES, hero));
  const earned = (hero: string) => own<ParagonTask>(shell.m.paragons, hero);
  const claimable = (hero: string) => {
    const task = earned(hero);
    return !level(hero) && !!task && task.progress >= task.goal;
  };

  function focusButton(hero: string): string {
    const { starCosts, shards, tickets } = shell.m;
    if (shards[hero] >= (starCosts[hero]?.shards ?? 0)) return '';
    const label = `+5 ${t('fragments', 'shards')} · ${shell.tickets(FOCUS_TICKETS)}`;
    return shell.row(shell.tickets(tickets), control('focusShards', label, tickets < FOCUS_TICKETS, hero, 'vr-small'));
  }

  // The tab.

  function activeSquad(): string {
    const { formation, squad, formationSize } = shell.m;
    const { faces, synergy } = shell.screens.squads;
    const label = `${faces(squad)}
      <span class="vr-flex"><b>${shell.armyName(formation)} · ${squad.length}/${formationSize || 3}</b>
      ${synergy(squad)}<span class="vr-lead">${t('Composer mon équipe', 'Edit my squad')} ›</span></span>`;
    return button('editTeam', label, 'vr-squadcard', false, formation);
  }

  const fieldSquads = () =>
    shell.m.armies
      .map((army) => {
        const away = army.blocked || shell.occupied(army.army);
        const label = `${shell.screens.squads.faces(army.squad)}
          <span class="vr-flex"><b>${shell.armyName(army.army)} ›</b><small>${shell.teamStatus(army)}</small></span>`;
        return button('editTeam', label, `vr-squadcard${away ? ' away' : ''}`, false, army.army);
      })
      .join('');

  function overview(): string {
    return `
      ${shell.row(
        `<h2>${t('Héros', 'Heroes')}</h2>`,
        button('odds', `${shell.tickets(shell.m.tickets)} · ${t('Tirages', 'Draws')} ›`),
      )}
      ${shell.embedded ? fieldSquads() : activeSquad()}
      <div class="vr-three">
        ${button('army', t('Armées', 'Squads'))}
        ${button('bonds', t('Liens', 'Bonds'))}
        ${button('pgHeroes', t('Évolution', 'Upgrades'))}
      </div>
      ${draws.drawButtons()}
      ${shell.jumpTo('heroExtras', t('Ligue, tours et héritages', 'League, towers and heirlooms'))}
    `;
  }

  const filters = (): [filter: string, name: string][] => [
    ['all', t('Tous', 'All')],
    ['owned', t('Recrutés', 'Owned')],
    ['earned', t('Objectifs', 'Goals')],
    ['SSR', 'SSR'],
    ['SR', 'SR'],
    ['R', 'R'],
    ...Object.entries(BRANCHES).map(([id, branch]): [string, string] => [id, shell.label(branch)]),
  ];

  function listed(hero: string): boolean {
    const { filter } = state;
    if (filter === 'all') return true;
    if (filter === 'owned') return level(hero) > 0;
    if (filter === 'earned') return !!earned(hero);
    return HEROES[hero].branch === filter || shell.rarity(hero) === filter;
  }

  const group = (hero: string) => (claimable(hero) ? 0 : level(hero) ? 1 : 2);

  /** What a card says under the hero's name. */
  function progress(hero: string): string {
    if (level(hero)) {
      const away = shell.deployed(hero) ? ` · ${t('Mission', 'Away')}` : '';
      return `${shell.stars(hero)}<small>${shell.level(level(hero))}${away}</small>`;
    }
    const task = earned(hero);
    if (!task) return `<small>${t('À recruter', 'Recruit')}</small>`;
    if (claimable(hero)) return `<small class="vr-good">${t('Gratuit', 'Claim free')}</small>`;
    return `<small>${n(task.progress)} / ${n(task.goal)}</small>${shell.meter(task.progress / task.goal)}`;
  }

  function heroCard(hero: string): string {
    const check = shell.m.squad.includes(hero)
      ? ` <i class="vr-check" role="img" aria-label="${t('Dans l’escouade', 'In squad')}">✓</i>`
      : '';
    const classes = `vr-herocard ${shell.rarity(hero)}${level(hero) || claimable(hero) ? '' : ' missing'}`;
    return button(
      'selectHero',
      `${shell.portrait(hero)}<b>${name(hero)}${check}</b>${progress(hero)}`,
      classes,
      false,
      hero,
    );
  }

  function roster(): string {
    const claims = ids.filter(claimable).length;
    const owned = ids.filter((id) => level(id) > 0).length;
    const cards = ids.filter(listed).sort((a, b) => group(a) - group(b));
    const pills = filters().map(([id, text]) =>
      button('filter', text, '', false, id, `aria-pressed="${id === state.filter}"`),
    );
    return `
      ${shell.row(
        `<h3>${t('Collection', 'Collection')} · ${owned} / ${ids.length}</h3>`,
        claims ? button('earnedList', `${t('Gratuits', 'Claim free')} ${shell.countBadge(claims)}`) : '',
      )}
      <div class="vr-filters">${pills.join('')}</div>
      <div class="vr-grid">${cards.map(heroCard).join('')}</div>
    `;
  }

  function extras(): string {
    const { panels } = shell;
    return shell.shortcuts(`
      ${panels.laurels.link()}
      ${shell.go('lgHome', `${t('Ligue des héros', 'Hero league')} · ${n(shell.m.league.cleared)} / ${LEAGUE_STAGES}`)}
      ${shell.go('spHome', `${t('Tours des lignées', 'Lineage towers')} · ${panels.spire.progress()}`)}
      ${shell.go('spItems', t('Héritages', 'Heirlooms'))}
      ${panels.journeys.galleryLink()}
    `);
  }

  const heroes = () => `<div class="vr-herotab">
    ${shell.pair(overview(), roster())}
    <div data-gd-anchor="heroExtras" class="vr-extras">${extras()}</div>
  </div>`;

  // One hero.

  function intro(hero: string): string {
    const branch = shell.label(BRANCHES[HEROES[hero].branch]);
    const text = shell.desc(HEROES[hero]);
    // Some descriptions begin with the branch, which stands there already.
    const prefix = [' · ', ' : ', ': '].map((mark) => branch + mark).find((start) => text.startsWith(start)) ?? '';
    const owned = level(hero) ? shell.level(level(hero)) : t('À recruter', 'Recruit');
    return `<div class="vr-intro ${shell.rarity(hero)}">
      ${shell.portrait(hero)}
      <div>${shell.title(owned, name(hero))}${shell.stars(hero)}
        <p><b>${branch}</b> ${text.slice(prefix.length)}</p>
      </div>
    </div>`;
  }

  /** Recruits or raises the hero; nothing at the last level or while a campaign hero's task is open. */
  function levelControl(hero: string): string {
    const cost = shell.m.heroCosts[hero];
    if (!cost) return '';
    const capped = level(hero) >= 2 * shell.m.buildings.lab;
    let label = level(hero) ? t('Monter de niveau', 'Level up') : t('Recruter ce héros', 'Recruit this hero');
    if (capped) label = t('Améliore le laboratoire', 'Upgrade the laboratory');
    const off = shell.deployed(hero) || capped || !shell.afford(cost);
    return shell.row(shell.req(cost), control('hero', label, off, hero, 'vr-go'));
  }

  function bond(hero: string): string {
    const index = BONDS.findIndex(({ heroes: members }) => members.includes(hero));
    return index < 0 ? '' : shell.screens.squads.bondCard(index);
  }

  function upgrades(hero: string): Upgrade[] {
    const { m } = shell;
    const item = (action: 'gear' | 'armor' | 'scanner', cost: Upgrade['cost']): Upgrade => ({
      action,
      icon: action,
      title: shell.label(GEAR[action]),
      level: m[action][hero],
      line: shell.desc(GEAR[action]),
      cost,
    });
    const needed = m.starCosts[hero]?.shards;
    return [
      item('gear', m.gearCosts[hero]),
      item('armor', m.armorCosts[hero]),
      item('scanner', m.scannerCosts[hero]),
      {
        action: 'skill',
        icon: 'bolt',
        title: t('Talent', 'Skill'),
        level: m.skills[hero],
        line: t('Renforce le talent de ce héros.', 'Improves this hero’s signature skill.'),
        cost: m.skillCosts[hero],
      },
      {
        action: 'star',
        icon: 'season',
        title: t('Promotion', 'Promotion'),
        level: m.stars[hero],
        line: `${t('Fragments', 'Shards')} · ${n(m.shards[hero])}${needed ? `/${n(needed)}` : ''}`,
        cost: m.starCosts[hero],
      },
    ];
  }

  function upgradePanel(hero: string, { action, icon, title, level: rank, line, cost }: Upgrade): string {
    const equipment = Object.hasOwn(GEAR, action);
    const label = equipment && !rank ? t('Équiper', 'Equip') : t('Améliorer', 'Upgrade');
    const off = shell.deployed(hero) || !shell.afford(cost) || (cost?.shards ?? 0) > shell.m.shards[hero];
    const shards =
      action !== 'star' ? '' : sparing(shell, hero) ? shell.screens.trade.exchangeLink(hero) : focusButton(hero);
    return `<section class="vr-panel vr-upgraderow">
      <span class="vr-tile">${shell.icon(icon)}</span>
      <div class="vr-stack">
        ${shell.row(`<h3>${title}</h3>`, `<span>${t('Niv.', 'Lv.')} <b class="vr-level">${rank}</b></span>`)}
        ${shell.tiny(line)}
        ${shards}
        ${
          cost
            ? shell.row(shell.req(cost), control(action, label, off, hero, ''))
            : `<p class="vr-good">${t('Maximum atteint', 'Maximum reached')}</p>`
        }
      </div>
    </section>`;
  }

  /** The active army, and whether the hero belongs to it. */
  function membership(hero: string): string {
    const { squad, formation, formationSize } = shell.m;
    const inside = squad.includes(hero);
    const full = squad.length >= (formationSize || 3);
    const away = shell.occupied(formation);
    let label = t('Ajouter à l’escouade', 'Add to squad');
    if (inside) label = t('Retirer de l’escouade', 'Remove from squad');
    else if (full) label = t('Libère une place', 'Free a slot');
    const off = away || (inside ? squad.length === 1 : full);
    const deployed = shell.deployed(hero) ? ` · ${t('Héros en mission', 'Hero deployed')}` : '';
    return `
      <p><b>${shell.armyName(formation)}</b>${deployed}</p>
      <div class="vr-two">
        ${control('squad', label, off, hero, 'vr-wide')}
        ${shell.screens.squads.editButton(formation)}
      </div>
    `;
  }

  function owned(hero: string): string {
    const { panels } = shell;
    const greeting = state.welcomeId === hero;
    return `
      ${greeting ? panels.journeys.welcome(hero, t('Rejoint ton équipe', 'Joined your team')) : ''}
      ${intro(hero)}
      ${panels.laurels.shortcut(hero)}
      ${panels.journeys.shortcut(hero)}
      ${panels.spire.shortcut(hero)}
      ${shell.launch('pgHero', 'rank', t('Évolution de ce héros', 'Hero progression'), '', hero)}
      ${shell.panel(membership(hero))}
      ${shell.panel(levelControl(hero) || `<p class="vr-good">${t('Niveau maximal', 'Maximum level')}</p>`)}
      ${upgrades(hero)
        .map((upgrade) => upgradePanel(hero, upgrade))
        .join('')}
      ${bond(hero)}
    `;
  }

  const unowned = (hero: string) => `
    ${intro(hero)}
    ${shell.panel(
      `<p>${t(
        'Le QG permet un recrutement direct avec des ressources. Les billets offrent un tirage indépendant.',
        'Headquarters unlocks direct recruitment with resources. Tickets give a separate random draw.',
      )}</p>${levelControl(hero)}`,
    )}
    ${shell.panel(
      shell.row(`<h3>${t('Recrutement aléatoire', 'Random recruitment')}</h3>`, shell.tickets(shell.m.tickets)) +
        draws.recruitButton(),
    )}
    ${bond(hero)}
  `;

  function goalPanel(hero: string): string {
    const task = earned(hero);
    if (!task) return '';
    return shell.panel(`
      ${shell.title(t('Héros de campagne', 'Campaign hero'), shell.label(task))}
      ${shell.row(t('Progression', 'Progress'), `<b>${n(task.progress)} / ${n(task.goal)}</b>`)}
      <div class="good">${shell.meter(task.progress / task.goal)}</div>
      ${
        claimable(hero)
          ? control('hero', t('Recruter gratuitement', 'Claim free hero'), false, hero)
          : button('goalGo', t('Voir l’objectif', 'Go to objective'), 'vr-wide', false, hero)
      }
    `);
  }

  function heroDetail(): string {
    const { hero } = state;
    if (!Object.hasOwn(HEROES, hero)) return '';
    if (level(hero)) return owned(hero);
    return earned(hero) ? intro(hero) + goalPanel(hero) + bond(hero) : unowned(hero);
  }

  return {
    heroes,
    roster,
    fieldSquads,
    heroDetail,
    goalPanel,
    ...draws,
    focusButton,
  };
}
