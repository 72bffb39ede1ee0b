import './panel.css';
import { GOALS, type GoalKind } from '../../missions/journal/tables.ts';
import type { PanelContext, PanelExtension } from '../../phone/kit/context.ts';
import { isAway } from '../../phone/kit/display.ts';
import { picture } from '../../phone/kit/pieces.ts';
import { affordable, chassis, type DroneCost, type DroneRecord, rank, slots, upgrade } from './rules.ts';
import { FRAMES, MODULES, MOST_LEVEL, MOST_RANK, SOURCES } from './tables.ts';

/** Cell of the parts in the modules' picture, after the six modules. */
const PARTS_CELL = 6;

const modulePicture = (cell: number): string => picture('modules', 4, 2, cell, 'dr-module');
const partsIcon = (): string => picture('modules', 4, 2, PARTS_CELL, 'dr-parts');
const framePicture = (frame: number, classes = ''): string => picture('companions', 4, 2, frame, classes);

/** The screens of the companion drone: its frame, its army and modules, and where parts come from. */
export function dronePhone(ui: PanelContext): PanelExtension {
  const { t } = ui;
  const titles = () => ({
    drHome: t('Drone compagnon', 'Companion drone'),
    drParts: t('Trouver des pièces', 'Find parts'),
  });

  const away = (army: number): boolean => isAway(ui, army);

  /** The first thing that stands between the player and a step; empty when nothing does. */
  function obstacle(drone: DroneRecord, { hq, hangar, level }: DroneCost): string {
    const { buildings } = ui.m;
    if (buildings.hq < hq) return `${t('QG requis · ', 'Requires HQ ')}${hq}`;
    if (buildings.hangar < hangar) return `${t('Hangar requis · ', 'Requires hangar ')}${hangar}`;
    if (drone.level < level) return `${t('Drone requis · ', 'Requires drone ')}${level}`;
    return away(drone.army) ? t('En mission', 'Deployed') : '';
  }

  function step(drone: DroneRecord, id: string): string {
    const cost = upgrade(drone, id);
    if (!cost) return ui.tiny(t('Niveau maximal', 'Maximum level'));
    const missing = obstacle(drone, cost);
    const offer = drone.level ? t('Améliorer', 'Upgrade') : t('Assembler', 'Assemble');
    const price = `
      <span>${partsIcon()} ${ui.n(cost.parts)} ${t('pièces', 'parts')}</span>
      <span>${ui.icon('metal')} ${ui.n(cost.metal)}</span>
      ${cost.cores ? `<span>${ui.icon('cores')} ${ui.n(cost.cores)}</span>` : ''}
    `;
    return `
      <div class="dr-cost">${price}</div>
      ${ui.control('drUpgrade', missing || offer, missing !== '' || !affordable(ui.m, cost), id)}
      ${ui.m.buildings.hangar < cost.hangar ? ui.button('drHangar', t('Voir le hangar', 'View hangar')) : ''}
    `;
  }

  function frameCard(drone: DroneRecord): string {
    const frame = chassis(drone);
    const siege = 0.4 * drone.level + 2 * rank(ui.m, drone.army, 'link');
    const figures = `
      ${ui.row(t('Impulsion toutes les', 'Pulse interval'), `<b>${(4.6 - 0.05 * drone.level).toFixed(2)} s</b>`)}
      ${ui.row(t('Force de siège', 'Siege strength'), `<b>+${siege.toFixed(1)} %</b>`)}
    `;
    return ui.panel(`
      <div class="dr-head">
        ${framePicture(frame, 'dr-frame')}
        <div>
          ${ui.title(`${t('Compagnon · Niv. ', 'Companion · Lv. ')}${drone.level}/${MOST_LEVEL}`, ui.label(FRAMES[frame]))}
          <span>${partsIcon()} ${ui.n(drone.parts)} ${t('pièces', 'parts')}</span>
        </div>
      </div>
      ${step(drone, 'frame')}
      ${ui.button('drParts', t('Où trouver les pièces ?', 'Where can I find parts?'))}
      <p>${t(
        'Ton drone suit une armée. Il attaque automatiquement dans les couloirs et renforce les sièges. Change son équipement au retour.',
        'Your drone follows one army. It attacks automatically in lane battles and strengthens sieges. Change its loadout when it returns.',
      )}</p>
      ${drone.level ? figures : ''}
    `);
  }

  function armyCard(drone: DroneRecord): string {
    const frozen = away(drone.army);
    const choice = (army: number): string => {
      const followed = army === drone.army;
      return ui.button(
        'drArmy',
        ui.armyName(army),
        followed ? 'on' : '',
        frozen || followed || away(army) || ui.unavailable(),
        army,
        `aria-pressed="${followed}"`,
      );
    };
    return ui.panel(`
      <h3>${t('Affectation', 'Assignment')}</h3>
      <div class="dr-armies">${[0, 1, 2].map(choice).join('')}</div>
      <div>${ui.m.formations[drone.army].map((hero) => ui.art(hero)).join('')}</div>
      ${ui.row(t('Modules installés', 'Installed modules'), `<b>${drone.installed.length} / ${slots(drone)}</b>`)}
      ${ui.tiny(
        t(
          'Deuxième emplacement au niveau 6, troisième au niveau 16. Retire un module pour libérer sa place. Tu conserves ses améliorations.',
          'A second slot opens at level 6 and a third at level 16. Remove a module to free its slot. Upgrades are retained.',
        ),
      )}
    `);
  }

  function moduleCard(drone: DroneRecord, id: string, cell: number): string {
    const installed = drone.installed.includes(id);
    const full = !installed && drone.installed.length >= slots(drone);
    const toggle = ui.button(
      'drSlot',
      installed ? t('Retirer', 'Remove') : t('Installer', 'Install'),
      installed ? 'on' : '',
      away(drone.army) || full || ui.unavailable(),
      id,
      `aria-pressed="${installed}"`,
    );
    return ui.panel(`
      <div class="dr-head">
        ${modulePicture(cell)}
        ${ui.row(`<b>${ui.label(MODULES[id])} · ${drone.ranks[id]}/${MOST_RANK}</b>`, toggle)}
      </div>
      <p>${ui.desc(MODULES[id])}</p>
      ${step(drone, id)}
    `);
  }

  const framesCard = (): string =>
    ui.panel(`
      <h3>${t('Évolutions', 'Evolutions')}</h3>
      <div class="dr-frames">
        ${FRAMES.map((_, i) => `<span>${framePicture(i)}<br>${5 * i + 1}</span>`).join('')}
      </div>
    `);

  function home(): string {
    const { drone } = ui.m;
    if (!drone) return '';
    const loadout = drone.level
      ? armyCard(drone) +
        Object.keys(MODULES)
          .map((id, cell) => moduleCard(drone, id, cell))
          .join('')
      : '';
    return frameCard(drone) + loadout + framesCard();
  }

  function sources(): string {
    const { drone } = ui.m;
    if (!drone) return '';
    const source = (id: string): string => {
      const goal = GOALS[id as GoalKind];
      return ui.panel(`
        ${ui.row(`<b>${ui.label(goal)}</b>`, `<b>+${SOURCES[id]}</b>`)}
        ${ui.tiny(`${t('Pièces obtenues', 'Parts earned')} · ${ui.n(drone.earned[id])}`)}
        ${ui.button('msGo', t('Aller', 'Go'), '', false, goal.go)}
      `);
    };
    const stock = ui.panel(`
      ${ui.row(t('Réserve', 'In stock'), `<b>${ui.n(drone.parts)}</b>`)}
      <p>${t(
        'Les pièces sont créditées automatiquement. Pour les tarrowens et les expéditions, seule la première victoire rapporte des pièces.',
        'Parts are credited automatically. Captures and expeditions pay only on the first clear.',
      )}</p>
    `);
    return stock + Object.keys(SOURCES).map(source).join('');
  }

  return {
    headings: titles,
    panels: () => ({ drHome: home, drParts: sources }),
    click(action, id) {
      if (action === 'drArmy') ui.send({ type: 'droneArmy', army: Number(id) });
      else if (action === 'drSlot') ui.send({ type: 'droneSlot', id });
      else if (action === 'drUpgrade') ui.send({ type: 'droneUpgrade', id });
      else if (action === 'drHangar') ui.building('hangar');
      else return false;
      return true;
    },
  };
}
