/** What the map's buttons and forms do. */
import { flash } from '../../kit/notice.ts';
import type { ActionRecord } from '../../snapshot.ts';
import { objectives } from '../campaign/panel.ts';
import { plan } from '../campaign/objective.ts';
import { pursuit, track, underway } from '../campaign/pursuit.ts';
import { center, CAPITAL } from '../../ground/geometry.ts';
import { EDITABLE } from '../../ground/siege-orders.ts';
import { appeal } from '../defense/call.ts';
import { orderContents } from '../dispatch/order-editor.ts';
import { canPilot, ownArmy } from '../dispatch/panel.ts';
import { gateKey, playable, quarry, type RampartGate } from '../events/gates.ts';
import { rememberReplay } from '../siege/replay.ts';
import { eventNamed, type Life } from './life.ts';
import * as orders from './orders.ts';
import { atlasName, conquest } from './panel.ts';
import * as view from './view.ts';

/** The view from which a destination is chosen, and the one from which an army is seen. */
const ROUTE_ZOOM = 9;
const ARMY_ZOOM = 10;
const WIDEST_PLAN = 12;
/** Room around a campaign's way, in map units. */
const MARGIN = { x: 47, y: 65 };

/**
 * Both listeners sit on root and work by bubbling, so buttons that are written into the panels
 * later need no listeners of their own.
 */
export function bindControls(life: Life, root: HTMLElement): void {
  life.listen<SubmitEvent>(root, 'submit', (event) => submit(life, event));
  life.listen<MouseEvent>(root, 'click', (event) => click(life, event.target as Element));
}

/**
 * The makers of orders may return undefined, and then nothing is sent.
 */
const post = ({ send }: Life, order: ActionRecord | undefined): void => void (order && send(order));

// Forms --------------------------------------------------------------------------------------------------------------

function submit(life: Life, event: SubmitEvent): void {
  const form = event.target as HTMLFormElement;
  const { submitter } = event;
  const sends = form.matches('#wm-order, .wm-join');
  // Other forms keep their default here; the jump and search forms have listeners of their own in
  // bindForms.
  if (!sends && !form.matches('.wm-pin')) return;
  event.preventDefault();
  // A march that waits for its destination is no march from the city.
  if (sends && life.c.redirect) return;
  if (form.matches('.wm-join')) post(life, orders.join(life, form));
  else if (sends) post(life, orders.dispatch(life, form, !!submitter?.matches('[data-wm-rally]')));
  else post(life, orders.pin(life, form, submitter));
}

/** The buttons beside the number of soldiers. */
function changeCount({ c }: Life, button: HTMLButtonElement): void {
  // stepUp and stepDown keep to the field's own limits but fire no input event, so the listener in
  // bind does not hear of the change and the count is stored here.
  const field = button.parentElement!.querySelector('input')!;
  if (Number(button.dataset.wmMore) > 0) field.stepUp();
  else field.stepDown();
  c.counts.set(c.id, Number(field.value));
}

// Buttons ------------------------------------------------------------------------------------------------------------

function click(life: Life, target: Element): void {
  // The replay is noted while the click is under way, and the link then goes on as usual. This
  // comes before the test for a button because the link may lie outside of the stage.
  const replay = target.closest<HTMLElement>('a[data-wm-replay]');
  if (replay) rememberReplay(Number(replay.dataset.wmSite), Number(replay.dataset.wmReplay));
  const button = target.closest('button');
  if (!button || !life.stage.contains(button)) return;
  const { dataset } = button;
  // From here to the call of press the first match takes the click alone. Attributes without a
  // value are tested with `in`, since they read as empty text, which would count as false.
  if (dataset.wmMore) return changeCount(life, button);
  if (dataset.wmRedirect || dataset.wmUse) return chooseArmy(life, dataset);
  if ('wmCancelRoute' in dataset) {
    life.c.redirect = life.c.pendingRedirect = null;
    view.focus(life);
    return view.show(life, life.c.panel, true);
  }
  if ('wmRouteSend' in dataset) return post(life, orders.redirect(life));
  if ('wmPractice' in dataset)
    return void open(() => import('../games/rampart/panel.ts').then((game) => game.openRampart()));
  // The key is looked up among the gates of this snapshot. One that is gone gives undefined, for
  // which defendGate shows the armies.
  if (dataset.wmGate)
    return defendGate(
      life,
      life.gates.find((gate) => gateKey(gate) === dataset.wmGate),
    );
  const editor = button.closest<HTMLElement>('[data-plan-key]');
  // A button inside an order editor ends here, whatever else it carries.
  if (editor) return editOrders(life, editor, button);
  // The value is still text, so "0" counts as true and reaches setObjective, where it ends the
  // campaign.
  if (dataset.wmPlan) return setObjective(life, Number(dataset.wmPlan));
  if (dataset.wmStep) return view.openTerritory(life, Number(dataset.wmStep));
  press(life, button);
}

/** A button may carry several of these; each does its part, in this order. */
function press(life: Life, button: HTMLButtonElement): void {
  const { c, s, stage, sites, send } = life;
  const { dataset } = button;
  const { frontier, home } = s.world!;
  if (dataset.wmConquer) {
    const here = sites[c.id - 1];
    // The land that was wanted is remembered when the button in its own sheet leads to another one
    // first. c.id is read before openTerritory turns to the new land.
    c.goal = button.closest('.wm-focus') && here?.blockCode === 'border' ? c.id : null;
    view.openTerritory(life, Number(dataset.wmConquer));
  }
  if ('wmStop' in dataset) {
    c.follow = null;
    c.locked = false;
    stage.querySelector('.wm-pursuit')?.remove();
  }
  if (dataset.wmPilot) openAssault(life, button, Number(dataset.wmPilot));
  if ('wmDefense' in dataset) view.openEvent(life, frontier?.id);
  if (dataset.wmDepot) void send({ action: 'world.depot', id: dataset.wmDepot });
  if (dataset.wmDepotMap) view.openDepot(life, Number(dataset.wmDepotMap));
  // The appeal is sent while the defence still runs by the server's time, even if the button has
  // stayed on the page longer.
  if (dataset.wmCall && frontier && life.now() < frontier.end)
    void send({ action: 'social.chat', channel: dataset.wmCall, text: appeal(frontier) });
  if (dataset.wmEvent) view.openEvent(life, dataset.wmEvent);
  if (dataset.wmEncounter || dataset.wmDrive) meet(life, button);
  if ('wmConfirmMove' in dataset) void send({ action: 'world.move', sector: c.id });
  if (dataset.wmLeave) void send({ action: 'world.leaveRally', id: Number(dataset.wmLeave) });
  if (dataset.wmTrack) follow(life, Number(dataset.wmTrack));
  if (dataset.wmCity) view.openCity(life, Number(dataset.wmCity));
  if ('wmRetry' in dataset && c.target) void send({ action: 'world.visit', player: c.target });
  if ('wmHelp' in dataset && c.target) void send({ action: 'world.help', player: c.target });
  if ('wmExplore' in dataset) void send({ action: 'world.explore', sector: c.id });
  if ('wmHarvest' in dataset) void send({ action: 'world.harvest', sector: c.id });
  const place = dataset.wmGo ?? dataset.locate;
  if (place) view.select(life, Number(place));
  if (dataset.openFoyer) {
    // Other fields of the forecast are kept; the chosen kind is dropped, since it belonged to the
    // site before.
    c.forecast = { ...c.forecast, id: Number(dataset.openFoyer), kind: null, changed: false };
    view.setLayer(life, 'infection');
    view.show(life, 'fronts', true);
  }
  const { wmPanel } = dataset;
  if (wmPanel) {
    if (wmPanel === 'fronts') view.setLayer(life, 'infection');
    // Going to the armies gives up the choice of a destination, so that the next tap on the map is
    // an ordinary one again.
    if (wmPanel === 'army' && c.redirect) {
      c.redirect = c.pendingRedirect = null;
      view.focus(life);
    }
    // The button of the panel that is already open closes it.
    view.show(life, c.panel === wmPanel ? '' : wmPanel, true);
  }
  if ('wmClose' in dataset) view.close(life);
  if ('wmCapital' in dataset) view.select(life, CAPITAL, true, false);
  if ('wmHome' in dataset) {
    // The view goes to the exact place of the city, not to the middle of its sector, and is
    // unlocked first.
    Object.assign(c, { locked: false, id: home.sector, x: home.x, y: home.y });
    view.focus(life);
    view.show(life, '');
  }
  if (dataset.wmZoom) view.zoom(life, Number(dataset.wmZoom));
  // Sites are stored by number less one. The land is read after the steps above, so it is the one
  // selected now.
  const t = sites[c.id - 1];
  if (dataset.wmShare && t) {
    const text = `Secteur ${t.id} · ${t.name} (${t.x}, ${t.y})`;
    void send({ action: 'social.chat', channel: dataset.wmShare, text });
  }
}

/** The next tap on the map, or the sheet that is open, then says where this army goes. */
function chooseArmy(life: Life, { wmRedirect, wmUse }: DOMStringMap): void {
  const { c, s, picture } = life;
  const army = ownArmy(s, Number(wmRedirect ?? wmUse));
  // The button may be older than the army's state, so the right to turn is asked again here.
  if (!army?.canRedirect) return;
  c.redirect = { id: army.id, revision: army.revision! };
  c.locked = false;
  c.pending = c.pendingRedirect = null;
  // From the army's own button the view goes to where it is now, or to the middle of its sector
  // when the picture cannot place it. From a land's sheet the view stays and that sheet remains
  // open. The zoom is just lowered: 14 becomes 9, while 5 stays 5.
  if (wmRedirect) {
    c.id = army.sector;
    Object.assign(c, picture.locate(army) ?? center(army.sector));
    c.zoom = Math.min(c.zoom, ROUTE_ZOOM);
  }
  view.focus(life);
  view.show(life, wmUse ? 'focus' : '', true);
}

function editOrders({ c, s, stage, send }: Life, editor: HTMLElement, button: HTMLButtonElement): void {
  const { planKey, planSector, planArmy } = editor.dataset;
  // The draft lives in c.orders and not in the markup. Buttons change the draft, and the markup is
  // written anew from it.
  const draft = c.orders.get(planKey!);
  if (!draft) return;
  const army = planArmy ? ownArmy(s, Number(planArmy)) : undefined;
  const { dataset } = button;
  if ('wmSavePlan' in dataset) {
    // Saving sends the draft just while the army's phase still allows it, and redraws nothing.
    if (army && EDITABLE.includes(army.phase)) void send({ action: 'world.plan', id: army.id, plan: draft.plan });
    return;
  }
  // Writing the contents anew destroys the pressed button, so this selector finds its successor to
  // give the focus back.
  let same = '[data-wm-orders]';
  if ('wmOrders' in dataset) draft.open = !draft.open;
  else if (dataset.round) {
    draft.round = Number(dataset.round);
    same = `[data-round="${dataset.round}"]`;
  } else if (dataset.tactic) {
    draft.plan[draft.round] = dataset.tactic as (typeof draft.plan)[number];
    same = `[data-tactic="${dataset.tactic}"]`;
  } else if ('wmRepeat' in dataset) {
    // The tactic of the round in view is copied to all rounds.
    draft.plan.fill(draft.plan[draft.round]!);
    same = '[data-wm-repeat]';
  }
  // The same draft can stand in several panels at once, and all copies must show the same orders.
  for (const copy of stage.querySelectorAll<HTMLElement>('[data-plan-key]'))
    if (copy.dataset.planKey === planKey) copy.innerHTML = orderContents(draft, Number(planSector), army);
  editor.querySelector<HTMLElement>(same)?.focus({ preventScroll: true });
  if ('wmOrders' in dataset && draft.open) editor.scrollIntoView({ block: 'start' });
}

/** Draws the way to a wanted land and shows it whole; 0 ends the campaign. */
function setObjective(life: Life, goal: number): void {
  const { c, s, stage, canvas, sites } = life;
  // The plan comes first, because the next land, the list and the name on the button are all
  // worked out from c afterwards.
  plan(c, s, goal);
  const next = conquest(c, s);
  // With no land left to take, the button leads home.
  stage.querySelector<HTMLElement>('.wm-conquer')!.dataset.wmConquer = String(next?.id ?? s.world!.home.sector);
  stage.querySelector('.wm-objectives')!.innerHTML = objectives(c, s);
  stage.querySelector('.wm-tools [data-wm-panel=atlas] span')!.textContent = atlasName(c);
  if (c.objective) {
    view.setLayer(life, 'political');
    c.locked = false;
    // Without a path the view is fitted to the wanted land alone; the margin keeps the divisions
    // below from being by zero.
    const way = (c.path?.length ? c.path : [c.objective]).map((id) => sites[id - 1]!);
    const [xs, ys] = [way.map(({ x }) => x), way.map(({ y }) => y)];
    const [left, right, top, bottom] = [Math.min(...xs), Math.max(...xs), Math.min(...ys), Math.max(...ys)];
    const { clientWidth: width, clientHeight: height } = canvas;
    const fit = Math.min(width / (right - left + MARGIN.x), height / (bottom - top + MARGIN.y));
    c.x = (left + right) / 2;
    c.y = (top + bottom) / 2;
    // Turns pixels a unit into the map's zoom, the reverse of scaleOf. For a way 53 units wide and
    // 35 high on a canvas of 800 by 600, both spans with margin are 100, so fit is 6 and the zoom
    // is 500 / 600 × 6 = 5. The result stays between 1 and 12.
    c.zoom = Math.min(WIDEST_PLAN, Math.max(1, (500 / Math.min(width, height)) * fit));
  }
  view.focus(life);
  view.show(life, 'atlas', true);
  stage.querySelector('.wm-objectives')!.scrollIntoView({ block: 'nearest' });
}

function follow(life: Life, id: number): void {
  const { c, s, stage, picture } = life;
  const army = s.world!.armies.find((one) => one.id === id);
  const place = army && picture.locate(army);
  // An army that is gone from the snapshot, or has no place in the picture, leaves the view as it
  // is.
  if (!place) return;
  // The zoom is raised to 10 if it was smaller and never lowered.
  Object.assign(c, place, { zoom: Math.max(c.zoom, ARMY_ZOOM) });
  view.select(life, army.sector, false, false);
  // An army that stands still is shown and selected, but there is no march to pursue.
  if (!underway(army) && army.phase !== 'return') return;
  track(c, army, army.depart);
  const own = s.world!.armies.filter(({ player }) => player === s.player!.id);
  stage.querySelector('.wm-follow')!.innerHTML = pursuit(c, s, own);
  // The new markup holds countdowns, and −1 has them filled at the next frame instead of at the
  // next full second.
  life.second = -1;
}

// Games --------------------------------------------------------------------------------------------------------------

/** Each game comes with its own module, when somebody wants to play; a button that failed offers a second try. */
async function open(game: () => Promise<unknown>, button?: HTMLElement, again = ''): Promise<void> {
  // The catch covers both the loading of the module and the start of the game. The button keeps
  // its listener on root, so pressing it again is the second try.
  try {
    await game();
  } catch {
    if (button && again) button.textContent = again;
    else flash('Écran indisponible. Vérifie ta connexion.', true);
  }
}

function openAssault(life: Life, button: HTMLElement, id: number): void {
  const army = ownArmy(life.s, id);
  if (!army || !canPilot(army, life.now())) return;
  // The time is read again after the module has loaded, because loading may take seconds and the
  // assault goes on meanwhile.
  const game = async () => (await import('../games/assault/panel.ts')).openAssault(army, life.send, life.now());
  void open(game, button, 'Réessayer l’assaut');
}

function meet(life: Life, button: HTMLElement): void {
  const { s, send } = life;
  // The attribute for driving goes before the one for the encounter. An event that has left the
  // snapshot is ignored.
  const event = eventNamed(life, button.dataset.wmDrive ?? button.dataset.wmEncounter);
  if (!event) return;
  const player = s.player!.id;
  if (event.kind === 'convoy')
    return void open(async () => (await import('../games/escort/panel.ts')).openEscort(event, player, send));
  // A quarry and the frontier defence are fought in the hunt. What is left needs no game and is
  // settled by the order at the end.
  if (quarry(event) || event.kind === 'frontier') {
    const game = async () => (await import('../games/hunt/panel.ts')).openHunt(event, player, send, s.world!.captains);
    return void open(game, button, 'Réessayer le combat');
  }
  void send({ action: 'world.encounter', id: event.id, sector: Number(button.dataset.wmSector) });
}

/** Opens the rampart that is besieged; when it is too late, the armies. */
export function defendGate(life: Life, gate: RampartGate | undefined): void {
  const clock = life.now();
  // A gate may stop being playable while its button is still shown, so this is tested at the
  // moment of the press.
  if (!gate || !playable(gate, clock)) return view.show(life, 'army', true);
  const { army, threat, enemyName } = gate;
  const { send } = life;
  void open(async () =>
    (await import('../games/rampart/panel.ts')).openRampart({ army, threat, enemyName, clock, send }),
  );
}
