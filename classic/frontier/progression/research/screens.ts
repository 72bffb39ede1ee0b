/*
 * Draws the three research dialogs as markup strings and handles their taps. The science dialog
 * shows one tree as a chart, a tap on a tile selects a study and opens its detail page, and the
 * specialty dialog stands apart. The shown tree and the selected study live in
 * phone.chosen.research, which the taps write and the drawing functions read. Levels, prices and
 * times come from phone.m and phone.v, and the functions here change none of them: a study, a
 * switch or a specialty goes out as an order. A policy switch takes two taps, the first of which
 * arms it.
 */
import './panel.css';
import { FAST_WAIT } from '../../../../shared/city-numbers.ts';
import type { Cost } from '../../ground/records.ts';
import { SPECS, TECH } from '../../ground/vocabulary.ts';
import { fastButtons } from '../../phone/development/fast-buttons.ts';
import { busy } from '../../phone/kit/armies.ts';
import { icon } from '../../phone/kit/icons.ts';
import { inWorld } from '../../phone/kit/in-world.ts';
import { own } from '../../phone/kit/lookups.ts';
import { button, go, meter, panel, row } from '../../phone/kit/markup.ts';
import { back, openDialog, scrollTop } from '../../phone/kit/navigation.ts';
import { arm, armed, sendsId, control, unavailable } from '../../phone/kit/orders.ts';
import type { Phone, Screens } from '../../phone/kit/phone.ts';
import { caption, picture } from '../../phone/kit/pieces.ts';
import { afford, canPay, costLine } from '../../phone/kit/stocks.ts';
import { clock, decimal, desc, label, n, t } from '../../phone/kit/text.ts';
import { active, node, rank, requirements, type StudyNode, unlocked } from './rules.ts';
import { STUDY_GAINS, type StudyId, SWITCH_SECONDS, TOP_LEVELS, type TreeId, TREES } from './tables.ts';

const TREE_IDS = Object.keys(TREES) as TreeId[];
/**
 * Top levels of one tree added up; the trees share TOP_LEVELS, so one sum serves them all.
 */
const TREE_LEVELS = TOP_LEVELS.reduce((sum, top) => sum + top, 0);
/**
 * Has to stay equal to the constant of the same name in rules.ts, or the pages and the rules would
 * disagree on which studies are policies.
 */
const FIRST_POLICY = 5;

/** Headquarters level from which a study is weighed against the next one, and the share of its price that counts. */
const BUDGET_LEVEL = 15;
/**
 * If the next headquarters costs 20,000 metal, a study priced under 2,000 metal gets no note about
 * metal.
 */
const BUDGET_SHARE = 0.1;

type Texts = readonly [fr: string, en: string];

/** What the levels of a study count, where it is not per cent. */
const UNITS: Record<string, Texts> = {
  command: ['Places', 'Slots'],
  quarters: ['Places', 'Slots'],
  medicine: ['Lits', 'Beds'],
  wards: ['Lits', 'Beds'],
  outposts: ['Portée', 'Range'],
};

/** Each position's column in its sheet; those of `ADVANCED_SHEET` lie in the advanced one. */
const COLUMNS = [0, 1, 0, 1, 2, 2, 3];
/**
 * Positions 2, 3 and 5 take columns 0, 1 and 2 of the advanced sheet, which leaves column 3 for
 * the tree's own picture. Positions 0, 1, 4 and 6 fill the four columns of the other sheet.
 */
const ADVANCED_SHEET = [2, 3, 5];
const TREE_COLUMN = 3;

/**
 * Each tree owns four cells in a row, in the order of TREES: column 3 of the second tree is cell 1
 * × 4 + 3 = 7. Reordering TREES would shift the pictures.
 */
const cell = (advanced: boolean, tree: TreeId, column: number): string =>
  picture(advanced ? 'research-advanced' : 'research', TREE_IDS.indexOf(tree) * 4 + column);

const studyPicture = ({ tree, i }: StudyNode): string => cell(ADVANCED_SHEET.includes(i), tree, COLUMNS[i]!);

/** The lines between two rows of the chart. */
const LINKS = {
  straight: 'M25 0V12M75 0V12',
  merge: 'M25 0V6H75V0M50 6V12',
  fork: 'M50 0V6M25 12V6H75V12',
};
/**
 * The drawing is stretched to its box without keeping proportions, so that its ends at 25 and 75
 * stay under the middle of two equal columns.
 */
const link = (shape: keyof typeof LINKS): string =>
  `<svg class="rs-link" viewBox="0 0 100 12" preserveAspectRatio="none" aria-hidden="true"><path d="${LINKS[shape]}"/></svg>`;

/** What the second tap confirms: putting a policy in force instead of its tree's other one. */
const SWITCH = 'switchResearch';

/**
 * Puts a plus before gains but leaves zero bare, as in 0 and +8.
 */
const signed = (value: number): string => decimal(value, { signDisplay: 'exceptZero' });

/**
 * Expects a real study id. Ids come from TREES, from requirements() or from a selection that
 * rsPick has checked with node().
 */
const place = (id: string): StudyNode => node(id)!;
const name = (id: string): string => label(own(TECH, id));
const price = (phone: Phone, id: string): Cost | null => own(phone.m.researchCosts, id) ?? null;
const level = (phone: Phone, id: string): string => `${rank(phone.m, id)} / ${place(id).max}`;
const share = (phone: Phone, id: string): string => meter(rank(phone.m, id) / place(id).max);
const done = (phone: Phone, tree: TreeId): number => TREES[tree].ids.reduce((sum, id) => sum + rank(phone.m, id), 0);
const isPolicy = (id: string): boolean => place(id).i >= FIRST_POLICY;
const complete = (phone: Phone, id: string): boolean => rank(phone.m, id) >= place(id).max;
/**
 * A price that names no laboratory level counts as 0 and so never locks a study.
 */
const missesLab = (phone: Phone, cost: Cost | null): boolean => (cost?.lab ?? 0) > phone.m.buildings.lab;
/**
 * Leaves a running study out of account; nextLevel() adds that condition for its button.
 */
const ready = (phone: Phone, id: string): boolean =>
  !complete(phone, id) && unlocked(phone.m, id) && afford(phone, price(phone, id));
/**
 * Measured in world time, unlike switchWait(), which uses the calendar. Callers make sure that a
 * study is running, since without one the result would be below zero.
 */
const timeLeft = (phone: Phone): string => clock((phone.m.study?.end ?? 0) - phone.v.time);
/**
 * Zero means that the tree's policy may change now, also when the tree has no policy in force.
 */
const switchWait = (phone: Phone, tree: TreeId): number =>
  Math.max(0, (phone.m.researchFocus[tree]?.until ?? 0) - phone.m.calendar);

const studyLink = (id: string, text: string): string => go('rsPick', text, id);

/**
 * The time bar divides by at least 1, so a study whose start and end coincide does not divide by
 * zero.
 */
function runningStudy(phone: Phone): string {
  const { study, alliance } = phone.m;
  if (!study) return '';
  return panel(`
    ${row(
      `<span><small>${t('Recherche en cours', 'In progress')}</small><br><b>${name(study.id)}</b></span>`,
      button('rsPick', `${timeLeft(phone)} ›`, { id: study.id, spoken: `${name(study.id)} · ${timeLeft(phone)}` }),
    )}
    <div class="time">${meter((phone.v.time - study.start) / Math.max(1, study.end - study.start))}</div>
    ${fastButtons(phone, 'study')}
    ${alliance ? go('pgAid', t('Entraide de l’alliance', 'Alliance help')) : ''}
  `);
}

// The chart.

function header(phone: Phone): string {
  const total = TREE_IDS.reduce((sum, tree) => sum + done(phone, tree), 0);
  const top = TREE_IDS.length * TREE_LEVELS;
  return panel(`
    ${row(`<b>${t('Laboratoire', 'Laboratory')}</b> <b class="vr-level">${phone.m.buildings.lab}</b>`, `<b>${total} / ${top}</b>`)}
    ${meter(total / top)}
  `);
}

function treeTab(phone: Phone, tree: TreeId): string {
  const { shownTree } = phone.chosen.research;
  const levels = done(phone, tree);
  // Rounded down, so that 100 per cent appears only once every level of the tree is learned.
  const percent = Math.floor((100 * levels) / TREE_LEVELS);
  return button(
    'rsTree',
    `${cell(true, tree, TREE_COLUMN)}<b>${label(TREES[tree])}</b><small>${percent} %</small>${meter(levels / TREE_LEVELS)}`,
    { id: tree, pressed: tree === shownTree, attributes: `title="${levels} / ${TREE_LEVELS}"` },
  );
}

/** A study's state as a word, and as the class of its tile. */
function state(phone: Phone, id: string): [text: string, cls: string] {
  // The first match wins, so the order counts. A running study shows its time left whatever else
  // holds, and a policy in force must be caught before the test for completed studies, which would
  // call it merely learned. A study without a price skips the locked state.
  const cost = price(phone, id);
  if (phone.m.study?.id === id) return [timeLeft(phone), 'active'];
  if (isPolicy(id) && active(phone.m, id)) return [t('Active', 'Active'), 'active'];
  if (complete(phone, id)) return [isPolicy(id) ? t('Apprise', 'Learned') : t('Maximum', 'Max'), 'done'];
  if (cost && (!unlocked(phone.m, id) || missesLab(phone, cost))) return [t('Prérequis', 'Requires'), 'locked'];
  return ready(phone, id) ? [t('Accessible', 'Available'), 'ready'] : [t('Coût', 'Cost'), ''];
}

function tile(phone: Phone, id: string): string {
  const [text, cls] = state(phone, id);
  return button(
    'rsPick',
    `${studyPicture(place(id))}<b>${name(id)}</b><span>${level(phone, id)}</span><small>${text}</small>${share(phone, id)}`,
    { id, look: `rs-tile ${cls}` },
  );
}

/**
 * Relies on the seven positions of a tree: two base studies, the two that build on them, the
 * junction that needs both, and two policies. The lines show the nearest prerequisites only; a
 * policy also needs studies of the first two rows, which its detail page lists.
 */
function chart(phone: Phone): string {
  const { shownTree } = phone.chosen.research;
  const tiles = TREES[shownTree].ids.map((id) => tile(phone, id));
  const pair = (first: number) => `<div class="vr-two">${tiles[first]}${tiles[first + 1]}</div>`;
  return `<section class="rs-chart">${pair(0)}${link('straight')}${pair(2)}${link('merge')}${tiles[4]}${link('fork')}${pair(5)}</section>`;
}

function science(phone: Phone): string {
  const { shownTree } = phone.chosen.research;
  const policy = phone.m.researchFocus[shownTree]?.id;
  const { specialty } = phone.m;
  return `
    ${header(phone)}
    ${runningStudy(phone)}
    <div class="rs-trees">${TREE_IDS.map((tree) => treeTab(phone, tree)).join('')}</div>
    ${chart(phone)}
    <p>${t(
      'Touche une recherche pour voir son coût et ses prérequis. Les deux dernières sont des politiques. Une seule peut être active dans cette branche.',
      'Tap a study for its cost and prerequisites. The final two are policies. Only one can be active in this branch.',
    )}</p>
    ${policy ? studyLink(policy, `${t('Politique active', 'Active policy')} · ${name(policy)}`) : ''}
    ${go('rsSpecialty', t('Spécialisation générale', 'Commander specialty') + (specialty ? ` · ${label(own(SPECS, specialty))}` : ''))}
    ${button('building', t('Améliorer le laboratoire', 'Upgrade laboratory'), { id: 'lab', look: 'vr-wide' })}
  `;
}

// One study.

function effect(phone: Phone, id: string): string {
  // Policies have no levels.
  const gain = own(STUDY_GAINS, id);
  if (!gain || place(id).i >= FIRST_POLICY) return '';
  const unit = own(UNITS, id);
  // The value is the whole bonus at a level, not the step: agronomy at 12 with 8 per cent a level
  // reads +96 %, then +104 % for the next. Studies listed in UNITS show a bare count instead.
  const value = (at: number) => signed(at * gain) + (unit ? '' : ' %');
  const now = rank(phone.m, id);
  const next = complete(phone, id) ? '' : ` → <b class="vr-good">${value(now + 1)}</b>`;
  return row(t(...(unit ?? (['Bonus cumulé', 'Total modifier'] as const))), `<span><b>${value(now)}</b>${next}</span>`);
}

function studyHeader(phone: Phone, id: string): string {
  const { tree } = place(id);
  return panel(`
    ${caption(studyPicture(place(id)), `${label(TREES[tree])} · ${level(phone, id)}`, name(id), desc(own(TECH, id)))}
    ${inWorld(phone, `study.${id as StudyId}`)}
    ${effect(phone, id)}
    ${share(phone, id)}
  `);
}

/**
 * Covers three cases in turn: the policy is in force, it is not learned yet, or it can be switched
 * to. Only the last one draws the buttons. For an unlearned policy the price and prerequisites
 * come from nextLevel() further down the page.
 */
function policyCard(phone: Phone, id: string): string {
  const { tree } = place(id);
  const current = phone.m.researchFocus[tree]?.id;
  const minutes = SWITCH_SECONDS / 60;
  const help = `<p>${t(
    `La première politique apprise dans une branche s’active immédiatement. Tu peux étudier l’autre et alterner ensuite. Après chaque changement, attends ${minutes} minutes avant de changer à nouveau dans cette branche.`,
    `The first policy learned in a branch activates immediately. Learn both to switch between them. After switching, wait ${minutes} minutes before switching again in this branch.`,
  )}</p>`;
  if (current === id) return panel(`<b class="vr-good">✓ ${t('Politique active', 'Active policy')}</b>${help}`);
  if (!rank(phone.m, id)) {
    const kept = t(
      'Tu gardes ta politique actuelle jusqu’au changement.',
      'Your current policy remains active until you switch.',
    );
    return panel(help + (current ? `<p>${kept}</p>` : ''));
  }
  const wait = switchWait(phone, tree);
  const lost = (policy: string) =>
    `<p>${t('Tu perdras le bonus de ', 'You will lose the bonus from ')}${name(policy)}. ${desc(own(TECH, policy))}</p>`;
  // The first tap only arms the switch, and the redrawn card then offers confirm() in its place.
  // Both stay disabled while the tree's wait lasts.
  const ask = () =>
    control(phone, 'rsConfirm', t('Activer cette politique', 'Activate this policy'), { id, disabled: wait > 0 });
  const confirm = () =>
    control(phone, 'switchResearch', t('Confirmer le changement', 'Confirm switch'), { id, disabled: wait > 0 }) +
    button('rsCancel', t('Annuler', 'Cancel'), { look: 'vr-wide' });
  return panel(`
    ${help}
    ${current ? lost(current) : ''}
    ${wait ? row(t('Changement dans ', 'Switch in '), `<span class="vr-gold">${clock(wait)}</span>`) : ''}
    ${armed(phone, SWITCH) ? confirm() : ask()}
  `);
}

/** What the next headquarters will lack once this study is paid; only for large towns and prices that matter. */
function budget(phone: Phone, cost: Cost): string {
  const { buildings, buildCosts, jobs, study } = phone.m;
  const next = buildCosts.hq;
  // Says nothing while a study runs, while headquarters is already being built, or when the study
  // cannot be paid for anyway.
  if (!next || study || buildings.hq < BUDGET_LEVEL || jobs.some((job) => job.id === 'hq') || !canPay(phone, cost))
    return '';
  const list = (['food', 'metal'] as const)
    .map((key) => ({ key, lack: Math.ceil(next[key] + cost[key] - phone.m[key]) }))
    .filter(({ key, lack }) => lack > 0 && cost[key] >= BUDGET_SHARE * next[key])
    .map(({ key, lack }) => `${icon(key)} ${n(lack)}`);
  if (!list.length) return '';
  return `<p class="vr-note">${t('Après cette étude, il te manquera encore ', 'After funding this study, you’ll still need ')}${list.join(' · ')}${t(
    ' pour le prochain QG au tarif actuel.',
    ' for the next HQ at its current price.',
  )}</p>`;
}

function nextLevel(phone: Phone, id: string, cost: Cost): string {
  const { study, buildings } = phone.m;
  const next = rank(phone.m, id) + 1;
  // Names the first obstacle found, from the busy laboratory through prerequisites to resources,
  // so a player sees one reason at a time.
  const text = () => {
    if (study) return t('Laboratoire occupé', 'Laboratory busy');
    if (!unlocked(phone.m, id) || missesLab(phone, cost)) return t('Prérequis manquants', 'Requirements not met');
    if (!afford(phone, cost)) return t('Ressources insuffisantes', 'Insufficient resources');
    return `${t('Rechercher', 'Research')} · ${next}`;
  };
  const lab = () => go('building', `${t('Laboratoire requis', 'Laboratory required')} · ${cost.lab}`, 'lab');
  // Lists the needs of the next level, not of the current one, with a tick on those already met.
  // Each line leads to the study it names.
  const needs = requirements(id, next).map(([need, least]) => {
    const have = rank(phone.m, need);
    return studyLink(need, `${have >= least ? '✓ ' : ''}${name(need)} · ${have} / ${least}`);
  });
  return panel(`
    ${row(`<b>${t('Niveau suivant', 'Next level')}</b>`, `<b class="vr-level up">${next}</b>`)}
    ${costLine(phone, cost)}
    ${budget(phone, cost)}
    ${control(phone, 'research', text(), { id, disabled: !ready(phone, id) || !!study })}
    ${(cost.lab ?? 0) > buildings.lab ? lab() : ''}
    ${needs.join('')}
    ${canPay(phone, cost) ? '' : go('treasury', t('Consulter les ressources', 'View resources'))}
  `);
}

/**
 * Reads requirements() backwards to find unfinished studies whose next level needs this one. For
 * agronomy in the city tree these are irrigation and abundance, until they are complete.
 */
function related(phone: Phone, id: string): string {
  const studies = TREES[place(id).tree].ids.filter(
    (other) => !complete(phone, other) && requirements(other, rank(phone.m, other) + 1).some(([need]) => need === id),
  );
  if (!studies.length) return '';
  const links = studies.map((other) => studyLink(other, name(other)));
  return panel(`<h3>${t('Recherches liées', 'Related studies')}</h3>${links.join('')}`);
}

/**
 * The next level is left out when the study has no price or is itself the one running, since
 * runningStudy() already shows it.
 */
function detail(phone: Phone): string {
  const { selected } = phone.chosen.research;
  const cost = price(phone, selected);
  return `
    ${studyHeader(phone, selected)}
    ${runningStudy(phone)}
    ${isPolicy(selected) ? policyCard(phone, selected) : ''}
    ${cost && phone.m.study?.id !== selected ? nextLevel(phone, selected, cost) : ''}
    ${related(phone, selected)}
    ${button('rsReturn', t('Retour à l’arbre', 'Return to tree'), { look: 'vr-wide' })}
  `;
}

// The specialty.

const SPECIALTY_SIGNS: Record<string, string> = { builder: 'buildings', marshal: 'march', merchant: 'harvest' };

function specialtyRow(phone: Phone, id: string): string {
  const { specialty, specialtyReady } = phone.m;
  const current = id === specialty;
  // Disabled while busy() holds, before the specialty may change again, and on the one already
  // chosen.
  const choose = control(phone, 'specialize', current ? '✓' : t('Choisir', 'Select'), {
    id,
    look: current ? 'on' : '',
    disabled: busy(phone) || !specialtyReady || current,
    about: label(SPECS[id]),
  });
  return panel(`<h3>${icon(SPECIALTY_SIGNS[id]!)}${label(SPECS[id])}</h3>${row(`<p>${desc(SPECS[id])}</p>`, choose)}`);
}

function specialties(phone: Phone): string {
  const { fastTimers, specialtyLeft } = phone.m;
  return `
    <p>${t(
      'Une spécialisation générale en plus des quatre politiques. Les armées doivent être rentrées pour changer. Chaque choix dure au moins ',
      'Choose a commander specialty alongside the four policies. All armies must be home to switch. Each choice lasts at least ',
    )}${fastTimers ? t(`${FAST_WAIT} secondes.`, `${FAST_WAIT} seconds.`) : t('24 h.', '24 hours.')}</p>
    ${specialtyLeft > 0 ? panel(row(t('Changement dans ', 'Switch in '), `<span class="vr-gold">${clock(specialtyLeft)}</span>`)) : ''}
    ${Object.keys(SPECS)
      .map((id) => specialtyRow(phone, id))
      .join('')}
  `;
}

export const dialogs: Screens['dialogs'] = {
  science,
  rsDetail: detail,
  rsSpecialty: specialties,
};

export const taps: Screens['taps'] = {
  rsTree(phone, id) {
    // Ids that are not a tree are ignored, because chart() looks the shown tree up in TREES
    // without a check.
    if (Object.hasOwn(TREES, id)) phone.chosen.research.shownTree = id as TreeId;
  },
  rsPick(phone, id) {
    const study = node(id);
    if (!study) return;
    phone.chosen.research.selected = id;
    // Links can lead to a study of another tree, so the chart behind the page is moved along with
    // the selection.
    phone.chosen.research.shownTree = study.tree;
    openDialog(phone, 'rsDetail');
    scrollTop(phone);
  },
  rsReturn: back,
  rsConfirm: (phone) => arm(phone, SWITCH),
  rsCancel() {},
  switchResearch(phone, id) {
    // The order goes out only if the first tap was made and the id is the policy whose page is
    // open, so a leftover button cannot switch to another one.
    if (!armed(phone, SWITCH) || id !== phone.chosen.research.selected || unavailable(phone)) return;
    phone.send({ type: 'switchResearch', id });
  },
  research: sendsId('research'),
  specialize: sendsId('specialize'),
};
