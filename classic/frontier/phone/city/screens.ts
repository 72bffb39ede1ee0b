/*
 * Connects the city's dialogs and taps to the functions that draw and change them. A tap either
 * changes state on the phone, such as the filters, the building shown or the placement, or sends
 * an order. Placing runs over several taps: `place` starts it, `freePlot` moves the building, and
 * `confirmPlace` or `cancelPlace` follows.
 */
import { DAY } from '../../../../shared/drawing/daylight.ts';
import { BUILDINGS } from '../../ground/vocabulary.ts';
import { own } from '../kit/lookups.ts';
import { openDialog, scrollTop, showSite } from '../kit/navigation.ts';
import { note, sends, sendsId } from '../kit/orders.ts';
import type { Phone, Screens } from '../kit/phone.ts';
import { t } from '../kit/text.ts';
import { storeLight } from '../shell/sky.ts';
import { construction, structure } from './buildings.ts';
import { dailies } from './dailies.ts';
import { collect } from './harvest.ts';
import { beginPlace, cancelPlace, suggestPlot } from './placement.ts';

/** Zoom at which a building is shown in its place. */
const SITE_ZOOM = 1.35;

export const dialogs: Screens['dialogs'] = { buildings: construction, building: structure, dailies };

/** Shows another building in the open dialog. */
function turnTo(phone: Phone, id: string): void {
  // An unknown id leaves the dialog on the building it already shows.
  if (!own(BUILDINGS, id)) return;
  phone.building = id;
  scrollTop(phone);
}

function switchSky(phone: Phone): void {
  // The flag is flipped first, because both the stored value and the note describe the new state.
  phone.seasonalLight = !phone.seasonalLight;
  storeLight(phone.seasonalLight);
  note(
    phone,
    phone.seasonalLight
      ? t(`Un jour dure ${DAY / 60} minutes de campagne.`, `One day lasts ${DAY / 60} campaign minutes.`)
      : t('Jour fixe sur cet appareil.', 'Fixed daylight on this device.'),
  );
}

export const taps: Screens['taps'] = {
  prerequisite(phone, id) {
    // The dialog is opened before the turn, so that scrolling to the top acts on the building
    // dialog.
    openDialog(phone, 'building', true);
    turnTo(phone, id);
  },
  adjacent: turnTo,
  readyWorks(phone) {
    // Both filters are set, since a district left over from earlier browsing could hide buildings
    // that are ready.
    Object.assign(phone.chosen.city, { catalog: 'ready', district: 'all' });
    openDialog(phone, 'buildings');
  },
  catalog(phone, id) {
    phone.chosen.city.catalog = id;
  },
  district(phone, id) {
    phone.chosen.city.district = id;
  },
  citySky: switchSky,
  locate: (phone, id) => showSite(phone, own(phone.m.layout, id), id, SITE_ZOOM),
  cityHarvest(phone, id) {
    collect(phone, id);
    return false;
  },

  // No target is passed, so `beginPlace` starts from the building's present plot, else the nearest
  // free one, else the centre.
  place: (phone, id) => beginPlace(phone, id),
  freePlot: suggestPlot,
  cancelPlace,
  confirmPlace(phone) {
    const { placement } = phone;
    if (!placement?.valid) return;
    // While this is set, `suggestPlot` does nothing. `put` builds a placement without it, so
    // moving the building by `position` clears the wait.
    placement.pending = performance.now();
    phone.send({ type: 'place', id: placement.id, x: placement.x, y: placement.y });
  },

  build: sendsId('build'),
  expand: sends('expand'),
  daily: sends('daily'),
  event: sendsId('event'),
};
