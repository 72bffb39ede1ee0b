import { HEROES } from '../../ground/vocabulary.ts';
import type { PanelContext, PanelExtension } from '../kit/context.ts';
import { own } from '../kit/display.ts';
import { caption } from '../kit/pieces.ts';
import { aidPanel } from '../../progression/aid/panel.ts';
import { clinicPanel } from '../../progression/clinic/panel.ts';
import { erasPanel } from '../../progression/eras/panel.ts';
import { masteryPanel } from '../../progression/hero-mastery/panel.ts';
import { forgePanel } from '../../progression/relic-forge/panel.ts';
import { corpsPanel } from '../../progression/specialists/panel.ts';
import { size, tierFor } from '../../progression/specialists/rules.ts';
import { type Branch, CORPS } from '../../progression/specialists/tables.ts';
import { branchPicture, DEVELOPMENT, development, freshSelection, illustration, numeral } from './display.ts';
import { worksScreen } from './works.ts';

export interface ProgressionPanel extends PanelExtension {
  /** What permanent progression adds to a building's sheet. */
  building(id: string): string;
  /** Leads to the infirmary; only with a bed in use, unless forced. */
  clinicCard(force?: boolean): string;
  /** Leads to the alliance's help; only within an alliance. */
  aidCard(): string;
}

const SCHOOLS = Object.fromEntries(Object.entries(CORPS).map(([branch, { site }]) => [site, branch as Branch]));

/** Town, troops and heroes as they grow for good: eight dialogs that share what the player has selected. */
export function makeProgression(ui: PanelContext): ProgressionPanel {
  const { t } = ui;
  const dev = development(ui);
  const { selection } = dev;
  const aid = aidPanel(dev);
  const clinic = clinicPanel(dev, aid);
  const eras = erasPanel(dev);
  const forge = forgePanel(dev);
  const works = worksScreen(dev, { ...eras, ...forge, ...clinic, ...aid });
  const sections = [
    works,
    corpsPanel(dev, clinic.clinicCard),
    masteryPanel(dev, forge.forgeSummary),
    forge,
    eras,
    clinic,
    aid,
  ];
  const panels = Object.assign({}, ...sections.map((section) => section.panels));
  const taps = Object.assign({}, ...sections.map((section) => section.taps));

  function schoolLink(branch: Branch): string {
    const tier = tierFor(ui.m, branch);
    const state = tier ? `${t('Palier ', 'Tier ')}${numeral(tier)}` : dev.siteState(CORPS[branch].site);
    const name = t('Former et promouvoir', 'Train and promote');
    return dev.link('pgSchool', caption(branchPicture(branch), ui.label(CORPS[branch]), name, state), branch);
  }

  const troopsLink = () => ui.go('pgArmy', t('Troupes et priorités', 'Troops and priorities'));
  const townLink = () => ui.go('pgWorks', t('Voir le développement de la ville', 'View city development'));

  const bySite: Record<string, () => string> = {
    hospital: () => clinic.clinicCard(true),
    refinery: works.refining,
    academyhall: () => ui.go('pgHeroes', t('Choisir les talents', 'Choose talents')),
    command: troopsLink,
    barracks: troopsLink,
    hq: () => eras.eraSummary() + ui.go('pgWorks', t('Développement de la ville', 'City development')),
    workshop: forge.forgeSummary,
    vault: townLink,
    bureau: townLink,
    ...Object.fromEntries(Object.entries(SCHOOLS).map(([site, branch]) => [site, () => schoolLink(branch)])),
  };

  return {
    headings: () => ({
      pgWorks: t('Développement de la base', 'Base development'),
      pgArmy: t('Corps d’armée', 'Army branches'),
      pgHeroes: t('Maîtrise des héros', 'Hero mastery'),
      pgMentor: `${ui.label(own(HEROES, selection.hero))} · Talents`,
      pgForge: t('Forge des reliques', 'Relic forge'),
      pgEras: t('Époques de la ville', 'City eras'),
      pgClinic: dev.siteName('hospital'),
      pgAid: t('Entraide de l’alliance', 'Alliance help'),
    }),
    panels: () => panels,
    clinicCard: clinic.clinicCard,
    aidCard: aid.aidCard,

    home() {
      const { doctrines, regiments, jobs, builders } = ui.m;
      // Saves of older games have no doctrines until their first load.
      if (!doctrines) return '';
      const ready = dev.ownedHeroes().filter(dev.talentReady).length;
      const state = `${jobs.length}/${builders} ${t('chantiers actifs', 'active projects')} · ${ready} ${t('héros avec un talent disponible', 'heroes ready for a talent')}`;
      const name = `${size(regiments)} ${t('spécialistes', 'specialists')}`;
      return ui.panel(caption(illustration(DEVELOPMENT), t('Développement', 'Development'), name, state) + dev.tabs());
    },

    building(id) {
      if (!ui.m.doctrines) return '';
      const job = ui.m.jobs.find((entry) => entry.id === id);
      return (job ? ui.panel(works.speedup(job)) : '') + (own(bySite, id)?.() ?? '');
    },

    click(action, id) {
      if (!action.startsWith('pg')) return false;
      const armed = selection.confirm;
      selection.confirm = '';
      const tap = own<(id: string, armed: string) => void>(taps, action);
      tap?.(id, armed);
      return !!tap;
    },

    reset() {
      Object.assign(selection, freshSelection());
    },
  };
}
