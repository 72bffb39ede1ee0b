/*
 * Connects the war screens to the phone: it registers tabs, dialogs, the map canvas, pictures to
 * load ahead, and the handlers for taps and text fields. A mission starts with a tap that checks
 * the target, stores the choice in phone.chosen.war and opens the deployment dialog. Further taps
 * and fields change that choice until dispatch sends it as an order and moves on to the map or the
 * headquarters sheet. Most of the other taps just send one order.
 */
import './panel.css';
import { MIN_TROOPS } from '../../progression/sorties/tables.ts';
import { operationKey } from '../../art/world-map/camera.ts';
import { citySky } from '../../../../shared/drawing/daylight.ts';
import { drawWorld } from '../../art/world-map/renderer.ts';
import { operation } from '../kit/armies.ts';
import { baseAt } from '../kit/board.ts';
import { centerMap, closeDialog, findSector, openDialog, showTab } from '../kit/navigation.ts';
import { sends, sendsId } from '../kit/orders.ts';
import type { PaintOptions, Phone, Screens, Tap } from '../kit/phone.ts';
import { roadPictures } from '../lane/pictures.ts';
import { picturesAgainst } from '../siege-film/pictures.ts';
import { army, operationsPanel } from './army.ts';
import { front, stronghold } from './bases.ts';
import { sentOut } from './departure.ts';
import { deployment } from './deploy.ts';
import { chapterHaul, chooseMission, type Mission } from './mission.ts';
import { season } from './season.ts';
import { intel, world } from './world.ts';

export const tabs: Screens['tabs'] = { world, season };

export const dialogs: Screens['dialogs'] = {
  front,
  stronghold,
  operations: operationsPanel,
  army,
  intel,
  deploy: deployment,
};

/** A siege may follow from a headquarters' own sheet, and from a march on one; any other march leads to a road. */
function siegePictures(phone: Phone): string[] {
  const target = baseAt(phone, phone.tile);
  return target ? picturesAgainst(target) : roadPictures();
}

export const ahead: Screens['ahead'] = { stronghold: siegePictures, deploy: siegePictures };

function paintMap(phone: Phone, canvas: HTMLCanvasElement, options: PaintOptions): void {
  const { v, watching, mapCam, tile } = phone;
  // Compared with null because army 0 is a valid army to watch and would fail a plain truth test.
  const order = watching === null ? undefined : operation(phone, watching);
  const sky = phone.seasonalLight ? citySky(v.season, v.time) : null;
  // The camera is spread after the options, so its values win where both name the same field.
  drawWorld(canvas, v, { ...options, ...mapCam, sky, selected: tile, follow: order ? operationKey(order) : null });
}

export const canvases: Screens['canvases'] = { world: paintMap };

/** Prepares a march on a headquarters; nothing happens where none stands. */
const against =
  (mission: Mission): Tap =>
  (phone, id): void | false => {
    const rally = mission === 'joinRally' ? phone.v.rallies.find((entry) => entry.id === id) : undefined;
    // Joining receives a rally id, the other missions a sector number. A rally that has vanished
    // becomes sector -1, which is meant to match no base and end the tap with false.
    const sector = mission === 'joinRally' ? (rally?.tile ?? -1) : Number(id);
    if (!baseAt(phone, sector)) return false;
    // Written for every mission, so that a rally chosen earlier does not linger when the next
    // mission is not a join.
    phone.chosen.war.rallyId = rally?.id ?? null;
    centerMap(phone, sector);
    chooseMission(phone, mission);
  };

function dispatch(phone: Phone): void {
  const { mission, selection: army, amount: count, rallyId } = phone.chosen.war;
  // A join names its rally, and the other missions name the selected sector.
  if (mission !== 'joinRally') phone.send({ type: mission, tile: phone.tile, army, count });
  else if (rallyId) phone.send({ type: mission, id: rallyId, army, count });
  // Several may march on one headquarters, but only one takes a sector.
  sentOut(phone, army, mission === 'attack' || mission === 'gather' ? phone.tile : null);
  phone.chosen.war.harvest = null;
  closeDialog(phone);
  // The map follows the army to a sector it takes or harvests. Missions against headquarters stop
  // following and open the headquarters sheet instead.
  if (mission === 'attack' || mission === 'gather') phone.watching = army;
  else {
    phone.watching = null;
    openDialog(phone, 'stronghold');
  }
}

export const taps: Screens['taps'] = {
  mapFind: (phone, id) => findSector(phone, Number(id)),
  // The query is cleared even when the search field is not on the page; the field itself is
  // emptied and focused only if it is found.
  mapClear(phone) {
    phone.chosen.war.query = '';
    const field = phone.regions.modal.querySelector<HTMLInputElement>('[data-map-search]');
    if (!field) return;
    field.value = '';
    field.focus();
  },
  showBase(phone, id) {
    showTab(phone, 'world');
    centerMap(phone, Number(id));
  },

  siege: against('siege'),
  rally: against('rally'),
  joinRally: against('joinRally'),
  reinforce: against('reinforce'),
  // Attack and gather work on the sector already selected, so they skip the base lookup that the
  // headquarters missions need.
  attack: (phone) => chooseMission(phone, 'attack'),
  gather: (phone) => chooseMission(phone, 'gather'),
  pickArmy(phone, id) {
    phone.chosen.war.selection = Number(id);
  },
  chapterCount(phone) {
    // Sets the troops needed for the chapter's goal, capped by those at home: a need of 40 with 25
    // available gives 25. Without a goal to fill, the amount stays, under the same cap.
    const choice = phone.chosen.war;
    if (choice.mission !== 'gather') return;
    choice.amount = Math.min(phone.m.available, chapterHaul(phone)?.need ?? choice.amount);
  },
  share(phone, id) {
    // The id is a fraction: "0.5" of 41 available soldiers gives 20. Small shares are raised to
    // MIN_TROOPS.
    phone.chosen.war.amount = Math.max(MIN_TROOPS, Math.floor(phone.m.available * Number(id)));
  },
  dispatch,

  recall: (phone, id) => phone.send({ type: 'recall', army: Number(id) }),
  quickGuard: sendsId('requestGuard'),
  requestGuard: sendsId('requestGuard'),
  dismissGuard: sendsId('dismissGuard'),
  launchRally: sendsId('launchRally'),
  requestRally: (phone, id) => phone.send({ type: 'requestRally', tile: Number(id) }),
  // The tap's id is the ally, so the rally has to come from the data-rally attribute of the
  // button.
  inviteRally: (phone, bot, element) => phone.send({ type: 'inviteRally', id: element.dataset.rally!, bot }),
  fortify: (phone) => phone.send({ type: 'fortify', tile: phone.tile }),
  train: sends('train'),
  claim: sendsId('claim'),
};

export const fields: Screens['fields'] = {
  'data-map-search': (phone, text) => {
    phone.chosen.war.query = text;
  },
  'data-count': (phone, value) => {
    phone.chosen.war.amount = Number(value);
  },
};
