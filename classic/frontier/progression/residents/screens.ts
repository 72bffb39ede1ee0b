/*
 * Builds the residents' cards and dialogs as markup strings and handles their taps. The pages read
 * the game record in phone.m and the current person, post and filter in phone.chosen.residents. A
 * tap either stores a new choice, usually before opening a dialog that reads it, or sends an
 * order, so residents are not changed here directly. The bonus figures come from the rules module,
 * and the person and post pages share assignment for their posting buttons. The key made there
 * comes back to assign, which may ask for a second tap.
 */
import './panel.css';
import type { BuildingId } from '../../ground/vocabulary.ts';
import { inWorld } from '../../phone/kit/in-world.ts';
import { own } from '../../phone/kit/lookups.ts';
import { button, go, meter, panel, row, tiny, title } from '../../phone/kit/markup.ts';
import { closeDialog, leave, openDialog, showBuilding, showTab, strategicPage } from '../../phone/kit/navigation.ts';
import { armed, confirmed, control } from '../../phone/kit/orders.ts';
import { buildingName } from '../../phone/kit/building.ts';
import type { Phone, Screens } from '../../phone/kit/phone.ts';
import { caption, picture, plaque } from '../../phone/kit/pieces.ts';
import { clock, label, n, t } from '../../phone/kit/text.ts';
import { IDS, goals, ready } from './panel.ts';
import { isPerson, isPost, potential, rank, rate, settling, suited, worker } from './rules.ts';
import { type JobId, JOBS, PEOPLE, type PersonId, POINTS, POSTS, SETTLE, TRAINING } from './tables.ts';

/**
 * TRAINING holds one experience threshold per rank, with rank r starting at index r − 1, so its
 * length is also the highest rank.
 */
const TOP_RANK = TRAINING.length;
/**
 * Posts of equal priority keep this order on a person's page.
 */
const SITES = Object.keys(POSTS) as BuildingId[];

/** Seconds of settling that no longer show. */
const SETTLED = 1e-6;

/**
 * The order matches the parameters of t, so an entry can be spread straight into the call.
 */
type Texts = readonly [fr: string, en: string];

/** Where each person's goal is worked on: the dialog that serves it, and its name. */
const GUIDES: { dialog: string; people: readonly PersonId[]; text?: Texts; building?: BuildingId }[] = [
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

/**
 * The position in IDS selects the picture, so inserting or moving someone in PEOPLE shifts the
 * faces of those behind.
 */
const portrait = (id: PersonId, classes = ''): string => picture('residents', IDS.indexOf(id), classes);

/**
 * Works out each priority once, then sorts ascending. The sort is stable, so ties keep the order
 * of the incoming list, which is itself left unchanged.
 */
const byPriority = <Item>(list: Item[], priority: (item: Item) => number): Item[] =>
  list
    .map((item) => ({ item, order: priority(item) }))
    .sort((a, b) => a.order - b.order)
    .map(({ item }) => item);
/**
 * Needs the residents record to exist, so home and building test for it before they call this. The
 * ids come in the order of rescue.
 */
const joined = (phone: Phone): PersonId[] => Object.keys(phone.m.residents) as PersonId[];
/**
 * Has three outcomes: a building id, null for a resident without a post, and undefined for someone
 * not yet in town. The idle filter compares with null exactly, to keep the last two apart.
 */
const postOf = (phone: Phone, id: PersonId): BuildingId | null | undefined => own(phone.m.residents, id)?.site;
const idle = (phone: Phone): PersonId[] => joined(phone).filter((id) => postOf(phone, id) === null);
const jobName = (job: JobId): string => label(JOBS[job]);
const rankTag = (phone: Phone, id: PersonId): string => `${t('Rang ', 'Rank ')}${rank(phone.m.residents[id])}`;

/** What a post gives for a number of points. */
const signed = (site: BuildingId, points: number): string => `${POSTS[site].discount ? '−' : '+'}${points} %`;
const effect = (site: BuildingId, points: number): string => `${signed(site, points)} ${label(POSTS[site])}`;
/**
 * The rounding removes floating-point residue: 7 points are stored as 0.07, and 100 × 0.07 gives
 * 7.000000000000001.
 */
const bonus = (phone: Phone, site: BuildingId): number => Math.round(100 * rate(phone.m, site));
/**
 * An empty string means settled, which lets callers fall through to the bonus with a plain truth
 * test.
 */
const settlingTime = (phone: Phone, id: PersonId): string => {
  const left = settling(phone.m.residents[id]);
  return left > SETTLED ? clock(left) : '';
};

/**
 * During settling the countdown takes the place of the bonus, which is still zero then.
 */
function status(phone: Phone, id: PersonId): string {
  const site = postOf(phone, id);
  return site
    ? `${buildingName(site)} · ${settlingTime(phone, id) || signed(site, bonus(phone, site))}`
    : t('Sans poste', 'Unassigned');
}

const card = (action: string, id: string, content: string, classes = ''): string =>
  button(action, content, { id, look: `vr-launch ${classes}` });

const postingRules = (): string =>
  `<p>${t(
    `Un changement de poste prend ${SETTLE} s. L’expérience reste acquise. Un métier adapté ajoute ${POINTS.match} points de bonus. Les travaux déjà lancés gardent leur durée.`,
    `Changing posts takes ${SETTLE} s. Experience carries over. A matching profession adds ${POINTS.match} bonus points. Existing jobs keep their deadlines.`,
  )}</p>`;

// Cards on other screens.

export function home(phone: Phone): string {
  if (!phone.m.residents) return '';
  const residents = joined(phone);
  const waiting = ready(phone);
  const free = idle(phone);
  // Picks the face by urgency: someone ready to join, then someone without a post, then the first
  // one rescued. With nobody to show, the card is left out.
  const face = waiting[0] ?? free[0] ?? residents[0];
  if (!face) return '';
  // Follows the same order as the face, so the picture and the text speak of the same group.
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

/** The residents’ card for a building, or nothing. */
export function building(phone: Phone, site: string): string {
  // The isPost test comes first because it narrows the plain string to a building id that the
  // later lookups accept. A building at level 0 gets no card.
  if (!isPost(site) || !phone.m.residents || !phone.m.buildings[site]) return '';
  const info = POSTS[site];
  const id = worker(phone.m, site);
  if (!id) {
    // An open post is advertised only once somebody lives in town who could take it.
    if (!joined(phone).length) return '';
    const call = t('Affecter un habitant', 'Assign a resident');
    return card('rvSelectPost', site, caption('', jobName(info.job), call, label(info)));
  }
  const left = settlingTime(phone, id);
  // While settling, the actual bonus is still 0, so the card shows the potential one behind the
  // countdown, as in "0:12 → +7 %". Afterwards it shows the bonus in force.
  const gain = left ? `${left} → ${effect(site, potential(phone.m, id, site))}` : effect(site, bonus(phone, site));
  const { job, name } = PEOPLE[id];
  return card('rvSelectPost', site, caption(portrait(id), `${jobName(job)} · ${rankTag(phone, id)}`, name, gain));
}

// The town.

function header(phone: Phone): string {
  const count = joined(phone).length;
  const intro = t(
    'Sauve des habitants en jouant, puis choisis leur poste. Chaque bâtiment peut accueillir une personne.',
    'Rescue residents as you play, then choose their posts. Each building holds one resident.',
  );
  return panel(`
    ${title(`Population · ${count} / ${IDS.length}`, t('Les métiers de la ville', 'City professions'))}
    ${meter(count / IDS.length)}
    ${row(t('À accueillir', 'Ready to join'), `<b>${ready(phone).length}</b>`)}
    ${row(t('Sans poste', 'Unassigned'), `<b>${idle(phone).length}</b>`)}
    ${count ? '' : `<p>${intro}</p>`}
  `);
}

function filters(phone: Phone): string {
  const { filter } = phone.chosen.residents;
  // Fixed groups and job ids share one set of filter values, and roster tests the fixed ones
  // first. A job named all, joined or missing would therefore never act as a job filter.
  const groups: [id: string, name: string][] = [
    ['all', t('Tous', 'All')],
    ['joined', t('En ville', 'In town')],
    ['missing', t('À sauver', 'To rescue')],
    ...(Object.keys(JOBS) as JobId[]).map((job): [string, string] => [job, jobName(job)]),
  ];
  // Hides the imported control inside this function; these are plain filter buttons without
  // confirmation.
  const control = ([id, name]: (typeof groups)[number]) => button('rvFilter', name, { id, pressed: id === filter });
  return `<div class="vr-filters">${groups.map(control).join('')}</div>`;
}

/**
 * Caps the count at the goal, so level 7 against a goal of 2 reads 2 / 2.
 */
function progress(id: PersonId, value: number): string {
  const { goal } = PEOPLE[id];
  return `${label(PEOPLE[id])} · ${n(Math.min(goal, value))} / ${n(goal)}`;
}

function entry(phone: Phone, id: PersonId, value: number): string {
  const { name, job, goal } = PEOPLE[id];
  const resident = own(phone.m.residents, id);
  // The same condition as in ready, but on a value passed in, so the goals are counted once for
  // the whole roster.
  const isReady = !resident && value >= goal;
  const tags = [jobName(job)];
  if (resident) tags.push(rankTag(phone, id));
  else if (isReady) tags.push(t('À accueillir', 'Ready to join'));
  const note = resident ? status(phone, id) : progress(id, value) + meter(value / goal);
  const face = portrait(id, resident || isReady ? '' : 'rv-missing');
  return card('rvInspect', id, caption(face, tags.join(' · '), name, note), isReady ? 'rv-ready' : '');
}

function roster(phone: Phone): string {
  const { filter } = phone.chosen.residents;
  const values = goals(phone);
  const passes = (id: PersonId): boolean => {
    if (filter === 'all') return true;
    // One comparison serves both groups: being in town must be true for joined and false for
    // missing.
    if (filter === 'joined' || filter === 'missing') return !!own(phone.m.residents, id) === (filter === 'joined');
    return PEOPLE[id].job === filter;
  };
  // Gives 0 to those ready to join, 1 to residents without a post and 2 to posted ones. Everyone
  // else gets 4 minus the share of the goal reached: one of two gives 3.5, none gives 4, so the
  // closest come first.
  const priority = (id: PersonId): number => {
    const resident = own(phone.m.residents, id);
    if (resident) return resident.site ? 2 : 1;
    return values[id] >= PEOPLE[id].goal ? 0 : 4 - Math.min(1, values[id] / PEOPLE[id].goal);
  };
  const list = byPriority(IDS.filter(passes), priority);
  return list.length
    ? list.map((id) => entry(phone, id, values[id])).join('')
    : `<p class="vr-empty">${t('Personne dans ce groupe.', 'No residents in this group.')}</p>`;
}

// One person.

function guide(id: PersonId): string {
  // Relies on everyone in PEOPLE being listed in GUIDES. A new person without a guide would make
  // this destructuring throw when their page opens.
  const { dialog, text, building: site } = GUIDES.find(({ people }) => people.includes(id))!;
  // An entry needs either a text or a building to have a name. The building id is passed on for
  // rvBuild alone; the clinic's entry uses its building just for the label.
  return go(dialog, text ? t(...text) : buildingName(site!), dialog === 'rvBuild' ? site : '');
}

/** In a world nobody is wounded; what is treated there is the outbreak. */
function outbreak({ embedded }: Phone, id: PersonId): string {
  // Outside an embedded phone, Mara's page has only the ordinary guide.
  if (!embedded || id !== 'mara') return '';
  return (
    tiny(
      t(
        'Dans le monde, chaque « Traiter » sur un foyer compte comme un blessé soigné.',
        'In the world each “Traiter” on an outbreak site counts as one wounded soldier treated.',
      ),
    ) + go('rvOutbreak', t('Foyers régionaux', 'Outbreak sites'))
  );
}

/**
 * The button appears only with the goal met; until then the panel explains where to work on it.
 * The rules test the goal again when the order arrives.
 */
function rescue(phone: Phone, id: PersonId): string {
  const value = goals(phone)[id];
  const { goal, name } = PEOPLE[id];
  const hint = t(
    'Atteins cet objectif pour accueillir cet habitant en ville.',
    'Meet this goal to welcome this resident into town.',
  );
  return panel(`
    ${title(t('Sauvetage', 'Rescue'), progress(id, value))}
    ${meter(value / goal)}
    ${value >= goal ? control(phone, 'rvRescue', `${t('Accueillir ', 'Welcome ')}${name}`, { id }) : `<p>${hint}</p>${outbreak(phone, id)}${guide(id)}`}
  `);
}

/**
 * Measures progress within the current rank rather than from zero. With 700 seconds the rank is 2,
 * which runs from 600 to 3600, so the meter stands at 100 / 3000 and 2900 seconds remain.
 */
function experience(phone: Phone, id: PersonId): string {
  const { xp } = phone.m.residents[id]!;
  const reached = rank({ xp });
  const base = TRAINING[reached - 1]!;
  // Undefined at the top rank, which selects the closing text instead of a meter.
  const next = TRAINING[reached];
  const ahead = (next: number) =>
    meter((xp - base) / (next - base)) +
    row(t('Prochain rang', 'Next rank'), `<span class="vr-gold">${clock(next - xp)}</span>`);
  return panel(`
    ${title(`${t('Expérience professionnelle', 'Job experience')} · ${reached} / ${TOP_RANK}`, status(phone, id))}
    ${next ? ahead(next) : `<b>${t('Rang maximal', 'Maximum rank')}</b>`}
    <p>${t(
      'Le temps passé en poste, même hors ligne, donne de l’expérience. Chaque rang ajoute 1 point au bonus.',
      'Time on assignment earns experience, including offline. Each rank adds 1 point to the bonus.',
    )}</p>
  `);
}

/** Another resident at the post of a newcomer, and where that one would go. */
function replaced(phone: Phone, holder: PersonId, id: PersonId): string {
  // Mirrors the swap in the rules: the holder moves to the newcomer's old post, or becomes
  // unassigned if the newcomer had none. The figure shown is what the holder will give there once
  // settled.
  const from = postOf(phone, id);
  const place = from
    ? `${buildingName(from)} · ${effect(from, potential(phone.m, holder, from))}`
    : t('Sans poste', 'Unassigned');
  return `<p>${PEOPLE[holder].name} → ${place}</p>`;
}

function assignment(phone: Phone, id: PersonId, site: BuildingId): string {
  const holder = worker(phone.m, site);
  const here = holder === id;
  const gain = effect(site, potential(phone.m, id, site));
  // Shows the bonus in force, which is 0 while the holder is still settling, whereas gain is the
  // figure after settling.
  const now = holder ? effect(site, bonus(phone, site)) : t('Poste libre', 'Open post');
  const tag = suited(id, site)
    ? t(`Métier adapté · +${POINTS.match} inclus`, `Matching job · +${POINTS.match} included`)
    : jobName(POSTS[site].job);
  // Names the person and the destination, with none for leaving the current post. The same string
  // identifies the pending confirmation and is split again in assign, so its format must agree in
  // both places.
  const key = `${id}:${here ? 'none' : site}`;
  const asked = armed(phone, key);
  // The wording follows what the rules will do: two posted residents swap, while an unassigned one
  // pushes the holder out.
  const offer = () => {
    if (!holder) return t('Affecter ici', 'Assign here');
    return postOf(phone, id)
      ? t('Échanger les postes', 'Swap posts')
      : `${t('Remplacer ', 'Replace ')}${PEOPLE[holder].name}`;
  };
  const text = () => {
    if (here) return asked ? t('Confirmer le retrait', 'Confirm removal') : t('Libérer le poste', 'Clear post');
    return asked ? `${t('Confirmer', 'Confirm')} · ${offer()}` : offer();
  };
  const about = `${PEOPLE[id].name} · ${buildingName(site)}`;
  return `
    <div class="rv-post">
      ${caption('', tag, buildingName(site), here ? gain : `${now} → ${gain}`)}
      ${inWorld(phone, `post.${site}`)}
      ${holder && !here ? replaced(phone, holder, id) : ''}
      ${control(phone, 'rvAssign', text(), { id: key, look: asked ? 'vr-go vr-wide' : 'vr-wide', about })}
    </div>
  `;
}

function posts(phone: Phone, id: PersonId): string {
  // Own post first with 0, then matching and open with 1, matching and taken with 2, other and
  // open with 3, other and taken with 4. A matching job thus outweighs a free place.
  const priority = (site: BuildingId): number => {
    const holder = worker(phone.m, site);
    if (holder === id) return 0;
    return 1 + (suited(id, site) ? 0 : 2) + (holder ? 1 : 0);
  };
  const sites = byPriority(
    SITES.filter((site) => phone.m.buildings[site]),
    priority,
  );
  return panel(`
    ${title(t('Affectation', 'Assignment'), t('Choisir un bâtiment', 'Choose a building'))}
    ${postingRules()}
    ${sites.map((site) => assignment(phone, id, site)).join('')}
  `);
}

/**
 * Lists only posts that match the person's job, with the bonus they would give, as a reason to
 * build them.
 */
function unbuilt(phone: Phone, id: PersonId): string {
  const sites = SITES.filter((site) => !phone.m.buildings[site] && suited(id, site));
  if (!sites.length) return '';
  const links = sites.map((site) =>
    go('rvBuild', `${buildingName(site)} · ${effect(site, potential(phone.m, id, site))}`, site),
  );
  return panel(
    title(t('À construire', 'To build'), t('Autres postes adaptés', 'Other matching posts')) + links.join(''),
  );
}

function personPage(phone: Phone): string {
  const { person } = phone.chosen.residents;
  const { name, job, story } = PEOPLE[person];
  const cover = plaque(portrait(person), `<div>${title(jobName(job), name)}<p>${label(story)}</p></div>`);
  // The panels below this line read the person's resident entry without a test, so those not yet
  // in town must be turned away here.
  if (!own(phone.m.residents, person)) return cover + rescue(phone, person);
  return cover + experience(phone, person) + posts(phone, person) + unbuilt(phone, person);
}

// One post.

function postPage(phone: Phone): string {
  const { post } = phone.chosen.residents;
  const { job } = POSTS[post];
  // The same scale as on a person's page, seen from the post: its holder, then matching residents
  // without a post, then matching ones posted elsewhere, then the others in the same way.
  const priority = (id: PersonId): number => {
    const site = postOf(phone, id);
    if (site === post) return 0;
    return 1 + (suited(id, post) ? 0 : 2) + (site ? 1 : 0);
  };
  const candidate = (id: PersonId) => {
    // Renamed because job already stands for the post's own job in this function.
    const { name, job: trade } = PEOPLE[id];
    const tag = `${jobName(trade)} · ${rankTag(phone, id)}`;
    return panel(
      card('rvInspect', id, caption(portrait(id), tag, name, status(phone, id))) + assignment(phone, id, post),
    );
  };
  return `
    ${panel(`
      ${title(jobName(job), label(POSTS[post]))}
      ${postingRules()}
      ${go('rvTown', t('Habitants', 'Residents'))}
    `)}
    ${byPriority(joined(phone), priority).map(candidate).join('')}
  `;
}

/** Whoever leaves a post or takes another's place does so at the second tap. */
function assign(phone: Phone, key: string): void {
  const [id = '', site = ''] = key.split(':');
  if (!isPerson(id) || !own(phone.m.residents, id)) return;
  // The confirmation is tested last because asking for it already counts as the first tap. A free
  // resident going to an open post never reaches it and is sent at once. The site none is no post,
  // so there the person's own post alone calls for the second tap.
  if ((postOf(phone, id) || (isPost(site) && worker(phone.m, site))) && !confirmed(phone, key)) return;
  phone.send({ type: 'assignResident', id, site });
}

export const taps: Screens['taps'] = {
  rvFilter(phone, id) {
    phone.chosen.residents.filter = id;
  },
  rvInspect(phone, id) {
    // Ids arrive from the markup as plain strings, and an unknown one would leave the dialog
    // without a person to show.
    if (!isPerson(id)) return;
    // Stored before the dialog opens, since both its heading and its page look up the chosen
    // person.
    phone.chosen.residents.person = id;
    openDialog(phone, 'rvPerson');
  },
  rvSelectPost(phone, id) {
    if (!isPost(id)) return;
    phone.chosen.residents.post = id;
    openDialog(phone, 'rvPost');
  },
  rvWorld(phone) {
    // When leave returns true the tap is finished; otherwise the dialog closes and the world tab
    // opens.
    if (leave(phone, 'gather')) return;
    closeDialog(phone);
    showTab(phone, 'world');
  },
  rvOutbreak: (phone) => strategicPage(phone, 'map', false, 'fronts'),
  rvBuild: showBuilding,
  // Needs no second tap, because a rescue takes no post or experience from anybody, and the rules
  // refuse it while the goal is unmet.
  rvRescue: (phone, id) => phone.send({ type: 'rescue', id }),
  rvAssign: assign,
};

/**
 * The keys are the names that the taps open and that headings in panel.ts supplies titles for, so
 * a renamed dialog has to change in all these places.
 */
export const dialogs: Screens['dialogs'] = {
  rvTown: (phone) => header(phone) + filters(phone) + roster(phone),
  rvPerson: personPage,
  rvPost: postPage,
};
