/** What happened since the last visit, and the next useful step. */
import { amount, esc, icon, longDate, picture, scene } from '../kit/markup.ts';
import type { StateSnapshot } from '../snapshot.ts';
import { DAYS, SATURDAY } from '../war/tables.ts';
import { type Recommendation, recommend } from './rules.ts';

/** The signed change since the baseline; `rising` says whether more is good. */
function change(value: number, before: number | undefined, rising = true): string {
  if (before === undefined || amount(value) === amount(before)) return '';
  const d = value - before;
  return ` <span class="${d > 0 === rising ? 'gain' : 'loss'}">(${d > 0 ? '+' : ''}${amount(d)})</span>`;
}

const stat = (label: string, value: number, before?: number, rising = true): string =>
  `<div><dt>${esc(label)}</dt><dd>${amount(value)}${change(value, before, rising)}</dd></div>`;
const stats = (...rows: string[]): string => `<dl class="stats">${rows.join('')}</dl>`;

const amounts = (rows: { amount: number; kind: string }[]): string =>
  rows.length ? rows.map((row) => `${amount(row.amount)} ${esc(row.kind)}`).join(' · ') : 'Aucun';

const link = (href: string, text: string): string => `<a class="link next" href="#${href}">${text}</a>`;
const card = (key: string, title: string, body: string, classes = ''): string =>
  `<section class="${classes}"><h2>${icon(key)}${title}</h2>${body}</section>`;

const SCENES: Record<Recommendation['tab'], [sheet: string, cell: number, up: number]> = {
  map: ['signals', 2, 22],
  war: ['signals', 3, 27],
  alliance: ['journal', 5, 22],
  city: ['signals', 4, 16],
};

function cover(s: StateSnapshot): string {
  const { season, week, day, self } = s.war!;
  const next = recommend(s);
  const wolf = next.target === 'defense' ? picture('titans', 3, 1, 1, 'wolf') : '';
  const title = s.brief!.pending ? `Bon retour, ${esc(s.user)}` : 'Bilan de commandement';
  return `<section class="cover" style="--h:126px">${scene(...SCENES[next.tab], wolf)}<div class="say"><span class="kick">${esc(self.name)} · S${esc(season)} · Semaine ${esc(week)} · ${DAYS[day - 1]}</span><h1>${title}</h1><p>${esc(next.why)}</p><a class="go next" href="#${next.tab}" data-objective="${esc(next.target ?? '')}">${icon(next.tab)}<b>${esc(next.title)}</b></a></div></section>`;
}

const objective = (target: string, text: string): string =>
  `<a class="link next" href="#map" data-objective="${esc(target)}"><span>${text}</span></a>`;

/** The common defence of the frontier, and the provisions that it has opened. */
function frontierSummary({ world, now }: Pick<StateSnapshot, 'world' | 'now'>): string {
  const defence = world?.frontier;
  if (!defence) return '';
  const { sector, done, progress, defenders, mine, hunt, previous } = defence;
  const state = done ? 'Défense commune réussie' : progress ? 'Une première victoire' : 'Le loup approche';
  const story = mine
    ? `Ta victoire a aidé à ouvrir les pistes. Gain personnel de ${amount(hunt?.gold ?? 0)} or, primes comprises.`
    : done
      ? 'Le dépôt et les pistes profitent à tous pendant 24 h.'
      : progress
        ? 'Une deuxième victoire par une autre personne prolonge les pistes et le dépôt à 24 h.'
        : 'Une victoire ouvre des pistes rapides et un dépôt pour tout le monde.';
  const depots = (world.depots ?? [])
    .filter(({ until }) => until > now)
    .map((depot) => {
      const share = depot.mine ? 'part reçue' : depot.can ? 'provisions disponibles' : 'ouvrir la cité pour récolter';
      return objective(
        `depot-${depot.sector}`,
        `Dépôt ${esc(depot.sector)} · ${share}<small>Fermeture le ${longDate(depot.until)} dans le monde.</small>`,
      );
    });
  const wins = previous?.progress ?? 0;
  const last = previous
    ? `<small class="muted">Défense précédente · secteur ${esc(previous.sector)}, ${wins ? `${amount(wins)} victoire${wins > 1 ? 's' : ''}` : 'le loup est passé sans perte de terre'}.</small>`
    : '';
  return `<section class="card news">${icon('map')}<div><h2>Frontière · secteur ${esc(sector)}</h2><b class="big">${state}</b>${defenders.length ? `<p class="muted">${defenders.map(esc).join(' · ')}</p>` : ''}</div><p>${story}</p>${objective('defense', 'Voir la défense')}${depots.join('')}${last}</section>`;
}

const unread = ({ social }: StateSnapshot): number => (social?.rooms ?? []).reduce((sum, room) => sum + room.unread, 0);

function war(s: StateSnapshot): string {
  const { chapter, self, enemy, start, day, status, nextAt } = s.war!;
  const { base } = s.brief!;
  const share = (100 * self.score) / Math.max(1, self.score + enemy.score);
  const before = base.week === start ? Math.round(base.infection) : undefined;
  const rounds =
    day >= SATURDAY
      ? `<div><dt>Guerre · ${esc(self.name)}</dt><dd>${amount(self.battle)} contre ${amount(enemy.battle)}</dd></div>`
      : '';
  return card(
    'war',
    esc(chapter),
    `<div class="duel-line"><b>${esc(self.name)}</b><span class="bar" aria-hidden="true"><i style="width:${share}%"></i><i></i></span><b>${esc(enemy.name)}</b></div>${stats(
      stat('Infection (%)', Math.round(self.infection), before, false),
      stat(`Confinement · ${self.name}`, self.score),
      stat(`Rival · ${enemy.name}`, enemy.score),
      rounds,
    )}<p>${esc(status)}</p><p class="muted">Prochaine période du monde le ${longDate(nextAt)} (heure du jeu).</p>${link('war', 'Varrows et missions')}`,
    'wide',
  );
}

function city({ world, brief }: StateSnapshot): string {
  const town = world?.city;
  const open = link('city', 'Ouvrir la cité');
  if (!town) return card('city', 'Réserves de la cité', `<p>Ouvre ta cité pour retrouver tes réserves.</p>${open}`);
  const { base, gains } = brief!;
  const stock = (['food', 'metal', 'cores'] as const).map(
    (kind, i) =>
      `<div>${picture('ui-icons', 4, 4, [12, 13, 14][i]!)}<dd>${amount(town[kind])}</dd><dt>${['Vivres', 'Métal', 'Noyaux'][i]}</dt><small>${change(town[kind], base.city?.[kind])}</small></div>`,
  );
  const jobs = town.jobs.map(({ name, seconds }) => `${esc(name)} · ${Math.ceil(seconds / 60)} min`);
  const works = jobs.length
    ? `<span class="muted">En cours · </span>${jobs.join(' · ')}`
    : 'Aucun chantier ni recherche en cours.';
  const news = gains.length
    ? `<details data-disclosure="brief-gains"><summary>Améliorations acquises</summary><ul>${gains.map(({ name, level }) => `<li>${esc(name)} · niveau ${amount(level)}</li>`).join('')}</ul></details>`
    : '';
  return card(
    'city',
    'Réserves de la cité',
    `<dl class="stock">${stock.join('')}</dl><p>${works}</p>${news}<p class="muted">Dernière lecture le ${longDate(town.at)}. La ville actualise ses travaux à l’ouverture sur son horloge propre.</p>${open}`,
  );
}

function alliance(s: StateSnapshot): string {
  const { base, income } = s.brief!;
  const own = s.social?.alliance;
  const name = own?.name ?? '';
  const lands = s.social?.alliances.find(({ id }) => id === own?.id)?.lands ?? 0;
  const former =
    base.alliance === name
      ? ''
      : `<p class="muted">Au relevé précédent · ${esc(base.alliance || 'aucune alliance')}</p>`;
  const letters = unread(s);
  return card(
    'alliance',
    esc(name || 'Sans alliance mondiale'),
    `${former}${stats(
      stat('Territoires collectifs', lands, base.alliance === name ? base.land : undefined),
      own ? stat('Or de la trésorerie commune', own.gold) : '',
    )}<p class="muted">Ta part des revenus territoriaux · ${amounts(income)}</p><p class="muted">Tes stocks du monde · ${amounts(s.social?.inventory ?? [])}</p>${link('alliance', 'Alliance et partage')}${link('chat', `Discussions${letters ? ` · ${amount(letters)} non lus` : ''}`)}`,
  );
}

function detachments({ world, player, brief }: StateSnapshot): string {
  const town = world?.city;
  const away = (world?.armies ?? []).filter((army) => army.player === player?.id);
  const reports = (world?.reports ?? []).filter(({ at }) => at >= brief!.base.at).slice(0, 4);
  const news = reports.length
    ? `<ul>${reports.map(({ text }) => `<li>${esc(text)}</li>`).join('')}</ul>`
    : '<p class="muted">Aucun nouveau rapport de marche dans les derniers relevés.</p>';
  const last = town ? `<p class="muted">Dernière nouvelle de la cité · ${esc(town.last || 'aucune')}</p>` : '';
  return card(
    'map',
    'Détachements',
    `${stats(
      stat('Soldats disponibles', world?.available ?? 0),
      stat(
        'Mobilisés dans le monde',
        away.reduce((sum, { count }) => sum + (count ?? 0), 0),
      ),
      stat('Blessés en attente', town?.wounded ?? 0),
      stat('En soins', town?.healing ?? 0),
    )}${news}${last}${link('map', 'Localiser les armées')}${link('battles', 'Rapports de siège')}${town ? '<button type="button" class="link next" data-city-reports>Rapports de la cité</button>' : ''}`,
    'half',
  );
}

function rewards({ player, brief, economy }: StateSnapshot): string {
  const { base, rewards: paid } = brief!;
  return card(
    'merit',
    'Récompenses personnelles',
    `${stats(
      stat('Or du monde', player!.gold, base.gold),
      stat('Mérite', player!.merit, base.merit),
      stat('Niveau du passe', economy?.level ?? 0),
    )}<p class="muted">Guerres réglées avec récompense · ${amount(paid.n)}. Or déjà crédité · ${amount(paid.gold)}.</p>${link('rank', 'Consulter le palmarès')}${link('guide', 'Guide d’Ise')}`,
    'half',
  );
}

function digest(s: StateSnapshot): string {
  const { pending, base, gains } = s.brief!;
  if (!pending) return '';
  return `<dl class="figures" aria-label="En bref">${stat('Or du monde', s.player!.gold, base.gold)}${stat('Soldats disponibles', s.world?.available ?? 0)}${stat('Améliorations de la cité', gains.length)}${stat('Messages non lus', unread(s))}</dl>`;
}

export function briefing(s: StateSnapshot): string {
  const { base, revision } = s.brief!;
  return `<div class="fit brief">${cover(s)}<div class="pad">${frontierSummary(s)}<p class="muted since">Évolution depuis le ${longDate(base.at)} dans le monde. Les écarts de stock incluent gains et dépenses.</p>${digest(s)}<div class="ledger">${war(s)}${city(s)}${alliance(s)}${detachments(s)}${rewards(s)}</div><button type="button" class="btn read" data-action="brief.read" data-baseline="${esc(revision)}">Marquer ce bilan comme lu</button><p class="muted since">Fixe un nouveau point de comparaison pour ce personnage sur tous tes appareils. Tes gains sont déjà enregistrés.</p></div></div>`;
}
