import './panel.css';
import { BUILDINGS } from '../../ground/vocabulary.ts';
import type { PanelContext, PanelExtension } from '../../phone/kit/context.ts';
import { own } from '../../phone/kit/display.ts';
import { caption, picture, plaque } from '../../phone/kit/pieces.ts';
import { achievements, potential, rank, rate, settling, suited, worker } from './rules.ts';
import { JOBS, type JobId, PEOPLE, POSTS, SETTLE, TRAINING } from './tables.ts';

export interface ResidentsPanel extends PanelExtension {
  /** Rescued residents to be welcomed. */
  readyCount(): number;
  /** The residents’ card for a building, or nothing. */
  building(id: string): string;
}

const IDS = Object.keys(PEOPLE);
const TOP_RANK = TRAINING.length;

/** Seconds of settling that no longer show. */
const SETTLED = 1e-6;

type Texts = readonly [fr: string, en: string];

/** Where each person's goal is worked on: the dialog that serves it, and its name. */
const GUIDES: { dialog: string; people: readonly string[]; text?: Texts; building?: string }[] = [
  { dialog: 'rvBuild', people: ['ines', 'omar'], building: 'hq' },
  { dialog: 'science', people: ['tao', 'yuna'], text: ['Lancer une recherche', 'Start research'] },
  { dialog: 'pgClinic', people: ['mara'], building: 'hospital' },
  { dialog: 'rvWorld', people: ['jules'], text: ['Trouver une mine ou une ferme', 'Find a mine or farm'] },
  { dialog: 'exBook', people: ['nia', 'alba', 'dario'], text: ['Expéditions', 'Expeditions'] },
  { dialog: 'buildings', people: ['gus', 'bea'], text: ['Développer la ville', 'Develop the city'] },
  { dialog: 'msRadar', people: ['lila', 'zoe', 'liv'], text: ['Signaux radar', 'Radar signals'] },
  { dialog: 'bdHome', people: ['kenji', 'sora', 'felix'], text: ['Défense de la brèche', 'Breach defense'] },
  { dialog: 'msChapters', people: ['ravi'], text: ['Parcours de campagne', 'Campaign path'] },
  { dialog: 'msContracts', people: ['rami', 'otis'], text: ['Bureau des contrats', 'Contract desk'] },
];

const portrait = (id: string, classes = ''): string => picture('residents', 5, 4, IDS.indexOf(id), classes);

const byPriority = <Item>(list: Item[], priority: (item: Item) => number): Item[] =>
  list
    .map((item) => ({ item, order: priority(item) }))
    .sort((a, b) => a.order - b.order)
    .map(({ item }) => item);

/** The town's people: who can join, who works where, and what their posts give. */
export function makeResidents(ui: PanelContext): ResidentsPanel {
  const { t } = ui;
  let person = 'ines';
  let post = 'hq';
  let filter = 'all';
  /** The assignment that waits for a second tap, as "person:building" or "person:none". */
  let pending = '';

  const goals = (): Record<string, number> => achievements(ui.m);
  const joined = (): string[] => Object.keys(ui.m.residents);
  const postOf = (id: string): string | null | undefined => own(ui.m.residents, id)?.site;
  const idle = (): string[] => joined().filter((id) => postOf(id) === null);

  function ready(): string[] {
    const values = goals();
    return IDS.filter((id) => !own(ui.m.residents, id) && values[id] >= PEOPLE[id].goal);
  }

  const siteName = (id: string): string => ui.label(own(BUILDINGS, id));
  const jobName = (job: JobId): string => ui.label(JOBS[job]);
  const rankTag = (id: string): string => `${t('Rang ', 'Rank ')}${rank(ui.m.residents[id])}`;

  /** What a post gives for a number of points. */
  const signed = (site: string, points: number): string => `${POSTS[site].discount ? '−' : '+'}${points} %`;
  const effect = (site: string, points: number): string => `${signed(site, points)} ${ui.label(POSTS[site])}`;
  const bonus = (site: string): number => Math.round(100 * rate(ui.m, site));
  const settlingTime = (id: string): string => {
    const left = settling(ui.m.residents[id]);
    return left > SETTLED ? ui.clock(left) : '';
  };

  function status(id: string): string {
    const site = postOf(id);
    return site
      ? `${siteName(site)} · ${settlingTime(id) || signed(site, bonus(site))}`
      : t('Sans poste', 'Unassigned');
  }

  const card = (action: string, id: string, content: string, classes = ''): string =>
    ui.button(action, content, `vr-launch ${classes}`, false, id);

  const postingRules = (): string =>
    `<p>${t(
      `Un changement de poste prend ${SETTLE} s. L’expérience reste acquise. Un métier adapté ajoute 3 points de bonus. Les travaux déjà lancés gardent leur durée.`,
      `Changing posts takes ${SETTLE} s. Experience carries over. A matching profession adds 3 bonus points. Existing jobs keep their deadlines.`,
    )}</p>`;

  // Cards on other screens.

  function home(): string {
    if (!ui.m.residents) return '';
    const residents = joined();
    const waiting = ready();
    const free = idle();
    const face = waiting[0] ?? free[0] ?? residents[0];
    if (!face) return '';
    const state = () => {
      if (waiting.length) return `${t('À accueillir', 'Ready to join')} · ${waiting.length}`;
      return free.length
        ? `${t('Sans poste', 'Unassigned')} · ${free.length}`
        : t('Voir les métiers', 'View professions');
    };
    const posted = `${residents.length - free.length} ${t('en poste', 'assigned')}`;
    const tag = `${t('Habitants', 'Residents')} · ${residents.length} / ${IDS.length}`;
    return card('rvTown', '', caption(portrait(face), tag, state(), posted));
  }

  function building(site: string): string {
    const info = own(POSTS, site);
    if (!info || !ui.m.residents || !ui.m.buildings[site]) return '';
    const id = worker(ui.m, site);
    if (!id) {
      if (!joined().length) return '';
      const call = t('Affecter un habitant', 'Assign a resident');
      return card('rvSelectPost', site, caption('', jobName(info.job), call, ui.label(info)));
    }
    const left = settlingTime(id);
    const gain = left ? `${left} → ${effect(site, potential(ui.m, id, site))}` : effect(site, bonus(site));
    const { job, name } = PEOPLE[id];
    return card('rvSelectPost', site, caption(portrait(id), `${jobName(job)} · ${rankTag(id)}`, name, gain));
  }

  // The town.

  function header(): string {
    const count = joined().length;
    const intro = t(
      'Sauve des habitants en jouant, puis choisis leur poste. Chaque bâtiment peut accueillir une personne.',
      'Rescue residents as you play, then choose their posts. Each building holds one resident.',
    );
    return ui.panel(`
      ${ui.title(`Population · ${count} / ${IDS.length}`, t('Les métiers de la ville', 'City professions'))}
      ${ui.meter(count / IDS.length)}
      ${ui.row(t('À accueillir', 'Ready to join'), `<b>${ready().length}</b>`)}
      ${ui.row(t('Sans poste', 'Unassigned'), `<b>${idle().length}</b>`)}
      ${count ? '' : `<p>${intro}</p>`}
    `);
  }

  function filters(): string {
    const groups: [id: string, name: string][] = [
      ['all', t('Tous', 'All')],
      ['joined', t('En ville', 'In town')],
      ['missing', t('À sauver', 'To rescue')],
      ...(Object.keys(JOBS) as JobId[]).map((job): [string, string] => [job, jobName(job)]),
    ];
    const button = ([id, name]: (typeof groups)[number]) =>
      ui.button('rvFilter', name, '', false, id, `aria-pressed="${id === filter}"`);
    return `<div class="vr-filters">${groups.map(button).join('')}</div>`;
  }

  function progress(id: string, value: number): string {
    const { goal } = PEOPLE[id];
    return `${ui.label(PEOPLE[id])} · ${ui.n(Math.min(goal, value))} / ${ui.n(goal)}`;
  }

  function entry(id: string, value: number): string {
    const { name, job, goal } = PEOPLE[id];
    const resident = own(ui.m.residents, id);
    const isReady = !resident && value >= goal;
    const tags = [jobName(job)];
    if (resident) tags.push(rankTag(id));
    else if (isReady) tags.push(t('À accueillir', 'Ready to join'));
    const note = resident ? status(id) : progress(id, value) + ui.meter(value / goal);
    const face = portrait(id, resident || isReady ? '' : 'rv-missing');
    return card('rvInspect', id, caption(face, tags.join(' · '), name, note), isReady ? 'rv-ready' : '');
  }

  function roster(): string {
    const values = goals();
    const passes = (id: string): boolean => {
      if (filter === 'all') return true;
      if (filter === 'joined' || filter === 'missing') return !!own(ui.m.residents, id) === (filter === 'joined');
      return PEOPLE[id].job === filter;
    };
    const priority = (id: string): number => {
      const resident = own(ui.m.residents, id);
      if (resident) return resident.site ? 2 : 1;
      return values[id] >= PEOPLE[id].goal ? 0 : 4 - Math.min(1, values[id] / PEOPLE[id].goal);
    };
    const list = byPriority(IDS.filter(passes), priority);
    return list.length
      ? list.map((id) => entry(id, values[id])).join('')
      : `<p class="vr-empty">${t('Personne dans ce groupe.', 'No residents in this group.')}</p>`;
  }

  // One person.

  function guide(id: string): string {
    const { dialog, text, building: site } = GUIDES.find(({ people }) => people.includes(id))!;
    return ui.go(dialog, text ? t(...text) : siteName(site!), dialog === 'rvBuild' ? site : '');
  }

  function rescue(id: string): string {
    const value = goals()[id];
    const { goal, name } = PEOPLE[id];
    const hint = t(
      'Atteins cet objectif pour accueillir cet habitant en ville.',
      'Meet this goal to welcome this resident into town.',
    );
    return ui.panel(`
      ${ui.title(t('Sauvetage', 'Rescue'), progress(id, value))}
      ${ui.meter(value / goal)}
      ${value >= goal ? ui.control('rvRescue', `${t('Accueillir ', 'Welcome ')}${name}`, false, id) : `<p>${hint}</p>${guide(id)}`}
    `);
  }

  function experience(id: string): string {
    const { xp } = ui.m.residents[id];
    const reached = rank(ui.m.residents[id]);
    const base = TRAINING[reached - 1];
    const next = TRAINING[reached];
    const ahead = () =>
      ui.meter((xp - base) / (next - base)) +
      ui.row(t('Prochain rang', 'Next rank'), `<span class="vr-gold">${ui.clock(next - xp)}</span>`);
    return ui.panel(`
      ${ui.title(`${t('Expérience professionnelle', 'Job experience')} · ${reached} / ${TOP_RANK}`, status(id))}
      ${reached < TOP_RANK ? ahead() : `<b>${t('Rang maximal', 'Maximum rank')}</b>`}
      <p>${t(
        'Le temps passé en poste, même hors ligne, donne de l’expérience. Chaque rang ajoute 1 point au bonus.',
        'Time on assignment earns experience, including offline. Each rank adds 1 point to the bonus.',
      )}</p>
    `);
  }

  /** Another resident at the post of a newcomer, and where that one would go. */
  function replaced(holder: string, id: string): string {
    const from = postOf(id);
    const place = from
      ? `${siteName(from)} · ${effect(from, potential(ui.m, holder, from))}`
      : t('Sans poste', 'Unassigned');
    return `<p>${PEOPLE[holder].name} → ${place}</p>`;
  }

  function assignment(id: string, site: string): string {
    const holder = worker(ui.m, site);
    const here = holder === id;
    const gain = effect(site, potential(ui.m, id, site));
    const now = holder ? effect(site, bonus(site)) : t('Poste libre', 'Open post');
    const tag = suited(id, site)
      ? t('Métier adapté · +3 inclus', 'Matching job · +3 included')
      : jobName(POSTS[site].job);
    const key = `${id}:${here ? 'none' : site}`;
    const armed = pending === key;
    const offer = () => {
      if (!holder) return t('Affecter ici', 'Assign here');
      return postOf(id)
        ? t('Échanger les postes', 'Swap posts')
        : `${t('Remplacer ', 'Replace ')}${PEOPLE[holder].name}`;
    };
    const text = () => {
      if (here) return armed ? t('Confirmer le retrait', 'Confirm removal') : t('Libérer le poste', 'Clear post');
      return armed ? `${t('Confirmer', 'Confirm')} · ${offer()}` : offer();
    };
    return `
      <div class="rv-post">
        ${caption('', tag, siteName(site), here ? gain : `${now} → ${gain}`)}
        ${holder && !here ? replaced(holder, id) : ''}
        ${ui.control('rvAssign', text(), false, key, armed ? 'vr-go vr-wide' : 'vr-wide')}
      </div>
    `;
  }

  function posts(id: string): string {
    const priority = (site: string): number => {
      const holder = worker(ui.m, site);
      if (holder === id) return 0;
      return 1 + (suited(id, site) ? 0 : 2) + (holder ? 1 : 0);
    };
    const sites = byPriority(
      Object.keys(POSTS).filter((site) => ui.m.buildings[site]),
      priority,
    );
    return ui.panel(`
      ${ui.title(t('Affectation', 'Assignment'), t('Choisir un bâtiment', 'Choose a building'))}
      ${postingRules()}
      ${sites.map((site) => assignment(id, site)).join('')}
    `);
  }

  function unbuilt(id: string): string {
    const sites = Object.keys(POSTS).filter((site) => !ui.m.buildings[site] && suited(id, site));
    if (!sites.length) return '';
    const links = sites.map((site) =>
      ui.go('rvBuild', `${siteName(site)} · ${effect(site, potential(ui.m, id, site))}`, site),
    );
    return ui.panel(
      ui.title(t('À construire', 'To build'), t('Autres postes adaptés', 'Other matching posts')) + links.join(''),
    );
  }

  function personPage(): string {
    const { name, job, story } = PEOPLE[person];
    const cover = plaque(portrait(person), `<div>${ui.title(jobName(job), name)}<p>${ui.label(story)}</p></div>`);
    if (!own(ui.m.residents, person)) return cover + rescue(person);
    return cover + experience(person) + posts(person) + unbuilt(person);
  }

  // One post.

  function postPage(): string {
    const { job } = POSTS[post];
    const priority = (id: string): number => {
      const site = postOf(id);
      if (site === post) return 0;
      return 1 + (suited(id, post) ? 0 : 2) + (site ? 1 : 0);
    };
    const candidate = (id: string) => {
      const { name, job: trade } = PEOPLE[id];
      const tag = `${jobName(trade)} · ${rankTag(id)}`;
      return ui.panel(card('rvInspect', id, caption(portrait(id), tag, name, status(id))) + assignment(id, post));
    };
    return `
      ${ui.panel(`
        ${ui.title(jobName(job), ui.label(POSTS[post]))}
        ${postingRules()}
        ${ui.go('rvTown', t('Habitants', 'Residents'))}
      `)}
      ${byPriority(joined(), priority).map(candidate).join('')}
    `;
  }

  /** Whoever leaves a post or takes another's place does so at the second tap. */
  function assign(key: string, armed: string): void {
    const [id, site] = key.split(':');
    if (!own(ui.m.residents, id)) return;
    if ((postOf(id) || worker(ui.m, site)) && armed !== key) pending = key;
    else ui.send({ type: 'assignResident', id, site });
  }

  const taps: Record<string, (id: string, armed: string) => void> = {
    rvFilter(id) {
      filter = id;
    },
    rvInspect(id) {
      if (!own(PEOPLE, id)) return;
      person = id;
      ui.open('rvPerson');
    },
    rvSelectPost(id) {
      if (!own(POSTS, id)) return;
      post = id;
      ui.open('rvPost');
    },
    rvWorld() {
      ui.close();
      ui.goto('world');
    },
    rvBuild: (id) => ui.building(id),
    rvRescue: (id) => ui.send({ type: 'rescue', id }),
    rvAssign: assign,
  };

  return {
    home,
    building,
    readyCount: () => (ui.m.residents ? ready().length : 0),
    headings: () => ({
      rvTown: t('Habitants', 'Residents'),
      rvPerson: PEOPLE[person].name,
      rvPost: siteName(post),
    }),
    panels: () => ({ rvTown: () => header() + filters() + roster(), rvPerson: personPage, rvPost: postPage }),
    click(action, id) {
      const armed = pending;
      pending = '';
      const tap = own(taps, action);
      tap?.(id, armed);
      return !!tap;
    },
    reset() {
      person = 'ines';
      post = 'hq';
      filter = 'all';
      pending = '';
    },
  };
}
