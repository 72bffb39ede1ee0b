/*
 * Builds the expeditions screen as one HTML string from the snapshot, with four pages for outings,
 * contracts, research and talents. Each page has its own function, which picks what to show from
 * the economy state and the time of the snapshot. Nothing is stored or changed here: the buttons
 * and forms carry an action name such as `economy.mission` and its data, and a later snapshot
 * brings the result. Where a list in the state is numbered from 0, that number also serves as the
 * id in the action, so the order of those lists matters.
 */
import { FAST_WAIT } from '../../shared/city-numbers.ts';
import { HOUR } from '../../shared/milliseconds.ts';
import { esc, view } from '../kit/markup.ts';
import {
  box,
  choice,
  cover,
  fold,
  form,
  item,
  kick,
  link,
  list,
  note,
  order,
  section,
  submit,
  text,
} from '../kit/pieces.ts';
import { portrait } from '../profile/portrait.ts';
import type { EconomyState, With } from '../snapshot.ts';
import {
  accent,
  banners,
  card,
  column,
  crest,
  dateLine,
  dayStamp,
  done,
  duration,
  pageLink,
  pages,
  progress,
  relic,
  reward,
  sign,
  titled,
} from './markup.ts';
import {
  affinity,
  FAVOUR,
  FEWER,
  PACE_BEHIND,
  PASS_XP,
  routes,
  sources,
  TALENT_RANKS,
  TECH_GOLD,
  TOP_STUDY,
  TOP_SUPPORT,
  TOP_TECH,
} from './tables.ts';

/**
 * Built once when the module loads, as it depends on no state; the outings and contracts pages
 * both end with it.
 */
const shortcuts = [
  '<nav class="rows" aria-label="Raccourcis des expéditions">',
  link('war', 'link next', 'Guerre des Varrows'),
  link('guide', 'link next', 'Guide d’Ise'),
  '</nav>',
].join('');

/** The route that a speciality is good at. */
const favoured = (role: number) => routes[affinity[role] ?? -1];

export function expeditions(s: With<'economy'>): string {
  const e = s.economy;
  // Without a player the purse counts as empty, which disables whatever costs more than 0.
  const gold = s.player?.gold ?? 0;
  const { board, field } = e;
  // Puts a notice on the contracts page once the accepted contract can be cashed in. Choice 0 is a
  // real difficulty, hence the comparison with null. A choice that matches no difficulty gets an
  // infinite goal and so is not ready.
  const contractReady =
    !board.done && board.choice !== null && field.progress >= (board.difficulties[board.choice]?.goal ?? Infinity);
  // True when at least one daily order has reached its goal and is not yet claimed. `claimed`
  // holds positions in `orders`: with goals 3 and 5, activity 5 and claimed [0], the second order
  // still raises the notice.
  const orderReady = board.orders.some(({ goal }, i) => !board.claimed.includes(i) && field.activity >= goal);
  const route = favoured(e.role);
  // The order of the pages matters, because the link to the day's contract in `sorties` names its
  // page by position, 1.
  return [
    `<div class="fit ec" style="${accent(e)}">`,
    cover(
      'slim ec-head',
      view(route?.scene ?? 'dig-site', route?.at),
      portrait(s.profile?.avatar),
      kick(dateLine(s)),
      '<h1>Expéditions</h1>',
      kick(`${s.player?.name} · ${e.roles[e.role]} · Niv. ${field.level}`),
    ),
    pages([
      { name: 'Sorties', icon: 'tarrowen', body: sorties(e, s.now) },
      { name: 'Contrats', icon: 'journal', notice: contractReady || orderReady, body: contracts(e, gold) },
      { name: 'Recherche', icon: 'science', body: research(e, gold, s.now) },
      { name: 'Talents', icon: 'rank', body: leader(e, s.now) },
    ]),
    '</div>',
  ].join('');
}

// Sorties -------------------------------------------------------------------------------------------------------------

function sorties(e: EconomyState, now: number): string {
  const { missions, ready, board, role } = e;
  // One rest holds for all routes, so this single flag disables every departure button. At the
  // very moment `ready` is reached the troop is available again.
  const rests = now < ready;
  const left = duration(ready, now);
  // The favoured route is shown large; before it is open, the first one.
  const best = missions.some(({ id }) => id === affinity[role]) ? affinity[role] : missions[0]?.id;
  // A mission's id is also its index in `routes`, which supplies the picture, and it starts at 0,
  // so id 2 is labelled as outing 3. An id without a route borrows the picture of the first one.
  const cards = missions.map(({ id, name, gold, merit }) => {
    const { scene, at } = routes[id] ?? routes[0]!;
    // The highlighted card gets both the `best` class and the stronger button. The button text is
    // just a departure or a countdown, so its aria-label adds the name of the route.
    return section(
      `route ${id === best ? 'best' : ''}`,
      view(scene, at),
      box(
        'in',
        `<small>${id === affinity[role] ? 'Bonus de spécialité inclus' : `Sortie ${id + 1}`}</small>`,
        `<h3>${esc(name)}</h3>`,
        reward(gold, merit, 1),
      ),
      order('economy.mission', { id }, rests ? `Dans ${left}` : 'Partir', id === best ? 'go' : 'btn', {
        'aria-label': `${name} · ${rests ? 'Repos' : 'Partir'}`,
        disabled: rests,
      }),
    );
  });
  // A finished contract is tested first, so it is reported as finished whatever `choice` still
  // holds.
  const call = board.done ? 'Contrat terminé' : board.choice === null ? 'Choisir un contrat' : 'Suivre le contrat';
  return [
    column(
      box(
        'heading',
        '<h2>Départs</h2>',
        rests ? `<b class="muted">Repos de la troupe · ${left}</b>` : '<b class="gain">Troupe disponible</b>',
      ),
      box('routes', ...cards, nextRoute(missions.length)),
    ),
    column(
      pageLink(1, `${relic(0)}<span>Contrat du jour<b>${esc(board.event.name)}</b><small>${call}</small></span>`),
      fold('gains', 'Gains et temps de repos', 'card', text('', gains(e))),
      shortcuts,
    ),
  ].join('');
}

/**
 * A teaser for the route after those already open. `open` is their number, and as routes count
 * from 0 it is also the index of the next: with 3 open it shows `routes[3]` and asks for HQ level
 * 4. This relies on routes opening in table order.
 */
function nextRoute(open: number): string {
  const next = routes[open];
  // Every route is open, so the grid ends without a teaser.
  if (!next) return '';
  return link(
    'city',
    'route locked',
    `<img alt="" src="/city/hq.png"><small>Prochaine sortie</small><b>${next.name}</b><small>QG niv. ${open + 1} ›</small>`,
  );
}

function gains({ xp, catchup, fastTimers, field }: EconomyState): string {
  // The most pass XP an outing can still bring: none once PASS_XP is reached, PACE_BEHIND while
  // catching up, otherwise 1. The cap is tested first, so catching up does not lift it. A result
  // of 0 drops the phrase about the pass from the sentence.
  const most = xp >= PASS_XP ? 0 : catchup ? PACE_BEHIND : 1;
  const pass = most ? ` et jusqu’à ${most} XP de passe` : '';
  const rest = fastTimers ? `${FAST_WAIT} s` : `${esc(field.minutes)} min`;
  return `Une sortie donne 1 XP de commandement${pass}. Toutes les routes partagent un repos de ${rest}. Les gains en or et en mérite diminuent après ${FEWER.join(' puis ')} sorties par jour. Les montants affichés tiennent compte des bonus.`;
}

// Contracts -----------------------------------------------------------------------------------------------------------

function contracts(e: EconomyState, gold: number): string {
  const { board, field, relics } = e;
  const { event, orders, claimed } = board;
  // The position in `orders` is the id sent to claim the reward and the number looked up in
  // `claimed`. A claimed order shows as received; the others keep a button that stays disabled
  // until activity reaches the goal, the same condition that raises the notice in `expeditions`.
  const tasks = orders.map((entry, i) =>
    section(
      'ec-task',
      `<h3>${esc(entry.name)}</h3>`,
      progress(field.activity, entry.goal, entry.name),
      reward(entry.gold, entry.merit, entry.goal),
      claimed.includes(i)
        ? done('Prime reçue')
        : order('economy.order', { id: i, ...dayStamp(e) }, 'Récupérer', 'btn blue', {
            about: entry.name,
            disabled: field.activity < entry.goal,
          }),
    ),
  );
  // The picture follows the position in the collection, not the name, and repeats after 16: the
  // seventeenth relic has index 16 and shows picture 0 again.
  const found = relics.map((name, i) => item('', relic(i % 16), esc(name)));
  return [
    column(
      card(
        titled(relic(0), esc(event.name)),
        text('', esc(event.story)),
        note(`Relique permanente · ${esc(event.relic)}`),
        contract(e, gold),
        note(
          'Termine et réclame tes primes avant la fin du jour. Les sorties et les actions de guerre comptent. Les primes donnent de l’XP de commandement et font avancer le passe.',
        ),
      ),
    ),
    column(
      card(titled(sign('journal'), 'Ordres du jour'), ...tasks),
      fold(
        'relics',
        `Collection de reliques · ${relics.length}`,
        'card',
        list('ec-relics', found, text('', 'Accomplis un contrat pour obtenir ta première relique.')),
      ),
      shortcuts,
    ),
  ].join('');
}

/**
 * Shows one of three states: finished, under way, or still to be chosen. The order of the checks
 * matters, since a finished contract may still have a choice.
 */
function contract(e: EconomyState, gold: number): string {
  const { board, field } = e;
  if (board.done) return done('Contrat terminé');
  // Tested against null because 0 is the first difficulty. An index outside the list gives
  // undefined, and the tiles for choosing are shown again.
  const chosen = board.choice === null ? undefined : board.difficulties[board.choice];
  if (chosen) {
    return [
      `<h3>${esc(chosen.name)}</h3>`,
      reward(chosen.gold, chosen.merit, chosen.goal),
      progress(field.progress, chosen.goal, 'Contrat'),
      order('economy.finish', { id: board.choice!, ...dayStamp(e) }, 'Recevoir la relique et la prime', 'go', {
        disabled: field.progress < chosen.goal,
      }),
    ].join('');
  }
  // The first difficulty the player can pay gets the prominent button. With 120 gold and costs of
  // 150, 100 and 50 that is index 1. If none is affordable the result is -1, which matches no
  // tile, and all the buttons are disabled.
  const first = board.difficulties.findIndex(({ cost }) => gold >= cost);
  const tiles = board.difficulties.map(({ name, goal, gold: prize, merit, cost }, i) =>
    section(
      'ec-task',
      `<h3>${esc(name)} · ${esc(goal)} actions</h3>`,
      reward(prize, merit, goal),
      order('economy.start', { id: i, ...dayStamp(e) }, `Accepter · ${cost} or`, i === first ? 'go' : 'btn', {
        about: name,
        disabled: gold < cost,
      }),
    ),
  );
  return (
    text(
      '',
      'Choisis une difficulté avant de partir. L’or est prélevé à l’acceptation. Seules les nouvelles actions comptent.',
    ) + tiles.join('')
  );
}

// Research ------------------------------------------------------------------------------------------------------------

function cartography({ projects, fastTimers }: EconomyState): string {
  // Looks the project up by id, so its position in the list is free; without it the card simply
  // lacks this part.
  const tech = projects.find(({ id }) => id === 'tech');
  if (!tech) return '';
  if (tech.level >= TOP_TECH) return done('Niveau maximal');
  // Cost and time stay visible in both cases. A reason in the state takes the place of the button;
  // gold is not compared here.
  return [
    text('', `<b>${esc(tech.cost)} or · ${fastTimers ? `${FAST_WAIT} s` : `${esc(tech.minutes)} min`}</b>`),
    tech.reason
      ? text('ec-gold', esc(tech.reason))
      : order('economy.build', { id: 'tech' }, 'Étudier la cartographie', 'go'),
  ].join('');
}

/**
 * One seasonal study. Below the top rank it needs both enough pass XP and enough gold, and either
 * shortage disables the button. The displayed cost goes along with the order as `price`. `i`
 * merely picks the crest; the order uses the study's own id.
 */
function study(
  e: EconomyState,
  { id, name, rank, required, cost, gold, merit }: Study,
  i: number,
  purse: number,
): string {
  return section(
    'ec-task',
    `<h3>${crest(i + 1)}${esc(name)} · ${esc(rank)}/${TOP_STUDY}</h3>`,
    note(`Par rang · +${esc(gold)} or et +${esc(merit)} mérite avant réduction.`),
    rank >= TOP_STUDY
      ? done('Rang maximal')
      : progress(e.xp, required, 'XP de passe nécessaires') +
          order('economy.study', { id, ...dayStamp(e), price: cost }, `Étudier · ${cost} or`, 'btn', {
            about: name,
            disabled: purse < cost || e.xp < required,
          }),
  );
}
/**
 * Derived from the state, so a change to the studies there reaches `study` without a second
 * definition.
 */
type Study = EconomyState['field']['studies'][number];

function research(e: EconomyState, gold: number, now: number): string {
  const { levels, project, xp, field } = e;
  // Each id serves twice, as the name of the building's picture and as the key of its level.
  const support = sources.map(
    ([id, name]) =>
      `<span><img alt="" src="/city/${id}.png"><b>${name}</b><small>Niv. ${esc(levels[id])}</small></span>`,
  );
  return [
    column(
      card(
        titled(sign('science'), `Cartographie · niv. ${esc(levels.tech)}`),
        text(
          '',
          `Chaque niveau ajoute ${TECH_GOLD} or par sortie. Cette recherche permanente dépend du laboratoire et du QG.`,
        ),
        project && text('', `<b>Recherche en cours · ${duration(project.end, now)}</b>`),
        cartography(e),
      ),
      card(
        titled(sign('season'), 'Recherche saisonnière'),
        text('', `Les bonus expirent à la fin de la saison. Ton passe compte ${esc(xp)} XP.`),
        ...field.studies.map((entry, i) => study(e, entry, i, gold)),
      ),
    ),
    column(
      card(
        titled(sign('base'), 'Soutien de la cité'),
        text(
          '',
          `Les bâtiments améliorent les sorties jusqu’au niveau ${TOP_SUPPORT} de soutien. Les anciens bonus supérieurs restent acquis.`,
        ),
        link('city', 'ec-support', `${support.join('')}<b class="full">Retour aux bâtiments ›</b>`),
      ),
    ),
  ].join('');
}

// Talents -------------------------------------------------------------------------------------------------------------

function leader(e: EconomyState, now: number): string {
  const { field, total, commandXP, rank, role, roles } = e;
  // Splits off the highest threshold so that the sentence can put "et" before it. Both reversals
  // work on copies, and the second restores rising order: 10, 30, 60 becomes last 60 and before
  // [30, 10], which reads "10, 30 et 60".
  const [last, ...before] = TALENT_RANKS.toReversed();
  return [
    column(
      card(
        titled(sign('rank'), `Commandement · niv. ${esc(field.level)}`),
        text('', `${esc(field.title)} · ${esc(total)} sorties`),
        progress(commandXP, field.nextXP, 'XP de commandement'),
      ),
      card(
        titled(crest(3), `Talent · rang ${esc(rank)}`),
        text(
          '',
          `Les rangs se débloquent après ${before.toReversed().join(', ')} et ${last} sorties. Tu peux changer ton talent et ta spécialité toutes les ${e.fastTimers ? `${FAST_WAIT} secondes` : '24 h'}.`,
        ),
        talent(e, now),
      ),
    ),
    column(
      card(
        titled(crest(1), esc(roles[role])),
        text(
          '',
          `Ta spécialité ajoute ${FAVOUR.gold} or et ${FAVOUR.merit} mérite à la sortie associée, avant réduction des gains. Le QG débloque une route par niveau.`,
        ),
        text('ec-gold', favoured(role)?.name ?? ''),
        speciality(e, now),
      ),
      banners(e),
    ),
  ].join('');
}

/**
 * Stands in for the form while a change is locked, for talent and speciality alike.
 */
const wait = (at: number, now: number): string => note(`Changement dans ${duration(at, now, HOUR)}`);

/** All but the one that is chosen, by number. */
const others = (names: readonly string[], chosen: number | undefined): Record<string, string> =>
  Object.fromEntries(names.map((name, i) => [i, name] as const).filter(([i]) => i !== chosen));

function talent({ talents, talent: chosen, talentAt, rank }: EconomyState, now: number): string {
  // Talent 0 is valid, so only undefined means that none is chosen yet.
  const own = chosen === undefined ? '' : text('ec-gold', esc(talents[chosen]));
  // Below rank 1 there is nothing to choose, so neither the form nor a waiting time appears.
  if (rank < 1) return own;
  if (now < talentAt) return own + wait(talentAt, now);
  // `others` drops the current talent but keeps the original numbers as keys: with talent 1 of
  // three chosen, the options are 0 and 2. Renumbering them would send the wrong id.
  return (
    own + form('economy.talent', 'fields', choice('Talent', 'id', others(talents, chosen)), submit('Choisir ce talent'))
  );
}

function speciality({ roles, role, switchAt }: EconomyState, now: number): string {
  // Just the waiting time is needed here, because `leader` already prints the current speciality
  // and its route above.
  if (now < switchAt) return wait(switchAt, now);
  // Names are joined with their routes before the current one is filtered out, while the index is
  // still the number of the role.
  const names = roles.map((name, i) => `${name} · ${favoured(i)?.name ?? ''}`);
  return form(
    'economy.role',
    'fields',
    choice('Spécialité', 'id', others(names, role)),
    submit('Changer de spécialité'),
  );
}
