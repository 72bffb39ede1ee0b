import './panel.css';
import type { PanelContext, PanelExtension } from '../../phone/kit/context.ts';
import { firstFreeArmy } from '../../phone/kit/display.ts';
import { picture, plaque } from '../../phone/kit/pieces.ts';
import { fastButtons } from '../../phone/development/fast-buttons.ts';
import { access, needed, repair } from './rules.ts';
import { type District, EFFECTS, MAX_LEVEL, ROAD_LENGTH, SITES } from './tables.ts';

export interface OutskirtsPanel extends PanelExtension {
  /** Opens a district’s dialog. */
  select(site: number): void;
}

/** Seconds of the season that a rescue needs. */
const RESCUE_SECONDS = 31;

/** Golden beacons on a road. */
const BEACONS = 3;

/** Level from which a district shines. */
const SPLENDID = 4;

/** The level that opens the next district of a road. */
const OPENING_LEVEL = 2;

const ROADS: readonly (readonly [fr: string, en: string])[] = [
  ['Route de l’eau', 'Water road'],
  ['Route des cimes', 'Summit road'],
  ['Route du ciel', 'Sky road'],
  ['Route de la victoire', 'Victory road'],
];

function look(site: number, level: number): string {
  const sheet = level === 0 ? 'outskirts-lost' : level < SPLENDID ? 'outskirts' : 'outskirts-elite';
  return picture(sheet, 4, 3, site);
}

/** The districts outside the walls: to be freed, then restored. */
export function outskirtsPhone(ui: PanelContext): OutskirtsPanel {
  const { t } = ui;
  let selected = 0;
  /** The army of the next rescue; −1 while none is chosen. */
  let army = -1;

  const outskirts = () => ui.m.outskirts;
  const levelOf = (site: number): number => outskirts().levels[site];
  const levelText = (level: number): string => `${t('Niv. ', 'Lv. ')}${level}`;

  function bonusText(site: number, level: number): string {
    const { effect, amount } = SITES[site];
    return `${t(...EFFECTS[effect])} +${amount * level}`;
  }

  /** What keeps a district out of reach; empty for an open road. */
  function obstacle(site: number): string {
    if (site % ROAD_LENGTH && levelOf(site - 1) < OPENING_LEVEL) {
      return `${ui.label(SITES[site - 1])} · ${levelText(OPENING_LEVEL)}`;
    }
    const { hq } = SITES[site];
    return ui.m.buildings.hq < hq ? `${t('QG ', 'HQ ')}${hq}` : '';
  }

  function restoration(): string {
    const { job } = outskirts();
    return job ? ui.go('ouSelect', `${ui.label(SITES[job.site])} · ${ui.clock(job.end - ui.v.time)}`, job.site) : '';
  }

  // The roads.

  function districtButton(_: District, site: number): string {
    const level = levelOf(site);
    const state = level ? levelText(level) : obstacle(site) || t('À libérer', 'Rescue');
    const ready = !level && access(ui.m, site);
    const text = `${look(site, level)}<b>${ui.label(SITES[site])}</b><small>${state}</small>`;
    return ui.button('ouSelect', text, ready ? 'ready' : '', false, site);
  }

  function home(): string {
    const freed = outskirts().levels.filter(Boolean).length;
    const districts = SITES.map(districtButton);
    const road = (name: (typeof ROADS)[number], i: number) => {
      const part = districts.slice(i * ROAD_LENGTH, (i + 1) * ROAD_LENGTH);
      return ui.panel(`<h3>${t(...name)}</h3><div class="ou-road">${part.join('')}</div>`);
    };
    return `
      ${ui.panel(`
        ${ui.row(`<b>${t('La ceinture de la ville', 'Around the city')}</b>`, `<b>${freed} / ${SITES.length}</b>`)}
        ${ui.meter(freed / SITES.length)}
        <p>${t(
          'Sauve les équipes derrière les portes dorées et bats le gardien. Rénove chaque quartier au niveau 2 pour ouvrir la route suivante. Les quatre routes sont indépendantes.',
          'Rescue the crews at the gold markers and beat the guardian. Restore each district to level 2 to open the next stretch. The four roads are independent.',
        )}</p>
        ${restoration()}
      `)}
      ${ROADS.map(road).join('')}
    `;
  }

  // An occupied district.

  function departure(): string {
    const late = ui.v.left < RESCUE_SECONDS;
    const reason = ui.sortie.reason(army);
    const choice = ({ army: index }: { army: number }) =>
      ui.button(
        'ouArmy',
        `<b>${ui.armyName(index)}</b><small>${ui.sortie.formation(index)}</small>`,
        '',
        false,
        index,
        `aria-pressed="${index === army}"`,
      );
    const text = () => {
      if (late) return t('Attends la prochaine saison', 'Wait for next season');
      return reason || t('Libérer le quartier', 'Free district');
    };
    return `
      <div class="vr-three">${ui.m.armies.map(choice).join('')}</div>
      ${ui.sortie.panel(army)}
      ${ui.control('ouFree', text(), late || reason !== '', selected)}
    `;
  }

  function rescue(): string {
    if (army < 0) army = firstFreeArmy(ui);
    const reason = obstacle(selected);
    const battle = ui.v.battles.find((entry) => entry.id === ui.m.id && entry.expedition);
    const action = () => {
      if (reason) return `<p class="vr-note"><b>${t('Requis · ', 'Requires · ')}${reason}</b></p>`;
      if (battle)
        return ui.button('ouWatch', t('Combat en cours', 'Battle in progress'), 'vr-go vr-wide', false, battle.army);
      return departure();
    };
    return ui.panel(`
      <h3>${t('Mission de sauvetage', 'Rescue mission')}</h3>
      <p>${t(
        'Passe par les portes marquées d’une balise dorée et vaincs le gardien. Tes troupes reviennent sans pertes.',
        'Take the gates marked with a gold beacon and defeat the guardian. All troops return safely.',
      )}</p>
      ${ui.row(t('Équipes à sauver', 'Crews required'), `<b>${needed(selected)} / ${BEACONS}</b>`)}
      ${ui.row(t('Bonus permanent', 'Permanent bonus'), `<b>${bonusText(selected, 1)}</b>`)}
      ${action()}
    `);
  }

  // A freed district.

  function underway(): string {
    const job = outskirts().job!;
    const done = (ui.v.time - job.start) / (job.end - job.start);
    return `
      ${restoration()}
      <div class="time">${ui.meter(done)}</div>
      ${job.site === selected ? fastButtons(ui, 'district') : ''}
    `;
  }

  function offer(cost: NonNullable<ReturnType<typeof repair>>): string {
    const stocks = (['food', 'metal', 'cores'] as const).filter((key) => cost[key] > 0);
    const line = (key: (typeof stocks)[number]) => {
      const lack = Math.ceil(cost[key] - ui.m[key]);
      const state = lack > 0 ? `<b class="vr-low">−${ui.n(lack)}</b>` : '<i class="vr-check">✓</i>';
      return ui.row(`<span class="vr-num ${key}">${ui.icon(key)}${ui.n(ui.m[key])} / ${ui.n(cost[key])}</span>`, state);
    };
    const short = ui.m.buildings.hq < cost.hq;
    const text = short ? `${t('QG requis · ', 'HQ required · ')}${cost.hq}` : t('Rénover', 'Restore');
    return `
      ${ui.row(t('Durée', 'Duration'), `<b>${ui.clock(cost.seconds)}</b>`)}
      ${stocks.map(line).join('')}
      ${ui.control('ouRepair', text, !ui.can(cost), selected)}
    `;
  }

  function restore(level: number): string {
    const cost = repair(ui.m, selected);
    const next = () => `
      ${ui.row(t('Après travaux', 'After restoration'), `<b class="vr-good">${bonusText(selected, level + 1)}</b>`)}
      ${outskirts().job ? underway() : offer(cost!)}
      ${ui.tiny(
        t(
          'Une équipe municipale rénove un quartier à la fois, même hors ligne. Le bâtiment change d’apparence au niveau 4.',
          'One city crew restores one district at a time, even offline. Its appearance changes at level 4.',
        ),
      )}
    `;
    return ui.panel(`
      ${ui.row(t('Bonus actuel', 'Current bonus'), `<b>${bonusText(selected, level)}</b>`)}
      ${level < MAX_LEVEL ? next() : `<b class="vr-good">${t('Quartier entièrement restauré', 'Fully restored')}</b>`}
    `);
  }

  function page(): string {
    const level = levelOf(selected);
    const state = level ? `${t('Niveau ', 'Level ')}${level}` : t('Occupé', 'Occupied');
    return `
      ${plaque(look(selected, level), `<b>${ui.label(SITES[selected])} · ${state}</b>`)}
      ${level ? restore(level) : rescue()}
      ${ui.go('ouLocate', t('Situer dans ma ville', 'Find in my city'))}
      ${ui.go('ouHome', t('Toutes les routes', 'All roads'))}
    `;
  }

  function select(site: number): void {
    if (!SITES[site]) return;
    selected = site;
    army = -1;
    ui.open('ouSite');
  }

  /** Closes the dialog and goes along with an army. */
  function follow(index: number): void {
    ui.close();
    ui.track(index);
  }

  return {
    select,
    headings: () => ({ ouHome: t('Quartiers à libérer', 'Outskirts'), ouSite: ui.label(SITES[selected]) }),
    panels: () => ({ ouHome: home, ouSite: page }),
    click(action, id) {
      const number = Number(id);
      switch (action) {
        case 'ouSelect':
          select(number);
          return true;
        case 'ouArmy':
          army = number;
          return true;
        case 'ouLocate':
          ui.locateSite(SITES[selected]);
          return true;
        case 'ouRepair':
          ui.send({ type: 'restoreSite', site: number });
          return true;
        case 'ouFree':
          ui.send({ type: 'freeSite', site: number, army });
          follow(army);
          return true;
        case 'ouWatch':
          follow(number);
          return true;
        default:
          return false;
      }
    },
    reset() {
      selected = 0;
      army = -1;
    },
  };
}
