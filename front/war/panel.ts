/** The weekly war between two worlds: who leads, what is to be done today, and the story. */
import { esc, grouped, longDate, meter, scene } from '../kit/markup.ts';
import { stage } from '../outbreak/names.ts';
import { mine } from '../outbreak/rules.ts';
import type { Outbreak, StateSnapshot, WarAction, WarDraw, WarState, WarWorld } from '../snapshot.ts';
import { quest } from './week-quests.ts';
import { battlefield, firstOrder, planning, vgIcon } from './rounds.ts';
import { actionIcon, bandName, DAYS, SATURDAY, SUNDAY } from './tables.ts';
import { recap } from './impact.ts';

const percent = (n: number): string => `${grouped(n)} %`;
const CHAPTER = ['story', 'legacy'];
const DAILY_JOBS = 3;

// Banner --------------------------------------------------------------------------------------------------------------

function side(w: WarWorld, day: number, own: boolean): string {
  const score = day >= SATURDAY ? `<b>${grouped(w.battle)}</b> pts de guerre` : `<b>${grouped(w.score)}</b> / 100`;
  return `<div class="vg-side${own ? '' : ' rival'}">${vgIcon(own ? 'own' : 'rival')}<span><small>${own ? 'Ton monde' : 'Adversaire'}</small><b class="name">${esc(w.name)}</b></span><span class="score">${score}</span><span class="inf">${meter(w.infection, 100, 'vg-track')}<span>Infection ${percent(w.infection)}</span></span></div>`;
}

function dayMark(day: number, today: number): string {
  if (day < today) return '✓';
  if (day === SATURDAY) return 'Guerre';
  if (day === SUNDAY) return 'Bilan';
  return day === today ? 'Ici' : '·';
}

function days(today: number): string {
  const items = DAYS.map((name, i) => {
    const day = i + 1;
    const state =
      day === today ? ' aria-current="date"' : day < today ? ' class="past"' : day === SATURDAY ? ' class="war"' : '';
    return `<li${state}>${name.slice(0, 3)}<b>${dayMark(day, today)}</b></li>`;
  });
  return `<ol class="vg-days" aria-label="Semaine de guerre">${items.join('')}</ol>`;
}

const banner = (w: WarState): string =>
  `<section class="vg-banner"><div class="vg-title"><small>Saison ${esc(w.season)} · Semaine ${esc(w.week)} / 6</small><h1>${esc(w.phase)}</h1></div><div class="vg-duel">${scene('signals', 3, 27)}${side(w.self, w.day, true)}${side(w.enemy, w.day, false)}<span class="vg-vs">VS</span></div>${days(w.day)}</section>`;

// Operations ----------------------------------------------------------------------------------------------------------

/** The fields travel as data attributes. */
function action({ action: name, label, data }: WarAction): string {
  const fields = Object.entries(data).map(([field, value]) => ` data-${esc(field)}="${esc(value)}"`);
  return `<button type="button" class="btn next" data-action="${esc(name)}"${fields.join('')}>${vgIcon(actionIcon(data))}<span>${esc(label)}</span></button>`;
}

const rows = (actions: WarAction[]): string =>
  actions.length ? `<div class="vg-actions">${actions.map(action).join('')}</div>` : '';

/** The thirteen sites at a glance. */
function spread({ sites }: Outbreak): string {
  const cells = sites.map(({ id, exact }) => {
    const place = `--row:${Math.floor(id / 25) - 7};--col:${(id % 25) - 10}`;
    return `<i class="b${stage(exact)}" style="${place}"></i>`;
  });
  return `<div class="spread" aria-hidden="true">${cells.join('')}</div>`;
}

function outbreakNote({ day, outbreak }: WarState): string {
  const { target, choice } = outbreak!;
  if (day === SUNDAY) {
    if (!choice) return 'Aucune priorité de secours cette semaine.';
    return `Réparer rapporte aussi ${choice === mine ? '2 or grâce au convoi minier.' : '2 mérite grâce au refuge.'}`;
  }
  const vote = day === 3 ? ' Vote sur la carte avant d’épuiser tes trois opérations.' : '';
  return `Ici, chaque opération aide automatiquement le foyer le plus touché (actuellement le ${esc(target)}). Sur la carte, combine deux métiers avec un autre commandant pour renforcer le confinement.${vote}`;
}

/** The board is what to do next until the day's jobs are done; on Friday the first order for Saturday comes before it. */
const leads = (w: WarState): boolean => w.day < SATURDAY && jobsDone(w) < DAILY_JOBS && !firstOrder(w);

const fronts = (w: WarState): string =>
  w.outbreak
    ? `<div class="vg-fronts">${spread(w.outbreak)}<a class="${leads(w) ? 'go' : 'btn'} next" href="#map" data-open-fronts><span>Foyers · prévoir la propagation et intervenir</span></a></div><p class="muted">${outbreakNote(w)}</p>`
    : '';

const jobsDone = ({ actions }: WarState): number =>
  DAILY_JOBS - actions.filter(({ data }) => data.kind === 'event').length;

function progress(w: WarState): string {
  if (w.day >= SATURDAY) return '';
  const done = jobsDone(w);
  const bars = Array.from({ length: DAILY_JOBS }, (_, i) => `<i${i < done ? ' class="on"' : ''}></i>`);
  return `<div class="vg-ops"><div class="row"><b class="grow">Opérations du jour</b><b>${done} / ${DAILY_JOBS}</b></div><div class="three" aria-hidden="true">${bars.join('')}</div></div>`;
}

function boss(w: WarState): string {
  const { boss: foe, actions } = w;
  if (!foe) return '';
  // After a first operation the fight is on offer, until the player has had today's or the boss is down.
  const over = jobsDone(w) > 0 && !actions.some(({ data }) => data.kind === 'boss');
  const hint = over
    ? ''
    : '<small>Termine la première opération pour intervenir une fois par jour avant samedi.</small>';
  return `<div class="vg-foe">${vgIcon('boss')}<b>${esc(foe.name)} · ${grouped(foe.hits)} / ${grouped(foe.target)}</b>${meter(foe.hits, foe.target, 'vg-track')}${hint}</div>`;
}

function containment(w: WarState): string {
  const guidance =
    w.day === SUNDAY
      ? (w.history[0]?.summary ?? '')
      : 'Contiens l’infection. Le monde qui obtient le meilleur score de confinement envahit son rival samedi.';
  const own = w.actions.filter(({ data }) => !CHAPTER.includes(data.kind));
  return `<p>${esc(guidance)}</p>${fronts(w)}${progress(w)}${boss(w)}${rows(own) || '<p class="ok">Opérations terminées pour cette période.</p>'}`;
}

function lastWar({ lastWeek }: WarState): string {
  if (!lastWeek) return '';
  const { start, season, week, summary, gold } = lastWeek;
  return `<details class="vg-plan" data-disclosure="previous-${esc(start)}"><summary><span>Guerre précédente · saison ${esc(season)}, semaine ${esc(week)}</span></summary><p>${esc(summary)}</p><p><b>Ta récompense de clôture · ${grouped(gold)} or</b></p>${recap(lastWeek)}</details>`;
}

const note = (key: string, title: string, text: string): string =>
  `<div class="vg-note">${vgIcon(key)}<span><b>${title}</b><small>${text}</small></span></div>`;

function operations(w: WarState): string {
  const title =
    w.day === SATURDAY ? `Manche ${esc(w.window + 1)} / 4` : w.day === SUNDAY ? 'Bilan de guerre' : 'Confinement';
  const { loot } = w;
  return `<section class="vg-panel"><header>${vgIcon(w.day === SATURDAY ? 'army' : 'survey')}<h2>${title}</h2><span>${DAYS[w.day - 1]}</span></header><div class="vg-body">${
    w.day === SATURDAY ? battlefield(w) : containment(w)
  }${w.technology ? note('tech', esc(w.technology), 'Confinement +15 % cette saison') : ''}<p class="vg-pay">${vgIcon('gift')}<span>Par mission ou engagement <b>+${grouped(w.gold)} or</b> et <b>+1 mérite</b></span></p>${recap(w)}${lastWar(w)}${planning(w)}<p class="muted">Prochaine période le ${longDate(w.nextAt)} (heure du jeu).</p>${
    loot
      ? note(
          'chest',
          'Dernière récompense en or',
          `Monde ${grouped(loot.global)} · alliance ${grouped(loot.team)} · contribution ${grouped(loot.personal)}`,
        )
      : ''
  }${rules(w)}</div></section>`;
}

// Rules and draw ------------------------------------------------------------------------------------------------------

const account = (w: WarWorld): string =>
  `<p><b>${esc(w.name)}</b> · ${grouped(w.score)} / 100 en confinement · ${grouped(w.battle)} pts de guerre<br>Infection moyenne ${percent(w.average)} · ${bandName(w.infection)}<br>Objectif collectif ${percent(w.completion)} · Effectif de référence ${grouped(w.base)}</p>`;

function drawResult({ seed, tied, selected, proof }: WarDraw, { start, self, enemy }: WarState): string {
  if (!seed) return '<p>Graine révélée samedi.</p>';
  const [low, high] = [self.id, enemy.id].sort((a, b) => a - b);
  return `<p>${tied ? 'Tirage décisif' : 'Tirage non utilisé'} · monde ${esc(selected)}</p><p>Vérifie l’empreinte de la graine, puis calcule le SHA-256 du texte suivant (UTF-8). Une dernière valeur hexadécimale paire désigne le plus petit numéro, impaire le plus grand. L’écho porte le numéro 0.</p><code>${esc([seed, start, low, high].join('/'))}</code><p>Résultat · <code>${esc(proof)}</code></p>`;
}

const proofOf = (w: WarState): string =>
  `<details class="vg-proof" data-disclosure="draw-${esc(w.start)}"><summary>Vérifier le tirage</summary><p>Empreinte SHA-256 publiée à l’ouverture · <code>${esc(w.draw.commitment)}</code></p>${drawResult(w.draw, w)}</details>`;

function rules(w: WarState): string {
  const ties = w.draw.legacy
    ? '<p>Cette semaine conserve les anciennes règles. Le dernier départage favorise le plus petit numéro de monde et une égalité samedi favorise la défense.</p>'
    : `<p>En égalité parfaite vendredi, un tirage tranche. Une égalité samedi revient au vainqueur du confinement. Sans détachement engagé de part et d’autre, personne ne gagne.</p>${proofOf(w)}`;
  return `<details class="vg-plan" data-disclosure="war-rules"><summary><span>Scores et règles de la guerre</span></summary>${account(w.self)}${account(w.enemy)}<p>Du lundi au vendredi, la maîtrise moyenne vaut 60 % du score, la maîtrise finale 25 % et les opérations 15 %. La cible est de 15 opérations par membre de référence. Départage par infection finale puis progression collective.</p>${ties}<p>Le samedi, chaque manche dure six heures. Choisis un objectif par manche. Ta puissance vaut la racine carrée de la puissance engagée, arrondie au supérieur et plafonnée à dix. Le monde qui mobilise la plus grande puissance par membre de référence gagne les points. Une égalité rapporte zéro. Seules les manches closes comptent au score.</p><p>Les unités reviennent en fin de manche. Le dimanche, chaque participant reçoit 20 or, plus 1 par contribution, 10 pour la victoire et 10 si deux alliés ont participé.</p></details>`;
}

// Chapter and records -------------------------------------------------------------------------------------------------

function chapter(w: WarState, objective: NonNullable<StateSnapshot['world']>['chapter'] | undefined): string {
  const cell = w.week - 1;
  const place = `background-position:${(cell % 2) * 100}% ${Math.floor(cell / 2) * 50}%`;
  const legacy = w.previous
    ? `<details class="vg-plan" data-disclosure="legacy-${esc(w.season)}"><summary><span>Héritage de la saison précédente</span></summary><p>${esc(w.previous)}</p></details>`
    : '';
  const journal = w.journal.map((line) => `<p>${esc(line)}</p>`).join('');
  return `<section class="vg-panel"><header>${vgIcon('book')}<h2>Chapitre ${esc(w.week)}</h2><span>${w.replay ? 'Reprise de campagne' : `Saison ${esc(w.season)}`}</span></header><figure class="vg-scene"><div class="vg-chronicle" aria-hidden="true" style="${place}"></div><figcaption>${esc(w.title)}<b>${esc(w.chapter)}</b></figcaption></figure><div class="vg-body">${quest(objective)}<div class="vg-page">${legacy}<p>${esc(w.story)}</p>${journal}<p><b>${esc(w.status)}</b></p></div>${rows(w.actions.filter(({ data }) => CHAPTER.includes(data.kind)))}</div></section>`;
}

function records(w: WarState): string {
  const leaders = w.leaders.length
    ? `<ol class="vg-lines">${w.leaders.map(({ name, n }) => `<li><span>${esc(name)}</span><b>${grouped(n)}</b></li>`).join('')}</ol>`
    : '<p>Aucune opération enregistrée.</p>';
  const legends = w.history.length
    ? w.history
        .map(
          ({ season, week, hero, summary }) =>
            `<details data-disclosure="war-${esc(season)}-${esc(week)}"><summary><span>Saison ${esc(season)} · Semaine ${esc(week)} · ${esc(hero || 'Aucun participant')}</span></summary><p>${esc(summary)}</p></details>`,
        )
        .join('')
    : '<p>La première cérémonie aura lieu dimanche.</p>';
  const relics = w.relics.map(({ season, name }) => `<li>S${esc(season)} · ${esc(name)}</li>`);
  const sheet = (key: string, title: string, body: string): string =>
    `<details class="card" data-disclosure="war-${key}"><summary>${vgIcon(key)}<span>${title}</span></summary>${body}</details>`;
  return `<section class="vg-records">${sheet('trophy', 'Contributions de saison', leaders)}${sheet('merit', 'Panthéon des légendes', legends)}${relics.length ? sheet('relic', 'Reliques permanentes', `<ul class="vg-lines">${relics.join('')}</ul>`) : ''}</section>`;
}

export function render({ war, world }: Pick<StateSnapshot, 'war' | 'world'>): string {
  const w = war!;
  return `<div class="fit vg">${banner(w)}<div class="pad vg-two">${operations(w)}${chapter(w, world?.chapter)}${records(w)}</div></div>`;
}
