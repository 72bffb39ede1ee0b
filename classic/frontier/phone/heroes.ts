/*
 * Renders the heroes tab, a hero's profile and the recruitment draws as HTML strings. heroesScreen
 * closes over one shell, and its functions read shell.m and state afresh at each call, so a new
 * render shows the current game without any update step. Nothing here changes the game: buttons
 * and controls carry an action name and often a hero or army id. A hero's level decides most
 * paths, with 0 meaning not recruited: it sorts the cards, picks the profile in heroDetail and
 * changes the labels.
 */
import type { Cost, Recruited } from '../engine/records.ts';
import { BONDS, BRANCHES, GEAR, HEROES } from '../engine/vocabulary.ts';
import type { ParagonTask } from '../progression/paragons/rules.ts';
import { own } from './display.ts';
import type { Shell } from './state.ts';

/** The heroes tab, a hero’s profile and the draws. */
export interface HeroesScreen {
  heroes(): string;
  /** The collection with its filters. */
  roster(): string;
  /** The armies as buttons; embedded mode. */
  fieldSquads(): string;
  /** The `selectHero` dialog. */
  heroDetail(): string;
  goalPanel(hero: string): string;
  odds(): string;
  reveal(): string;
  recruitButton(): string;
  drawButtons(): string;
  /** Two tickets for five shards, while the hero needs them. */
  focusButton(hero: string): string;
}

/**
 * Ends both the focus offer and promotion by shards: from here on, spare shards lead to the
 * exchange.
 */
const TOP_STARS = 5;
const FOCUS_TICKETS = 2;
/**
 * Price of the ten draws and the threshold of their button. The ×10 in the label and the wording
 * in odds are written out separately, so they have to change along with it.
 */
const BATCH_TICKETS = 10;
const LEAGUE_STAGES = 30;

/** One drawn hero; no shards for a new one. */
type Draw = Pick<Recruited, 'id' | 'shards'>;

/**
 * One row of the profile's upgrade list. The action is also the name of the order that the row's
 * button sends, and for gear, armor and scanner it is a key of GEAR too.
 */
interface Upgrade {
  action: 'gear' | 'armor' | 'scanner' | 'skill' | 'star';
  icon: string;
  title: string;
  level: number;
  line: string;
  /**
   * Null or undefined means that no further level exists; the row then says so instead of offering
   * a button.
   */
  cost: Cost | null | undefined;
}

export function heroesScreen(shell: Shell): HeroesScreen {
  // These are taken once, when the screen is created. The state object must therefore be changed
  // in place, since a replacement would not be seen here, whereas shell.m is read through the
  // shell each time and may be swapped. The four functions are called without their shell, so they
  // can't depend on "this".
  const { t, n, state, control, button } = shell;

  const ids = Object.keys(HEROES);
  // A hero absent from the record has level 0, which the whole screen treats as not recruited.
  const level = (hero: string) => own(shell.m.heroes, hero) ?? 0;
  const name = (hero: string) => shell.label(own(HEROES, hero));
  const earned = (hero: string) => own<ParagonTask>(shell.m.paragons, hero);
  // Free to claim: not recruited yet, and the task has reached its goal. 30 of 30 qualifies and 29
  // of 30 does not; once the hero has a level the answer is false, even if the task is still
  // listed.
  const claimable = (hero: string) => {
    const task = earned(hero);
    return !level(hero) && !!task && task.progress >= task.goal;
  };
  /** Someone has shards that only the exchange can use. */
  const sparing = (hero: string) => shell.m.stars[hero] === TOP_STARS && shell.m.shards[hero] > 0;

  // The draws.

  const recruitButton = () =>
    control('recruit', `${t('Recruter', 'Recruit')} · ${shell.tickets(1)}`, shell.m.tickets < 1, '', 'vr-wide');

  // The two buttons have their own thresholds: with 9 tickets the single draw works and the batch
  // is disabled.
  const drawButtons = () => {
    const promise = `<small>SSR ${t('garanti', 'guaranteed')}</small>`;
    const ten = control(
      'recruitTen',
      `×10 · ${shell.tickets(BATCH_TICKETS)} ${promise}`,
      shell.m.tickets < BATCH_TICKETS,
      '',
      'vr-wide vr-blue',
    );
    return `<div class="vr-two">${recruitButton()}${ten}</div>`;
  };

  function focusButton(hero: string): string {
    // The next star is taken to need five shards per star already held, so a hero with 2 stars
    // gets the offer up to 9 shards and loses it at 10. At five stars it is gone whatever the
    // shards. The local tickets is the count held, while shell.tickets turns a count into markup.
    const { stars, shards, tickets } = shell.m;
    if (stars[hero] >= TOP_STARS || shards[hero] >= TOP_STARS * stars[hero]) return '';
    const label = `+5 ${t('fragments', 'shards')} · ${shell.tickets(FOCUS_TICKETS)}`;
    return shell.row(shell.tickets(tickets), control('focusShards', label, tickets < FOCUS_TICKETS, hero, 'vr-small'));
  }

  // The tab.

  function activeSquad(): string {
    // A formationSize of zero or none counts as three places, as in membership below; both must
    // use the same fallback, or the card and the add button would disagree on when a squad is
    // full.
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
        // Being away adds a class and no more; the button still carries the army's id to the
        // editor.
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
      ${drawButtons()}
      ${shell.jumpTo('heroExtras', t('Ligue, tours et héritages', 'League, towers and heirlooms'))}
    `;
  }

  // The first three ids have their own test in listed. The rest are compared there with a hero's
  // branch and rarity, so an id added here needs either a test of its own or a matching branch or
  // rarity.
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
    // Keeps a hero with a task whether or not the goal is reached, and also after recruitment if
    // the task is still in the record.
    if (filter === 'earned') return !!earned(hero);
    // Branches and rarities share one set of filter ids, so no branch may be called R, SR or SSR.
    return HEROES[hero].branch === filter || shell.rarity(hero) === filter;
  }

  // Sort key of the collection: free claims first, then recruited heroes, then the others.
  // JavaScript's sort is stable, so heroes of the same group keep their order from HEROES.
  const group = (hero: string) => (claimable(hero) ? 0 : level(hero) ? 1 : 2);

  /** What a card says under the hero's name. */
  function progress(hero: string): string {
    // The level is tested first because a recruited hero may still have a task, and the card
    // should then show stars and level rather than the old goal.
    if (level(hero)) {
      const away = shell.deployed(hero) ? ` · ${t('Mission', 'Away')}` : '';
      return `${shell.stars(hero)}<small>${shell.level(level(hero))}${away}</small>`;
    }
    const task = earned(hero);
    if (!task) return `<small>${t('À recruter', 'Recruit')}</small>`;
    if (claimable(hero)) return `<small class="vr-good">${t('Gratuit', 'Claim free')}</small>`;
    // The goal is not reached at this point, so the meter gets a fraction below 1: 12 of 30 gives
    // 0.4.
    return `<small>${n(task.progress)} / ${n(task.goal)}</small>${shell.meter(task.progress / task.goal)}`;
  }

  function heroCard(hero: string): string {
    const check = shell.m.squad.includes(hero)
      ? ` <i class="vr-check" role="img" aria-label="${t('Dans l’escouade', 'In squad')}">✓</i>`
      : '';
    // A hero ready to be claimed is not marked as missing, although the level is still 0.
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
    // Both counts cover the whole collection and ignore the chosen filter, so the heading stays
    // the same while the cards change.
    const claims = ids.filter(claimable).length;
    const owned = ids.filter((id) => level(id) > 0).length;
    // The filter makes a new array, so sorting it in place leaves the shared ids in their original
    // order.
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

  // The anchor's name must match the one given to shell.jumpTo in overview, which leads down to
  // this block.
  const heroes = () => `<div class="vr-herotab">
    ${shell.pair(overview(), roster())}
    <div data-gd-anchor="heroExtras" class="vr-extras">${extras()}</div>
  </div>`;

  // One hero.

  function intro(hero: string): string {
    const branch = shell.label(BRANCHES[HEROES[hero].branch]);
    // For a branch labelled X, the text "X : strikes first" matches the second mark, and the slice
    // below leaves "strikes first". Without a match the prefix is empty and the slice keeps the
    // whole text.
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
    // No cost means nothing to buy. The empty string matters to owned, which puts the maximum
    // level message in its place.
    const cost = shell.m.heroCosts[hero];
    if (!cost) return '';
    // A hero's level may not pass twice the laboratory's: with a laboratory at 4, a hero at 8 has
    // to wait. Level 0 follows the same rule, so without a laboratory the first recruitment is
    // blocked as well.
    const capped = level(hero) >= 2 * shell.m.buildings.lab;
    let label = level(hero) ? t('Monter de niveau', 'Level up') : t('Recruter ce héros', 'Recruit this hero');
    if (capped) label = t('Améliore le laboratoire', 'Upgrade the laboratory');
    // A deployed hero or a lack of resources disables the button too, but the label changes for
    // the laboratory alone.
    const off = shell.deployed(hero) || capped || !shell.afford(cost);
    return shell.row(shell.req(cost), control('hero', label, off, hero, 'vr-go'));
  }

  function bond(hero: string): string {
    // Finds the first bond that includes the hero; a second one would not be shown. bondCard takes
    // the position in BONDS, not an id.
    const index = BONDS.findIndex(({ heroes: members }) => members.includes(hero));
    return index < 0 ? '' : shell.screens.squads.bondCard(index);
  }

  function upgrades(hero: string): Upgrade[] {
    const { m } = shell;
    // The action's name does four jobs here: order, icon, key of GEAR and field of shell.m that
    // holds the level. Renaming one means renaming them together.
    const item = (action: 'gear' | 'armor' | 'scanner', cost: Upgrade['cost']): Upgrade => ({
      action,
      icon: action,
      title: shell.label(GEAR[action]),
      level: m[action][hero],
      line: shell.desc(GEAR[action]),
      cost,
    });
    // Undefined when no promotion is left; the line then reads "7" instead of "7/15".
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
    // Gear, armor and scanner start at 0 and are first equipped, then upgraded. Talent and
    // promotion are not in GEAR, so they say upgrade at any level.
    const equipment = Object.hasOwn(GEAR, action);
    const label = equipment && !rank ? t('Équiper', 'Equip') : t('Améliorer', 'Upgrade');
    // The hero's shards are checked apart from afford because they are counted per hero. A cost
    // without shards counts as 0 and does not block the button.
    const off = shell.deployed(hero) || !shell.afford(cost) || (cost?.shards ?? 0) > shell.m.shards[hero];
    // The promotion row alone gets this extra: the exchange for a hero with five stars and shards
    // left, otherwise the focus button, which may itself be empty.
    const shards = action !== 'star' ? '' : sparing(hero) ? shell.screens.trade.exchangeLink(hero) : focusButton(hero);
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
    // Membership is tested before fullness, so in a squad of 3 out of 3 a member can still be
    // removed while an outsider is told to free a slot.
    if (inside) label = t('Retirer de l’escouade', 'Remove from squad');
    else if (full) label = t('Libère une place', 'Free a slot');
    // An occupied army can't be changed at all. Otherwise a member can leave unless they are the
    // last one, which keeps the squad from becoming empty, and a newcomer needs a free place.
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
    // The welcome shows for the hero whose id is in state.welcomeId, so it lasts until that field
    // changes elsewhere.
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

  // Offers the two ways to a hero without a task: the direct one, with its price and laboratory
  // limit from levelControl, and the random one, which sends no hero id because the draw can't be
  // aimed.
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
        recruitButton(),
    )}
    ${bond(hero)}
  `;

  // Claiming sends the same "hero" order as a paid recruitment, but no cost is shown or checked.
  // Before the goal is reached, the button leads to the objective instead.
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
    // Guards the lookups in HEROES that follow: an unset or unknown id gives an empty dialog
    // instead of an error.
    if (!Object.hasOwn(HEROES, hero)) return '';
    // Must come before the task test, or a recruited campaign hero whose task is still recorded
    // would keep showing the goal instead of the profile.
    if (level(hero)) return owned(hero);
    return earned(hero) ? intro(hero) + goalPanel(hero) + bond(hero) : unowned(hero);
  }

  // What a draw can bring, and what the last one brought.

  function odds(): string {
    // The chances and amounts are plain text here and are not derived from the constants above, so
    // a change of the rules has to be made in both languages as well. The exchange link appears
    // once at least one hero has five stars and shards left.
    return `
      ${shell.panel(`
        <h2>${t('Recrutement', 'Recruitment')}</h2>
        <p>${t(
          'Un billet gagné en jeu donne un tirage. Un doublon donne cinq fragments. Dix tirages en une fois garantissent au moins un SSR.',
          'One earned ticket buys a draw. Duplicates give five shards. A batch of ten guarantees at least one SSR.',
        )}</p>
        <p class="vr-odds"><b>R 55 %\u3000SR 35 %\u3000SSR 10 %</b></p>
        <p>${t(
          'Ces chances concernent un tirage ordinaire. Les héros à objectif entrent dans le tirage après leur recrutement gratuit.',
          'These are the odds of a regular draw. Objective heroes join the pool after you claim them for free.',
        )}</p>
        <p>${t(
          'Pour viser un héros déjà recruté, ouvre sa fiche. Deux billets donnent cinq fragments quand il en manque pour sa prochaine étoile.',
          'To target an owned hero, open their profile. Two tickets give five shards when you need shards for the next star.',
        )}</p>
        ${drawButtons()}
      `)}
      ${ids.some(sparing) ? shell.screens.trade.exchangeLink() : ''}
      ${button('earnedList', t('Voir les héros à objectif', 'See objective heroes'), 'vr-wide')}
      ${shell.m.lastRecruit ? button('reveal', t('Dernier tirage', 'Last draw'), 'vr-wide') : ''}
    `;
  }

  // Zero shards and no shards both mean a new hero; a duplicate reads, for instance, "+5 shards".
  const summary = ({ shards }: Draw) => (shards ? `+${n(shards)} ${t('fragments', 'shards')}` : t('Nouveau', 'New'));

  /** Ten draws: the best one first, then the rest. */
  function tenDraws(batch: Draw[], top: Draw): string {
    const fresh = batch.filter(({ shards }) => !shards).length;
    // SSR can be written out because reveal picks the top draw among SSR heroes alone.
    const featured = shell.panels.journeys.welcome(top.id, `SSR · ${summary(top)}`);
    // Compares the draws themselves and not their ids: if the same hero came twice, the second
    // draw keeps its card. Ten draws thus give nine cards under the featured one.
    const cards = batch
      .filter((draw) => draw !== top)
      .map((draw) =>
        button(
          'selectHero',
          `${shell.portrait(draw.id)}<b>${name(draw.id)}</b><small>${summary(draw)}</small>`,
          `vr-herocard ${shell.rarity(draw.id)}`,
          false,
          draw.id,
        ),
      );
    return `
      ${shell.title(t('Dix tirages', 'Ten draws'), `${t('Nouveaux héros', 'New heroes')} · ${fresh}`)}
      ${button('selectHero', featured, 'vr-featured', false, top.id)}
      <div class="vr-grid">${cards.join('')}</div>
    `;
  }

  function singleDraw(draw: Draw): string {
    const outcome = draw.shards ? summary(draw) : t('Nouveau héros', 'New hero');
    return `
      ${shell.panels.journeys.welcome(draw.id, `${shell.rarity(draw.id)} · ${outcome}`)}
      ${button('selectHero', t('Voir le héros', 'View hero'), 'vr-wide', false, draw.id)}
    `;
  }

  function reveal(): string {
    const last = shell.m.lastRecruit;
    if (!last) return '';
    // A single draw has no batch, which leaves this list empty.
    const best = last.batch?.filter(({ id }) => shell.rarity(id) === 'SSR') ?? [];
    // A new SSR goes before a duplicate, even one drawn earlier; if all are duplicates, the first
    // is featured. Without any SSR there is no top, and the last draw is shown as a single one.
    const top = best.find(({ shards }) => !shards) ?? best[0];
    return `
      ${last.batch && top ? tenDraws(last.batch, top) : singleDraw(last)}
      ${shell.row(t('Billets restants', 'Tickets left'), shell.tickets(shell.m.tickets))}
      ${drawButtons()}
    `;
  }

  // The functions reach each other through the closure, not through this object, so a caller may
  // take one out and call it alone.
  return {
    heroes,
    roster,
    fieldSquads,
    heroDetail,
    goalPanel,
    odds,
    reveal,
    recruitButton,
    drawButtons,
    focusButton,
  };
}
