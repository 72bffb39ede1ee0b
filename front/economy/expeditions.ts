import { esc } from '../kit/markup.ts';
import { portrait } from '../profile/portrait.ts';
import type { EconomyState, StateSnapshot } from '../snapshot.ts';
import {
  accent,
  act,
  banners,
  check,
  crest,
  dateLine,
  dayStamp,
  disabledUnless,
  duration,
  HOUR,
  options,
  pageLink,
  pages,
  progress,
  relic,
  reward,
  sign,
  view,
} from './markup.ts';
import {
  affinity,
  FAVOUR,
  FEWER,
  PASS_XP,
  routes,
  sources,
  TALENT_RANKS,
  TOP_STUDY,
  TOP_SUPPORT,
  TOP_TECH,
} from './tables.ts';

const shortcuts =
  '<nav class="rows" aria-label="Raccourcis des expéditions"><a class="link next" href="#war">Guerre des Varrows</a><a class="link next" href="#guide">Guide d’Ise</a></nav>';

/** The route that a speciality is good at. */
const favoured = (role: number) => routes[affinity[role] ?? -1];

export function expeditions(s: StateSnapshot): string {
  const e = s.economy!;
  const gold = s.player?.gold ?? 0;
  const { board, field } = e;
  const contractReady =
    !board.done && board.choice !== null && field.progress >= (board.difficulties[board.choice]?.goal ?? Infinity);
  const orderReady = board.orders.some(({ goal }, i) => !board.claimed.includes(i) && field.activity >= goal);
  const head = `<section class="cover slim ec-head">${view(favoured(e.role)?.scene ?? 'dig-site', favoured(e.role)?.at)}<div class="say">${portrait(s.profile?.avatar)}<span class="kick">${dateLine(s)}</span><h1>Expéditions</h1><span class="kick">${esc(s.player?.name)} · ${esc(e.roles[e.role])} · Niv. ${esc(field.level)}</span></div></section>`;
  return `<div class="fit ec" style="${accent(e)}">${head}${pages([
    { name: 'Sorties', icon: 'tarrowen', body: sorties(e, s.now) },
    { name: 'Contrats', icon: 'journal', notice: contractReady || orderReady, body: contracts(e, gold) },
    { name: 'Recherche', icon: 'science', body: research(e, gold, s.now) },
    { name: 'Talents', icon: 'rank', body: leader(e, s.now) },
  ])}</div>`;
}

// Sorties -------------------------------------------------------------------------------------------------------------

function sorties(e: EconomyState, now: number): string {
  const { missions, ready, board, role } = e;
  const rests = now < ready;
  const left = duration(ready, now);
  // The favoured route is shown large; before it is open, the first one.
  const best = missions.some(({ id }) => id === affinity[role]) ? affinity[role] : missions[0]?.id;
  const cards = missions.map(({ id, name, gold, merit }) => {
    const label = rests ? `Dans ${left}` : 'Partir';
    const named = `aria-label="${esc(name)} · ${rests ? 'Repos' : 'Partir'}" ${disabledUnless(!rests)}`;
    const tag = id === affinity[role] ? 'Bonus de spécialité inclus' : `Sortie ${id + 1}`;
    const { scene, at } = routes[id] ?? routes[0]!;
    return `<section class="route ${id === best ? 'best' : ''}">${view(scene, at)}<div class="in"><small>${tag}</small><h3>${esc(name)}</h3>${reward(gold, merit, 1)}</div>${act('mission', id, label, named, id === best ? 'go' : 'btn')}</section>`;
  });
  const next = routes[missions.length];
  if (next) {
    cards.push(
      `<a class="route locked" href="#city"><img alt="" src="/city/hq.png"><small>Prochaine sortie</small><b>${next.name}</b><small>QG niv. ${missions.length + 1} ›</small></a>`,
    );
  }
  const call = board.done ? 'Contrat terminé' : board.choice === null ? 'Choisir un contrat' : 'Suivre le contrat';
  return `<div class="heading"><h2>Départs</h2><b class="${rests ? 'muted' : 'gain'}">${rests ? `Repos de la troupe · ${left}` : 'Troupe disponible'}</b></div>
<div class="routes">${cards.join('')}</div>
${pageLink(1, `${relic(0)}<span>Contrat du jour<b>${esc(board.event.name)}</b><small>${call} ›</small></span>`)}
<details class="card" data-disclosure="gains"><summary>Gains et temps de repos</summary><p>${gains(e)}</p></details>
${shortcuts}`;
}

function gains({ xp, catchup, fastTimers, field }: EconomyState): string {
  const most = xp >= PASS_XP ? 0 : catchup ? 2 : 1;
  const pass = most ? ` et jusqu’à ${most} XP de passe` : '';
  const rest = fastTimers ? '2 s' : `${esc(field.minutes)} min`;
  return `Une sortie donne 1 XP de commandement${pass}. Toutes les routes partagent un repos de ${rest}. Les gains en or et en mérite diminuent après ${FEWER.join(' puis ')} sorties par jour. Les montants affichés tiennent compte des bonus.`;
}

// Contracts -----------------------------------------------------------------------------------------------------------

function contracts(e: EconomyState, gold: number): string {
  const { board, field, relics } = e;
  const { event, orders, claimed } = board;
  const tasks = orders.map((order, i) => {
    const state = claimed.includes(i)
      ? check('Prime reçue')
      : act(
          'order',
          i,
          'Récupérer',
          `${dayStamp(e)} aria-label="Récupérer · ${esc(order.name)}" ${disabledUnless(field.activity >= order.goal)}`,
          'btn blue',
        );
    return `<section class="ec-task"><h3>${esc(order.name)}</h3>${progress(field.activity, order.goal, order.name)}${reward(order.gold, order.merit, order.goal)}${state}</section>`;
  });
  const found = relics.length
    ? `<ul class="ec-relics">${relics.map((name, i) => `<li>${relic(i % 16)}${esc(name)}</li>`).join('')}</ul>`
    : '<p>Accomplis un contrat pour obtenir ta première relique.</p>';
  return `<section class="card"><h2>${relic(0)}${esc(event.name)}</h2><p>${esc(event.story)}</p><p class="muted">Relique permanente · ${esc(event.relic)}</p>${contract(e, gold)}<p class="muted">Termine et réclame tes primes avant la fin du jour. Les sorties et les actions de guerre comptent. Les primes donnent de l’XP de commandement et font avancer le passe.</p></section>
<section class="card"><h2>${sign('journal')}Ordres du jour</h2>${tasks.join('')}</section>
<details class="card" data-disclosure="relics"><summary>Collection de reliques · ${relics.length}</summary>${found}</details>${shortcuts}`;
}

function contract(e: EconomyState, gold: number): string {
  const { board, field } = e;
  if (board.done) return check('Contrat terminé');
  const chosen = board.choice === null ? undefined : board.difficulties[board.choice];
  if (chosen) {
    const finish = `${dayStamp(e)} ${disabledUnless(field.progress >= chosen.goal)}`;
    return `<h3>${esc(chosen.name)}</h3>${reward(chosen.gold, chosen.merit, chosen.goal)}${progress(field.progress, chosen.goal, 'Contrat')}${act('finish', board.choice, 'Recevoir la relique et la prime', finish, 'go')}`;
  }
  const first = board.difficulties.findIndex(({ cost }) => gold >= cost);
  const tiles = board.difficulties.map(
    ({ name, goal, gold: prize, merit, cost }, i) =>
      `<section class="ec-task"><h3>${esc(name)} · ${esc(goal)} actions</h3>${reward(prize, merit, goal)}${act('start', i, `Accepter · ${cost} or`, `${dayStamp(e)} ${disabledUnless(gold >= cost)}`, i === first ? 'go' : 'btn')}</section>`,
  );
  return `<p>Choisis une difficulté avant de partir. L’or est prélevé à l’acceptation. Seules les nouvelles actions comptent.</p>${tiles.join('')}`;
}

// Research ------------------------------------------------------------------------------------------------------------

function cartography({ projects, fastTimers }: EconomyState): string {
  const tech = projects.find(({ id }) => id === 'tech');
  if (!tech) return '';
  if (tech.level >= TOP_TECH) return check('Niveau maximal');
  const price = `<p><b>${esc(tech.cost)} or · ${fastTimers ? '2 s' : `${esc(tech.minutes)} min`}</b></p>`;
  return (
    price +
    (tech.reason
      ? `<p class="ec-gold">${esc(tech.reason)}</p>`
      : act('build', 'tech', 'Étudier la cartographie', '', 'go'))
  );
}

function research(e: EconomyState, gold: number, now: number): string {
  const { levels, project, xp, field } = e;
  const running = project ? `<p><b>Recherche en cours · ${duration(project.end, now)}</b></p>` : '';
  const studies = field.studies.map((study, i) => {
    const { id, name, rank, required, cost } = study;
    const possible = gold >= cost && xp >= required;
    const next =
      rank >= TOP_STUDY
        ? check('Rang maximal')
        : `${progress(xp, required, 'XP de passe nécessaires')}${act('study', id, `Étudier · ${cost} or`, `${dayStamp(e)} data-price="${esc(cost)}" aria-label="${esc(name)} · Étudier · ${esc(cost)} or" ${disabledUnless(possible)}`)}`;
    return `<section class="ec-task"><h3>${crest(i + 1)}${esc(name)} · ${esc(rank)}/${TOP_STUDY}</h3><p class="muted">Par rang · +${esc(study.gold)} or et +${esc(study.merit)} mérite avant réduction.</p>${next}</section>`;
  });
  const support = sources.map(
    ([id, name]) =>
      `<span><img alt="" src="/city/${id}.png"><b>${name}</b><small>Niv. ${esc(levels[id])}</small></span>`,
  );
  return `<section class="card"><h2>${sign('science')}Cartographie · niv. ${esc(levels.tech)}</h2><p>Chaque niveau ajoute 1 or par sortie. Cette recherche permanente dépend du laboratoire et du QG.</p>${running}${cartography(e)}</section>
<section class="card"><h2>${sign('season')}Recherche saisonnière</h2><p>Les bonus expirent à la fin de la saison. Ton passe compte ${esc(xp)} XP.</p>${studies.join('')}</section>
<section class="card"><h2>${sign('base')}Soutien de la cité</h2><p>Les bâtiments améliorent les sorties jusqu’au niveau ${TOP_SUPPORT} de soutien. Les anciens bonus supérieurs restent acquis.</p><a class="ec-support" href="#city">${support.join('')}<b class="full">Retour aux bâtiments ›</b></a></section>`;
}

// Talents -------------------------------------------------------------------------------------------------------------

function leader(e: EconomyState, now: number): string {
  const { field, total, commandXP, rank, talents, talent, talentAt, roles, role, switchAt, fastTimers } = e;
  const wait = (at: number): string => `<p class="muted">Changement dans ${duration(at, now, HOUR)}</p>`;
  const form = (verb: string, label: string, choices: (readonly [number, string])[], button: string): string =>
    `<form class="fields" data-action="economy.${verb}"><label>${label}<select name="id">${options(choices)}</select></label><button class="btn">${button}</button></form>`;
  const others = talents.map((name, i) => [i, name] as const).filter(([i]) => i !== talent);
  const chosen = talent === undefined ? '' : `<p class="ec-gold">${esc(talents[talent])}</p>`;
  const talentForm =
    rank < 1 ? '' : now < talentAt ? wait(talentAt) : form('talent', 'Talent', others, 'Choisir ce talent');
  const route = (index: number): string => favoured(index)?.name ?? '';
  const specialities = roles.map((name, i) => [i, `${name} · ${route(i)}`] as const).filter(([i]) => i !== role);
  const roleForm = now < switchAt ? wait(switchAt) : form('role', 'Spécialité', specialities, 'Changer de spécialité');
  const [last, ...before] = TALENT_RANKS.toReversed();
  return `<section class="card"><h2>${sign('rank')}Commandement · niv. ${esc(field.level)}</h2><p>${esc(field.title)} · ${esc(total)} sorties</p>${progress(commandXP, field.nextXP, 'XP de commandement')}</section>
<section class="card"><h2>${crest(3)}Talent · rang ${esc(rank)}</h2><p>Les rangs se débloquent après ${before.toReversed().join(', ')} et ${last} sorties. Tu peux changer ton talent et ta spécialité toutes les ${fastTimers ? '2 secondes' : '24 h'}.</p>${chosen}${talentForm}</section>
<section class="card"><h2>${crest(1)}${esc(roles[role])}</h2><p>Ta spécialité ajoute ${FAVOUR.gold} or et ${FAVOUR.merit} mérite à la sortie associée, avant réduction des gains. Le QG débloque une route par niveau.</p><p class="ec-gold">${route(role)}</p>${roleForm}</section>${banners(e)}`;
}
