import { caption, picture, rows } from '../../phone/kit/pieces.ts';
import type { AidPanel } from '../aid/panel.ts';
import { type Development, numeral, type Section } from '../../phone/development/display.ts';
import { isBranch, size } from '../specialists/rules.ts';
import { CORPS } from '../specialists/tables.ts';
import { affordableBatch, beds, occupied, treatment, type WoundedGroup } from './rules.ts';

/** The infirmary's cell, and the sheets by its level. */
const CELL = 5;
const LOOKS = [
  { level: 18, sheet: 'village-ascended' },
  { level: 8, sheet: 'village-elite' },
  { level: 0, sheet: 'upgrades' },
];

export interface ClinicPanel extends Section {
  /** A card that leads to the infirmary; only with a bed in use, unless forced. */
  clinicCard(force?: boolean): string;
}

/** The infirmary: beds, the treatment under way and the next one. */
export function clinicPanel(dev: Development, aid: AidPanel): ClinicPanel {
  const { ui, selection } = dev;
  const { t } = ui;

  const look = (): string => {
    const { sheet } = LOOKS.find(({ level }) => ui.m.buildings.hospital >= level)!;
    return picture(sheet, 3, 2, CELL);
  };
  const filled = (): string => `${occupied(ui.m)} / ${beds(ui.m)}`;
  const waiting = (): string => `${ui.m.wounded.count} ${t('en attente', 'waiting')}`;

  function clinicCard(force = false): string {
    const { wounded, healing } = ui.m;
    if (!wounded || (!force && !occupied(ui.m))) return '';
    const state = healing
      ? `${healing.count} ${t('en soins', 'in treatment')} · ${dev.timeLeft(healing)}`
      : t('Organiser les soins', 'Manage treatment');
    return dev.link('pgClinic', caption(look(), `${dev.siteName('hospital')} · ${filled()}`, waiting(), state));
  }

  function groupRows({ count, roster }: WoundedGroup): string {
    const lines = Object.entries(roster)
      .map(([key, soldiers]) => ({ branch: key.slice(0, -1), grade: Number(key.at(-1)), soldiers }))
      .sort((a, b) => b.grade - a.grade)
      .map(({ branch, grade, soldiers }) =>
        ui.row(`${isBranch(branch) ? ui.label(CORPS[branch]) : ''} · ${numeral(grade)}`, `<b>${soldiers}</b>`),
      );
    const recruits = count - size(roster);
    if (recruits > 0) lines.push(ui.row(t('Recrues ordinaires', 'Basic recruits'), `<b>${recruits}</b>`));
    return lines.length ? rows(...lines) : '';
  }

  function header(): string {
    const { hospital } = ui.m.buildings;
    return ui.panel(`
      ${caption(
        look(),
        `${dev.siteName('hospital')} · ${dev.level(hospital)}`,
        `${filled()} ${t('lits occupés', 'beds occupied')}`,
        waiting(),
      )}
      ${ui.meter(occupied(ui.m) / Math.max(1, beds(ui.m)))}
    `);
  }

  function underTreatment(): string {
    const { healing } = ui.m;
    if (!healing) return '';
    const row = ui.m.aid.own.find(({ key }) => key === 'heal');
    return ui.panel(`
      ${ui.title(
        `${t('Retour en garnison', 'Return to garrison')} · ${dev.timeLeft(healing)}`,
        `${healing.count} ${t('en soins', 'in treatment')}`,
      )}
      ${dev.bar(healing)}
      ${groupRows(healing)}
      ${row ? aid.aidButton(row) : ''}
    `);
  }

  function batch(): string {
    const max = treatment(ui.m, ui.m.capacity)?.max ?? 0;
    if (!max) {
      const full = t(
        'Garnison complète. Agrandis la caserne ou le dépôt pour accueillir les blessés.',
        'Garrison full. Upgrade the barracks or depot to make room.',
      );
      return dev.notice(full) + dev.siteLink('barracks', dev.siteName('barracks'));
    }
    const affordable = affordableBatch(ui.m, ui.m.capacity);
    const count = Math.max(1, Math.min(max, selection.patients ?? affordable));
    const offer = treatment(ui.m, ui.m.capacity, count)!;
    const payable = dev.funds(offer);
    const choice = (size: number, text: string, disabled = false, name = '') =>
      ui.button('pgPatients', text, '', disabled, size, name && `aria-label="${name}"`);
    return `
      <div class="vr-steps">
        ${choice(count - 1, '−', count === 1, t('Réduire', 'Decrease'))}
        <b>${count} / ${max}</b>
        ${choice(count + 1, '+', count === max, t('Augmenter', 'Increase'))}
      </div>
      <div class="vr-three">
        ${choice(1, t('Un', 'One'))}
        ${choice(Math.ceil(max / 2), '½')}
        ${choice(affordable || max, 'Max')}
      </div>
      ${dev.price(offer)}
      ${ui.control('pgHeal', `${t('Soigner', 'Treat')} · ${count}`, !payable, count)}
      ${payable ? '' : dev.notice(t('Ressources insuffisantes pour ce groupe.', 'Insufficient resources for this group.'))}
    `;
  }

  function waitingRoom(): string {
    const { wounded, healing } = ui.m;
    const heading = wounded.count
      ? `${t('Blessés', 'Wounded')} · ${wounded.count}`
      : t('Aucun blessé en attente', 'No patients waiting');
    return ui.panel(`
      ${ui.title(t('En attente', 'Waiting'), heading)}
      ${groupRows(wounded)}
      ${wounded.count && !healing ? batch() : ''}
    `);
  }

  const rules = (): string =>
    ui.panel(`
      <p>${t(
        'Les blessés gardent leur spécialité. Les grades élevés sont prioritaires. Un soin réserve une place en garnison et occupe un lit jusqu’au retour.',
        'Wounded troops keep their specialty. Higher grades have priority. Treatment reserves a garrison slot and occupies a bed until discharge.',
      )}</p>
      <p>${t(
        'Sans lit libre, les pertes supplémentaires sont définitives. Améliore l’infirmerie et la médecine pour accueillir et soigner davantage de soldats.',
        'When every bed is full, further casualties are permanent. Upgrade the infirmary and medicine to admit and treat more soldiers.',
      )}</p>
      ${dev.siteLink('hospital', t('Améliorer l’infirmerie', 'Upgrade infirmary'))}
    `);

  return {
    clinicCard,
    panels: { pgClinic: () => header() + underTreatment() + waitingRoom() + rules() },
    taps: {
      pgPatients(id) {
        selection.patients = Number(id);
      },
      pgHeal(id) {
        ui.send({ type: 'heal', count: Number(id) });
        selection.patients = null;
      },
    },
  };
}
