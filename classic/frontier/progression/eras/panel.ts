import { caption, picture, plaque } from '../../phone/kit/pieces.ts';
import { type Development, numeral, type Section } from '../../phone/development/display.ts';
import { charterCost, eraFor } from './rules.ts';
import { CHARTER_CORES, CHARTERS, type CharterId, ERAS } from './tables.ts';

const eraPicture = (era: number): string => picture('eras', 3, 2, era);

export interface ErasPanel extends Section {
  /** A card that leads to the eras. */
  eraSummary(): string;
}

/** The town's eras, and the charter that each of them adopts. */
export function erasPanel(dev: Development): ErasPanel {
  const { ui, selection } = dev;
  const { t } = ui;

  const current = (): number => eraFor(ui.m.buildings.hq);
  const eraTitle = (era: number): string => `${t('Époque ', 'Era ')}${numeral(era + 1)}`;

  function eraSummary(): string {
    const era = current();
    const open = ui.m.charters.slice(0, era + 1).filter((charter) => !charter).length;
    const sub = open
      ? `${open} ${t('choix de ville en attente', 'city choices available')}`
      : t('Voir les chartes de la ville', 'View city charters');
    return dev.link('pgEras', caption(eraPicture(era), eraTitle(era), ui.label(ERAS[era]), sub));
  }

  function skyline(): string {
    const era = current();
    const next = ERAS[era + 1];
    return plaque(
      eraPicture(era),
      `<div>${ui.title(`${dev.hq(ui.m.buildings.hq)} · ${eraTitle(era)}`, ui.label(ERAS[era]))}</div>
      <p>${next ? `${ui.label(next)} · ${dev.hq(next.hq)}` : t('Dernière époque atteinte.', 'Final era reached.')}</p>`,
    );
  }

  function rules(): string {
    const wait = ui.m.fastTimers ? t('2 secondes', '2 seconds') : t('30 minutes', '30 minutes');
    return ui.panel(`
      <p>${t(
        'Adopte une charte par époque. Le premier choix est gratuit. Les effets des époques se cumulent et restent acquis entre les saisons.',
        'Adopt one charter per era. The first choice is free. Benefits stack across eras and carry over to the next season.',
      )}</p>
      <p>${t('Après ', 'After ')}${wait}${t(
        ', tu peux remplacer une charte pour 12 noyaux. Les travaux déjà lancés gardent leur coût et leur durée.',
        ', you can replace a charter for 12 cores. Existing projects keep their original cost and duration.',
      )}</p>
      ${dev.siteLink('hq', t('Développer le QG', 'Upgrade headquarters'))}
    `);
  }

  function charter(era: number, id: CharterId): string {
    const { charters, charterUntil, calendar, cores } = ui.m;
    const chosen = charters[era] === id;
    const locked = era > current();
    const wait = charterUntil[era] - calendar;
    const armed = selection.confirm === `charter:${id}`;
    const caption = (): string => {
      if (chosen) return `✓ ${t('En vigueur', 'Active')}`;
      if (locked) return dev.hq(ERAS[era].hq);
      if (wait > 0) return `${t('Changer dans ', 'Change in ')}${ui.clock(wait)}`;
      if (armed) return t('Confirmer', 'Confirm');
      if (charters[era]) return t(`Remplacer · ${CHARTER_CORES} noyaux`, `Replace · ${CHARTER_CORES} cores`);
      return t('Adopter', 'Adopt');
    };
    return ui.control(
      'pgCharter',
      `<b>${ui.label(CHARTERS[id])}</b><span>${ui.desc(CHARTERS[id])}</span><small>${caption()}</small>`,
      chosen || locked || wait > 0 || cores < charterCost(ui.m, era),
      id,
      `pg-choice${chosen ? ' learned' : ''}${armed ? ' armed' : ''}`,
    );
  }

  function era(index: number): string {
    const { hq, choices } = ERAS[index];
    const adopted = choices.find((id) => id === ui.m.charters[index]);
    const status = () => {
      if (index > current()) return dev.hq(hq);
      return adopted ? t('Charte active', 'Active charter') : t('Premier choix gratuit', 'First choice free');
    };
    return ui.panel(`
      ${caption(
        eraPicture(index),
        `${numeral(index + 1)} · ${status()}`,
        ui.label(ERAS[index]),
        adopted ? ui.label(CHARTERS[adopted]) : '',
      )}
      <div class="vr-two">${choices.map((id) => charter(index, id)).join('')}</div>
    `);
  }

  return {
    eraSummary,
    panels: { pgEras: () => skyline() + rules() + ERAS.map((_, index) => era(index)).join('') },
    taps: {
      pgCharter: (id, armed) => dev.confirmed(`charter:${id}`, armed, { type: 'charter', id }),
    },
  };
}
