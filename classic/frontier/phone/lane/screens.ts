/*
 * Wires the lane battle into the phone: its tab, dialogs, canvases and taps are exported as tables
 * keyed by name. Markup elsewhere refers to these keys, so a renamed key needs its buttons and
 * links changed too. Taps read the current battle from the phone and either send an order or
 * change local state such as nextX, manual and laneSound.
 */
import { createAudio } from '../../../quaddle/audio.ts';
import { drawBattle, drawLand } from '../../art/lane/renderer.ts';
import { debrief } from '../../battles/road/panel.ts';
import { go, panel } from '../kit/markup.ts';
import { closeDialog, openDialog } from '../kit/navigation.ts';
import { control, note, unavailable } from '../kit/orders.ts';
import type { Phone, Screens, Tap } from '../kit/phone.ts';
import { t } from '../kit/text.ts';
import { lead } from './controls.ts';
import { fight, powersHelp } from './fight.ts';
import { laneResult } from './result.ts';
import { onRoad } from './road.ts';
import { resultId } from './result-id.ts';

export { ahead } from './pictures.ts';

const VOLUME = 0.42;
/** Road widths by which a key that presses an arrow button moves the aim; fingers steer with it themselves. */
const STEP = 0.15;

export const tabs: Screens['tabs'] = { battle: fight };

/**
 * The link to the reports appears when the report is missing, has no road log, or debrief returns
 * nothing.
 */
function roadDetail({ m, resultKey }: Phone): string {
  const report = m.laneReports.find((entry) => resultId(entry) === resultKey);
  return (report?.roadLog && debrief(report)) || go('reports', t('Rapports', 'Reports'));
}

const surrender = (phone: Phone): string =>
  panel(`
    <p>${t('Le repli compte comme une défaite.', 'Retreat counts as a defeat.')}</p>
    ${control(phone, 'retreat', t('Confirmer', 'Confirm'), { look: 'vr-danger vr-wide' })}
  `);

export const dialogs: Screens['dialogs'] = { laneResult, rrDetail: roadDetail, powersHelp, abandon: surrender };

export const canvases: Screens['canvases'] = {
  battle: (phone, canvas, options) => drawBattle(canvas, phone.battle, options, lead(phone, options.time)),
  // The land is drawn with the battle canvas at hand, so that canvas must be present under the
  // same root.
  surroundings: ({ root }, canvas) => drawLand(canvas, root.querySelector<HTMLCanvasElement>('[data-art=battle]')!),
};

async function switchSound(phone: Phone): Promise<void> {
  if (phone.laneSound) {
    phone.laneSound = false;
    phone.mix?.stop();
  } else {
    // The mixer is created at the first switch-on and reused later. laneSound takes the result of
    // unlock, so it stays false when the browser refuses audio.
    phone.mix ??= createAudio();
    phone.mix.setVolume(VOLUME);
    phone.laneSound = await phone.mix.unlock();
    if (!phone.laneSound) note(phone, t('Son indisponible sur ce navigateur.', 'Audio unavailable in this browser.'));
  }
  // Unlocking finishes after the tap has returned, so the new state needs its own render.
  phone.render();
}

/** An order for the squad that fights on the screen. */
const toSquad =
  (type: 'burst' | 'retreat'): Tap =>
  (phone) => {
    // While orders are unavailable the dialog stays open; otherwise it closes even if the battle
    // has already gone.
    if (unavailable(phone)) return;
    if (phone.battle) phone.send({ type, army: phone.battle.army });
    closeDialog(phone);
  };

const aimBy =
  (step: number): Tap =>
  (phone) => {
    // The step counts from the squad's position and is clamped by onRoad: 0.85 + 0.15 becomes
    // 0.92, not 1.
    if (phone.battle && !unavailable(phone)) phone.nextX = onRoad(phone.battle.x + step);
  };

export const taps: Screens['taps'] = {
  laneSound(phone) {
    void switchSound(phone);
    return false;
  },
  laneSkill(phone, hero) {
    const { battle } = phone;
    if (battle && !unavailable(phone)) phone.send({ type: 'laneSkill', army: battle.army, hero });
  },
  autoPowers(phone) {
    const { battle } = phone;
    if (!battle || unavailable(phone)) return;
    phone.send({ type: 'autoPowers', army: battle.army, enabled: !battle.autoPowers });
  },
  auto(phone) {
    const { battle } = phone;
    if (!battle) return;
    phone.manual = !phone.manual;
    // Manual steering starts from the present aim, or from the squad's position if there is none.
    // The order below sends the opposite of the manual flag just flipped.
    phone.heldAim = battle.aim ?? battle.x;
    phone.send({ type: 'auto', army: battle.army, enabled: !phone.manual });
  },
  left: aimBy(-STEP),
  right: aimBy(STEP),
  burst: toSquad('burst'),
  retreat: toSquad('retreat'),
  roadDetail: (phone) => openDialog(phone, 'rrDetail'),
};
