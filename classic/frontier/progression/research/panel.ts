import './panel.css';
import type { Cost } from '../../ground/records.ts';
import { SPECS, TECH } from '../../ground/vocabulary.ts';
import type { PanelContext, PanelExtension } from '../../phone/kit/context.ts';
import { own } from '../../phone/kit/display.ts';
import { caption, picture } from '../../phone/kit/pieces.ts';
import { fastButtons } from '../../phone/development/fast-buttons.ts';
import { active, node, rank, requirements, type StudyNode, unlocked } from './rules.ts';
import { SWITCH_SECONDS, TOP_LEVELS, TREES, type TreeId } from './tables.ts';

const TREE_IDS = Object.keys(TREES) as TreeId[];
const TREE_LEVELS = TOP_LEVELS.reduce((sum, top) => sum + top, 0);
const FIRST_POLICY = 5;

/** Headquarters level from which a study is weighed against the next one, and the share of its price that counts. */
const BUDGET_LEVEL = 15;
const BUDGET_SHARE = 0.1;

type Texts = readonly [fr: string, en: string];

/** What a level of each study adds: per cent, or units of what the text names. Policies have no levels. */
const EFFECTS: Record<string, { step: number; unit?: Texts }> = {
  agronomy: { step: 8 },
  industry: { step: 8 },
  engineering: { step: 8 },
  tactics: { step: 5 },
  cadets: { step: 5 },
  logistics: { step: 6.5 },
  prospecting: { step: 10 },
  irrigation: { step: 4 },
  recycling: { step: 4 },
  routing: { step: 4 },
  assay: { step: 4 },
  prefab: { step: -4 },
  artisan: { step: -4 },
  mentors: { step: 6 },
  archives: { step: -6 },
  command: { step: 6, unit: ['Places', 'Slots'] },
  quarters: { step: 8, unit: ['Places', 'Slots'] },
  medicine: { step: 2, unit: ['Lits', 'Beds'] },
  wards: { step: 4, unit: ['Lits', 'Beds'] },
  outposts: { step: 1, unit: ['Portée', 'Range'] },
};

/** Each position's column in its sheet; those of `ADVANCED_SHEET` lie in the advanced one. */
const COLUMNS = [0, 1, 0, 1, 2, 2, 3];
const ADVANCED_SHEET = [2, 3, 5];
const TREE_COLUMN = 3;

const cell = (advanced: boolean, tree: TreeId, column: number): string =>
  picture(advanced ? 'research-advanced' : 'research', 4, 4, TREE_IDS.indexOf(tree) * 4 + column);

const studyPicture = ({ tree, i }: StudyNode): string => cell(ADVANCED_SHEET.includes(i), tree, COLUMNS[i]);

/** The lines between two rows of the chart. */
const LINKS = {
  straight: 'M25 0V12M75 0V12',
  merge: 'M25 0V6H75V0M50 6V12',
  fork: 'M50 0V6M25 12V6H75V12',
};
const link = (shape: keyof typeof LINKS): string =>
  `<svg class="rs-link" viewBox="0 0 100 12" preserveAspectRatio="none" aria-hidden="true"><path d="${LINKS[shape]}"/></svg>`;

/** The laboratory: the chart of four trees, one study, and the commander's specialty. */
export function researchPhone(ui: PanelContext): PanelExtension {
  const { t } = ui;
  let shownTree: TreeId = 'city';
  let selected = 'agronomy';
  /** The player has said once that the policy shall change. */
  let confirming = false;

  const signed = new Intl.NumberFormat(ui.lang === 'en' ? 'en-US' : 'fr-CA', { signDisplay: 'exceptZero' });

  const place = (id: string): StudyNode => node(id)!;
  const name = (id: string): string => ui.label(own(TECH, id));
  const price = (id: string): Cost | null => own(ui.m.researchCosts, id) ?? null;
  const level = (id: string): string => `${rank(ui.m, id)} / ${place(id).max}`;
  const share = (id: string): string => ui.meter(rank(ui.m, id) / place(id).max);
  const done = (tree: TreeId): number => TREES[tree].ids.reduce((sum, id) => sum + rank(ui.m, id), 0);
  const isPolicy = (id: string): boolean => place(id).i >= FIRST_POLICY;
  const complete = (id: string): boolean => rank(ui.m, id) >= place(id).max;
  const missesLab = (cost: Cost | null): boolean => (cost?.lab ?? 0) > ui.m.buildings.lab;
  const ready = (id: string): boolean => !complete(id) && unlocked(ui.m, id) && ui.afford(price(id));
  const timeLeft = (): string => ui.clock((ui.m.study?.end ?? 0) - ui.v.time);
  const switchWait = (tree: TreeId): number => Math.max(0, (ui.m.researchFocus[tree]?.until ?? 0) - ui.m.calendar);

  const studyLink = (id: string, text: string): string => ui.go('rsPick', text, id);

  function runningStudy(): string {
    const { study, alliance } = ui.m;
    if (!study) return '';
    return ui.panel(`
      ${ui.row(
        `<span><small>${t('Recherche en cours', 'In progress')}</small><br><b>${name(study.id)}</b></span>`,
        ui.button('rsPick', `${timeLeft()} ›`, '', false, study.id),
      )}
      <div class="time">${ui.meter((ui.v.time - study.start) / Math.max(1, study.end - study.start))}</div>
      ${fastButtons(ui, 'study')}
      ${alliance ? ui.go('pgAid', t('Entraide de l’alliance', 'Alliance help')) : ''}
    `);
  }

  // The chart.

  function header(): string {
    const total = TREE_IDS.reduce((sum, tree) => sum + done(tree), 0);
    const top = TREE_IDS.length * TREE_LEVELS;
    return ui.panel(`
      ${ui.row(`<b>${t('Laboratoire', 'Laboratory')}</b> <b class="vr-level">${ui.m.buildings.lab}</b>`, `<b>${total} / ${top}</b>`)}
      ${ui.meter(total / top)}
    `);
  }

  function treeTab(tree: TreeId): string {
    const levels = done(tree);
    const percent = Math.floor((100 * levels) / TREE_LEVELS);
    return ui.button(
      'rsTree',
      `${cell(true, tree, TREE_COLUMN)}<b>${ui.label(TREES[tree])}</b><small>${percent} %</small>${ui.meter(levels / TREE_LEVELS)}`,
      '',
      false,
      tree,
      `aria-pressed="${tree === shownTree}" title="${levels} / ${TREE_LEVELS}"`,
    );
  }

  /** A study's state as a word, and as the class of its tile. */
  function state(id: string): [text: string, cls: string] {
    const cost = price(id);
    if (ui.m.study?.id === id) return [timeLeft(), 'active'];
    if (isPolicy(id) && active(ui.m, id)) return [t('Active', 'Active'), 'active'];
    if (complete(id)) return [isPolicy(id) ? t('Apprise', 'Learned') : t('Maximum', 'Max'), 'done'];
    if (cost && (!unlocked(ui.m, id) || missesLab(cost))) return [t('Prérequis', 'Requires'), 'locked'];
    return ready(id) ? [t('Accessible', 'Available'), 'ready'] : [t('Coût', 'Cost'), ''];
  }

  function tile(id: string): string {
    const [text, cls] = state(id);
    return ui.button(
      'rsPick',
      `${studyPicture(place(id))}<b>${name(id)}</b><span>${level(id)}</span><small>${text}</small>${share(id)}`,
      `rs-tile ${cls}`,
      false,
      id,
    );
  }

  function chart(): string {
    const tiles = TREES[shownTree].ids.map(tile);
    const pair = (first: number) => `<div class="vr-two">${tiles[first]}${tiles[first + 1]}</div>`;
    return `<section class="rs-chart">${pair(0)}${link('straight')}${pair(2)}${link('merge')}${tiles[4]}${link('fork')}${pair(5)}</section>`;
  }

  function science(): string {
    const policy = ui.m.researchFocus[shownTree]?.id;
    const { specialty } = ui.m;
    return `
      ${header()}
      ${runningStudy()}
      <div class="rs-trees">${TREE_IDS.map(treeTab).join('')}</div>
      ${chart()}
      <p>${t(
        'Touche une recherche pour voir son coût et ses prérequis. Les deux dernières sont des politiques. Une seule peut être active dans cette branche.',
        'Tap a study for its cost and prerequisites. The final two are policies. Only one can be active in this branch.',
      )}</p>
      ${policy ? studyLink(policy, `${t('Politique active', 'Active policy')} · ${name(policy)}`) : ''}
      ${ui.go('rsSpecialty', t('Spécialisation générale', 'Commander specialty') + (specialty ? ` · ${ui.label(own(SPECS, specialty))}` : ''))}
      ${ui.button('building', t('Améliorer le laboratoire', 'Upgrade laboratory'), 'vr-wide', false, 'lab')}
    `;
  }

  // One study.

  function effect(id: string): string {
    const gain = own(EFFECTS, id);
    if (!gain) return '';
    const value = (at: number) => signed.format(at * gain.step) + (gain.unit ? '' : ' %');
    const now = rank(ui.m, id);
    const next = complete(id) ? '' : ` → <b class="vr-good">${value(now + 1)}</b>`;
    return ui.row(
      t(...(gain.unit ?? (['Bonus cumulé', 'Total modifier'] as const))),
      `<span><b>${value(now)}</b>${next}</span>`,
    );
  }

  function studyHeader(id: string): string {
    const { tree } = place(id);
    return ui.panel(`
      ${caption(studyPicture(place(id)), `${ui.label(TREES[tree])} · ${level(id)}`, name(id), ui.desc(own(TECH, id)))}
      ${effect(id)}
      ${share(id)}
    `);
  }

  function policyCard(id: string): string {
    const { tree } = place(id);
    const current = ui.m.researchFocus[tree]?.id;
    const minutes = SWITCH_SECONDS / 60;
    const help = `<p>${t(
      `La première politique apprise dans une branche s’active immédiatement. Tu peux étudier l’autre et alterner ensuite. Après chaque changement, attends ${minutes} minutes avant de changer à nouveau dans cette branche.`,
      `The first policy learned in a branch activates immediately. Learn both to switch between them. After switching, wait ${minutes} minutes before switching again in this branch.`,
    )}</p>`;
    if (current === id) return ui.panel(`<b class="vr-good">✓ ${t('Politique active', 'Active policy')}</b>${help}`);
    if (!rank(ui.m, id)) {
      const kept = t(
        'Tu gardes ta politique actuelle jusqu’au changement.',
        'Your current policy remains active until you switch.',
      );
      return ui.panel(help + (current ? `<p>${kept}</p>` : ''));
    }
    const wait = switchWait(tree);
    const lost = (policy: string) =>
      `<p>${t('Tu perdras le bonus de ', 'You will lose the bonus from ')}${name(policy)}. ${ui.desc(own(TECH, policy))}</p>`;
    const ask = () => ui.control('rsConfirm', t('Activer cette politique', 'Activate this policy'), wait > 0, id);
    const confirm = () =>
      ui.control('switchResearch', t('Confirmer le changement', 'Confirm switch'), wait > 0, id) +
      ui.button('rsCancel', t('Annuler', 'Cancel'), 'vr-wide');
    return ui.panel(`
      ${help}
      ${current ? lost(current) : ''}
      ${wait ? ui.row(t('Changement dans ', 'Switch in '), `<span class="vr-gold">${ui.clock(wait)}</span>`) : ''}
      ${confirming ? confirm() : ask()}
    `);
  }

  /** What the next headquarters will lack once this study is paid; only for large towns and prices that matter. */
  function budget(cost: Cost): string {
    const { buildings, buildCosts, jobs, study } = ui.m;
    const next = buildCosts.hq;
    if (!next || study || buildings.hq < BUDGET_LEVEL || jobs.some((job) => job.id === 'hq') || !ui.can(cost))
      return '';
    const list = (['food', 'metal'] as const)
      .map((key) => ({ key, lack: Math.ceil(next[key] + cost[key] - ui.m[key]) }))
      .filter(({ key, lack }) => lack > 0 && cost[key] >= BUDGET_SHARE * next[key])
      .map(({ key, lack }) => `${ui.icon(key)} ${ui.n(lack)}`);
    if (!list.length) return '';
    return `<p class="vr-note">${t('Après cette étude, il te manquera encore ', 'After funding this study, you’ll still need ')}${list.join(' · ')}${t(
      ' pour le prochain QG au tarif actuel.',
      ' for the next HQ at its current price.',
    )}</p>`;
  }

  function nextLevel(id: string, cost: Cost): string {
    const { study, buildings } = ui.m;
    const next = rank(ui.m, id) + 1;
    const text = () => {
      if (study) return t('Laboratoire occupé', 'Laboratory busy');
      if (!unlocked(ui.m, id) || missesLab(cost)) return t('Prérequis manquants', 'Requirements not met');
      if (!ui.afford(cost)) return t('Ressources insuffisantes', 'Insufficient resources');
      return `${t('Rechercher', 'Research')} · ${next}`;
    };
    const lab = () => ui.go('building', `${t('Laboratoire requis', 'Laboratory required')} · ${cost.lab}`, 'lab');
    const needs = requirements(id, next).map(([need, least]) => {
      const have = rank(ui.m, need);
      return studyLink(need, `${have >= least ? '✓ ' : ''}${name(need)} · ${have} / ${least}`);
    });
    return ui.panel(`
      ${ui.row(`<b>${t('Niveau suivant', 'Next level')}</b>`, `<b class="vr-level up">${next}</b>`)}
      ${ui.cost(cost)}
      ${budget(cost)}
      ${ui.control('research', text(), !ready(id) || !!study, id)}
      ${(cost.lab ?? 0) > buildings.lab ? lab() : ''}
      ${needs.join('')}
      ${ui.can(cost) ? '' : ui.go('treasury', t('Consulter les ressources', 'View resources'))}
    `);
  }

  function related(id: string): string {
    const studies = TREES[place(id).tree].ids.filter(
      (other) => !complete(other) && requirements(other, rank(ui.m, other) + 1).some(([need]) => need === id),
    );
    if (!studies.length) return '';
    const links = studies.map((other) => studyLink(other, name(other)));
    return ui.panel(`<h3>${t('Recherches liées', 'Related studies')}</h3>${links.join('')}`);
  }

  function detail(): string {
    const cost = price(selected);
    return `
      ${studyHeader(selected)}
      ${runningStudy()}
      ${isPolicy(selected) ? policyCard(selected) : ''}
      ${cost && ui.m.study?.id !== selected ? nextLevel(selected, cost) : ''}
      ${related(selected)}
      ${ui.button('rsReturn', t('Retour à l’arbre', 'Return to tree'), 'vr-wide')}
    `;
  }

  // The specialty.

  function specialtyRow(id: string): string {
    const { specialty, specialtyReady } = ui.m;
    const current = id === specialty;
    const choose = ui.control(
      'specialize',
      current ? '✓' : t('Choisir', 'Select'),
      ui.busy() || !specialtyReady || current,
      id,
      current ? 'on' : '',
    );
    return ui.panel(ui.row(`<b>${ui.label(SPECS[id])}</b><p>${ui.desc(SPECS[id])}</p>`, choose));
  }

  function specialties(): string {
    const { fastTimers, specialtyLeft } = ui.m;
    return `
      <p>${t(
        'Une spécialisation générale en plus des quatre politiques. Les armées doivent être rentrées pour changer. Chaque choix dure au moins ',
        'Choose a commander specialty alongside the four policies. All armies must be home to switch. Each choice lasts at least ',
      )}${fastTimers ? t('2 secondes.', '2 seconds.') : t('24 h.', '24 hours.')}</p>
      ${specialtyLeft > 0 ? ui.panel(ui.row(t('Changement dans ', 'Switch in '), `<span class="vr-gold">${ui.clock(specialtyLeft)}</span>`)) : ''}
      ${Object.keys(SPECS).map(specialtyRow).join('')}
    `;
  }

  return {
    headings: () => ({
      rsDetail: t('Recherche', 'Research'),
      rsSpecialty: t('Spécialisation', 'Specialty'),
    }),
    panels: () => ({ science, rsDetail: detail, rsSpecialty: specialties }),
    click(action, id) {
      switch (action) {
        case 'rsTree':
          if (Object.hasOwn(TREES, id)) shownTree = id as TreeId;
          return true;
        case 'rsPick': {
          const study = node(id);
          if (!study) return true;
          selected = id;
          shownTree = study.tree;
          confirming = false;
          ui.open('rsDetail');
          ui.scrollTop();
          return true;
        }
        case 'rsReturn':
          ui.back();
          return true;
        case 'rsConfirm':
        case 'rsCancel':
          confirming = action === 'rsConfirm';
          return true;
        case 'switchResearch':
          if (!confirming || id !== selected || ui.unavailable()) return false;
          confirming = false;
          ui.send({ type: 'switchResearch', id });
          return true;
        default:
          return false;
      }
    },
    reset() {
      shownTree = 'city';
      selected = 'agronomy';
      confirming = false;
    },
  };
}
