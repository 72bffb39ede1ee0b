/*
 * Renders the two drone dialogs as HTML strings and turns their taps into commands. Each render
 * reads the commander afresh, and prices, slots and chassis come from the drone rules, so the
 * buttons follow the same conditions as the orders. The cards only disable what would be refused;
 * a tap sends a command and changes no state here.
 */
import './panel.css';
import { teamOf } from '../../ground/lookups.ts';
import { goalName, goalSign, goButton } from '../../missions/journal/goal-panel.ts';
import type { GoalKind } from '../../missions/journal/tables.ts';
import { armyName, isAway } from '../../phone/kit/armies.ts';
import { art } from '../../phone/kit/heroes.ts';
import { inWorld } from '../../phone/kit/in-world.ts';
import { button, panel, row, tiny, title } from '../../phone/kit/markup.ts';
import { showBuilding } from '../../phone/kit/navigation.ts';
import { control, unavailable } from '../../phone/kit/orders.ts';
import type { Phone, Screens } from '../../phone/kit/phone.ts';
import { howTo, picture, plaque, rows } from '../../phone/kit/pieces.ts';
import { numeric } from '../../phone/kit/stocks.ts';
import { decimal, desc, label, n, t } from '../../phone/kit/text.ts';
import { affordable, chassis, type DroneCost, type DroneRecord, rank, slots, upgrade } from './rules.ts';
import { FRAMES, MODULES, MOST_LEVEL, MOST_RANK, SOURCES } from './tables.ts';

/** Cell of the parts in the modules' picture, after the six modules. */
const PARTS_CELL = 6;

const modulePicture = (cell: number): string => picture('modules', cell, 'dr-module');
const partsIcon = (): string => picture('modules', PARTS_CELL, 'dr-parts');
const framePicture = (frame: number, classes = ''): string => picture('companions', frame, classes);

/** The first thing that stands between the player and a step; empty when nothing does. */
function obstacle(phone: Phone, drone: DroneRecord, { hq, hangar, level }: DroneCost): string {
  // Lasting requirements come before the temporary one, so a player whose army is away still reads
  // first that a building is too low. Metal, cores and parts are left out, as the price line marks
  // those.
  const { buildings } = phone.m;
  if (buildings.hq < hq) return `${t('QG requis · ', 'Requires HQ ')}${hq}`;
  if (buildings.hangar < hangar) return `${t('Hangar requis · ', 'Requires hangar ')}${hangar}`;
  if (drone.level < level) return `${t('Drone requis · ', 'Requires drone ')}${level}`;
  return isAway(phone, drone.army) ? t('En mission', 'Deployed') : '';
}

/**
 * Shared by the frame and the modules: price, button and, when the hangar is too low, a shortcut
 * to it.
 */
function step(phone: Phone, drone: DroneRecord, id: string): string {
  // A null price means that the top level or rank is reached, so there is nothing to sell.
  const cost = upgrade(drone, id);
  if (!cost) return tiny(t('Niveau maximal', 'Maximum level'));
  // The obstacle replaces the button's label. With hangar 0, a level 6 drone shows "Requires
  // hangar 1" instead of "Upgrade".
  const missing = obstacle(phone, drone, cost);
  // Modules are shown only once the drone is assembled, so "Assemble" appears on the frame alone.
  const offer = drone.level ? t('Améliorer', 'Upgrade') : t('Assembler', 'Assemble');
  const { metal, cores } = phone.m;
  const parts = `<span class="vr-num parts${drone.parts < cost.parts ? ' low' : ''}">${partsIcon()} ${n(cost.parts)} ${t('pièces', 'parts')}</span>`;
  const look = id === 'frame' ? 'vr-go vr-wide' : 'vr-wide';
  const about = label(id === 'frame' ? FRAMES[chassis(drone)] : MODULES[id]);
  return `
    <div class="vr-cost">
      ${parts}${numeric('metal', cost.metal, metal < cost.metal)}
      ${cost.cores ? numeric('cores', cost.cores, cores < cost.cores) : ''}
    </div>
    ${control(phone, 'drUpgrade', missing || offer, { id, look, disabled: missing !== '' || !affordable(phone.m, cost), about })}
    ${phone.m.buildings.hangar < cost.hangar ? button('drHangar', t('Voir le hangar', 'View hangar')) : ''}
  `;
}

function frameCard(phone: Phone, drone: DroneRecord): string {
  const frame = chassis(drone);
  // The percentage form of `strength` for the followed army, so a change there belongs here too.
  // Level 10 with link installed at rank 5 shows 0.4 × 10 + 2 × 5 = 14.
  const siege = 0.4 * drone.level + 2 * rank(phone.m, drone.army, 'link');
  // The interval repeats the formula in `pulse`: level 25 gives 4.6 − 1.25 = 3.35 seconds. Both
  // figures are displayed only after assembly.
  const figures = `
    ${row(t('Impulsion toutes les', 'Pulse interval'), `<b>${decimal(4.6 - 0.05 * drone.level, { minimumFractionDigits: 2 })} s</b>`)}
    ${row(t('Force de siège', 'Siege strength'), `<b>+${decimal(siege, { minimumFractionDigits: 1, maximumFractionDigits: 1 })} %</b>`)}
  `;
  return panel(`
    <div class="dr-head">
      ${framePicture(frame, 'dr-frame')}
      <div>
        ${title(`${t('Compagnon · Niv. ', 'Companion · Lv. ')}${drone.level}/${MOST_LEVEL}`, label(FRAMES[frame]))}
        <span>${partsIcon()} ${n(drone.parts)} ${t('pièces', 'parts')}</span>
      </div>
    </div>
    ${step(phone, drone, 'frame')}
    ${button('drParts', t('Où trouver les pièces ?', 'Where can I find parts?'))}
    <p>${t(
      'Ton drone suit une armée. Il attaque automatiquement dans les couloirs et renforce les sièges. Change son équipement au retour.',
      'Your drone follows one army. It attacks automatically in lane battles and strengthens sieges. Change its loadout when it returns.',
    )}</p>
    ${drone.level ? figures : ''}
  `);
}

function armyCard(phone: Phone, drone: DroneRecord): string {
  // One away army freezes the entire loadout, so this disables all three choices and not just its
  // own.
  const frozen = isAway(phone, drone.army);
  const choice = (army: number): string => {
    const followed = army === drone.army;
    // Mirrors the refusals in `order`: the followed army is away, the choice is already followed,
    // or the chosen army is away.
    return button('drArmy', armyName(phone, army), {
      id: army,
      look: followed ? 'on' : '',
      disabled: frozen || followed || isAway(phone, army) || unavailable(phone),
      pressed: followed,
    });
  };
  const team = teamOf(phone.m, drone.army).map((hero) => art(hero));
  return panel(`
    <h3>${t('Affectation', 'Assignment')}</h3>
    <div class="dr-armies">${[0, 1, 2].map(choice).join('')}</div>
    <div>${team.join('')}</div>
    ${row(t('Modules installés', 'Installed modules'), `<b>${drone.installed.length} / ${slots(drone)}</b>`)}
    ${tiny(
      t(
        'Deuxième emplacement au niveau 6, troisième au niveau 16. Retire un module pour libérer sa place. Tu conserves ses améliorations.',
        'A second slot opens at level 6 and a third at level 16. Remove a module to free its slot. Upgrades are retained.',
      ),
    )}
  `);
}

function moduleCard(phone: Phone, drone: DroneRecord, id: string, cell: number): string {
  const installed = drone.installed.includes(id);
  // An installed module never counts as full, because its button removes it and must work when
  // every slot is taken.
  const full = !installed && drone.installed.length >= slots(drone);
  // One button serves both directions, as the command toggles: the same id installs a module or
  // removes it.
  const toggle = button('drSlot', installed ? t('Retirer', 'Remove') : t('Installer', 'Install'), {
    id,
    look: installed ? 'on' : '',
    disabled: isAway(phone, drone.army) || full || unavailable(phone),
    pressed: installed,
    about: label(MODULES[id]),
  });
  // The rank is shown for removed modules too, since they keep it, and they can be upgraded
  // without being installed.
  return panel(`
    <div class="dr-head">
      ${modulePicture(cell)}
      ${row(`<b>${label(MODULES[id])} · ${drone.ranks[id]}/${MOST_RANK}</b>`, toggle)}
    </div>
    <p>${desc(MODULES[id])}</p>
    ${inWorld(phone, `module.${id}`)}
    ${step(phone, drone, id)}
  `);
}

/**
 * The number under each frame is the level at which it appears, the inverse of `chassis`: frame 1
 * shows 5 × 1 + 1 = 6, and floor((6 − 1) / 5) is 1 again.
 */
const framesCard = (): string =>
  panel(`
    <h3>${t('Évolutions', 'Evolutions')}</h3>
    <div class="dr-frames">
      ${FRAMES.map((_, i) => `<span>${framePicture(i)}<br>${5 * i + 1}</span>`).join('')}
    </div>
  `);

function home(phone: Phone): string {
  const { drone } = phone.m;
  if (!drone) return '';
  // Before assembly the drone has no slots and cannot change army, so only the frame card and the
  // evolutions appear. Afterwards the position of a module's key in `MODULES` selects its picture
  // cell, so reordering that table changes the pictures.
  const loadout = drone.level
    ? armyCard(phone, drone) +
      Object.keys(MODULES)
        .map((id, cell) => moduleCard(phone, drone, id, cell))
        .join('')
    : '';
  return frameCard(phone, drone) + loadout + framesCard();
}

function sources(phone: Phone): string {
  const { drone } = phone.m;
  if (!drone) return '';
  // One row for each source: the parts paid per achievement and the sum earned so far, which
  // spending does not reduce.
  const source = (id: string): string => {
    const earned = `${t('Pièces obtenues', 'Parts earned')} · ${n(drone.earned[id])}`;
    // The source id doubles as a goal kind, which supplies the sign, the name and the button. A
    // new source therefore needs a goal of the same name.
    const kind = id as GoalKind;
    return row(goalSign(kind, `<b>${goalName(kind)} · +${SOURCES[id]}</b>${tiny(earned)}`), goButton(kind));
  };
  return `
    ${plaque(picture('modules', 6), title(t('Réserve', 'In stock'), n(drone.parts)))}
    ${panel(rows(...Object.keys(SOURCES).map(source)))}
    ${howTo(
      t(
        'Les pièces sont créditées automatiquement. Pour les tarrowens et les expéditions, seule la première victoire rapporte des pièces.',
        'Parts are credited automatically. Captures and expeditions pay only on the first clear.',
      ),
    )}
  `;
}

/**
 * The keys are the dialog ids that also select the headings in `panel.ts`, so both places must
 * change together.
 */
export const dialogs: Screens['dialogs'] = {
  drHome: home,
  drParts: sources,
};

/**
 * The keys match the actions given to the buttons above. Three of them send a command, which the
 * rules check again; `drHangar` only navigates.
 */
export const taps: Screens['taps'] = {
  // The id is converted because `order` compares armies strictly, so the text "2" would match no
  // army.
  drArmy: (phone, id) => phone.send({ type: 'droneArmy', army: Number(id) }),
  drSlot: (phone, id) => phone.send({ type: 'droneSlot', id }),
  drUpgrade: (phone, id) => phone.send({ type: 'droneUpgrade', id }),
  drHangar: (phone) => showBuilding(phone, 'hangar'),
};
