/** The hunt: formation and captain, a fight that the server assigns, played here, judged there. */
import { clamp } from '../../../../shared/arithmetic.ts';
import { addressOf, expectPictures } from '../../../../shared/drawing/sheets.ts';
import { isCalm } from '../../../../shared/drawing/calm.ts';
import { GIANT_MERIT, SHARED } from '../../../ground/encounters.ts';
import { TRAILS } from '../../../ground/travel.ts';
import { battleSound } from '../../../kit/device/sound.ts';
import { esc, picture } from '../../../kit/markup.ts';
import { attributes } from '../../../kit/pieces.ts';
import type { Send } from '../../../shell/sync.ts';
import type { Encounter, FrontierDefense, HuntCaptain, HuntRecord, StateSnapshot } from '../../../snapshot.ts';
import { slotOf } from '../checkpoint.ts';
import { backBar, ceremony, face } from '../dialog.ts';
import { coins, type Ending, since } from '../finale.ts';
import { type Game, late, open, type Panel, part, type Run, show, take, type Ticket, write } from '../run.ts';
import { FIELD, FROST } from './field-renderer.ts';
import { draw, load, type Past, remember } from './renderer.ts';
import { ability, type Echo, type HuntState, over, start, step } from './rules.ts';
import {
  AIR,
  CURE,
  FOES,
  type Formation,
  HEAL,
  MIDDLE,
  MS,
  NOVA,
  ORDER,
  PIERCE_REACH,
  WARD,
  WAVES,
  WIDTH,
} from './tables.ts';
import { SECONDS } from '../tables.ts';
// Last, since it refines the looks that all games share.
import './panel.css';

export { PICTURES } from './renderer.ts';

/**
 * What the callbacks of `hunt` read and change on top of the shared run. `step` changes `state` in
 * place while `start` puts a new one there, so a reference kept from before a restart goes stale.
 */
interface Hunt extends Run<Hunt> {
  event: Encounter;
  player: number;
  captains: HuntCaptain[];
  frost: boolean;
  /**
   * Set for a frontier as well as for a boss, so wherever the two differ `frost` has to be tested
   * first.
   */
  boss: boolean;
  /** The fight that the server judges; none before a start and in practice. */
  attempt: HuntRecord | null;
  /**
   * Chosen freely before a fight. Once the server has an attempt, its recorded formation replaces
   * this one.
   */
  formation: Formation;
  state: HuntState;
  /** Where everybody stood before the last step. */
  past?: Past;
  /**
   * The aim in field units, from 0 to WIDTH. It stays until it is changed, while `powers` is
   * emptied with every input.
   */
  target: number;
  /** Powers asked for since the last step; a set of bits, so that two quick taps ask once. */
  powers: number;
}

/**
 * Field units that the aim moves for each input with a turn in it.
 */
const KEY_STEP = 8;
const BACK = 'Retour à la carte';
/** A defeat is looked at for so long, ms. */
const DEFEAT = 2000;
const WAITING = 'Confirmation du serveur en cours…';

const unconfirmed = (): Panel => ({
  title: 'Confirmation en attente',
  text: 'Réessaie. Si la cible a changé de secteur ou si le délai est écoulé, rouvre la carte.',
  go: 'Réessayer',
});

/**
 * The server sends a duration, so `asked` is added to make it a point in time: asked at 5,000 with
 * 60,000 ms remaining gives 65,000.
 */
const ticket = ({ asked }: Hunt, { seed, token, remaining }: HuntRecord): Ticket => ({
  seed,
  token,
  until: asked + remaining,
});

/**
 * Keys and finger both come through here, so the aim cannot leave the field and `input` can rely
 * on its range.
 */
const aimAt = (g: Hunt, target: number): void => void (g.target = clamp(target, 0, WIDTH));

/** What a power does, as a sign: two of them may come from the same hero. */
const sign = (cell: number): string => picture('crests', 3, 2, cell, 'sign');
/**
 * Cells of the sign sheet by captain's skill; `leader` falls back to BOLT for a skill that is not
 * listed.
 */
const SIGNS: Record<string, number> = { assault: 3, guard: 1 };
const BOLT = 5;

/**
 * The name becomes a data attribute by which `powers` and `leader` find the button again, and it
 * matches a key in `taps`. The empty `small` is filled by `powers` at each paint.
 */
const power = (name: string, cell: number, portrait: string, label: string): string =>
  `<button type="button" data-now="${name}" data-${name}><span class="face">${portrait}</span>${sign(cell)}<b>${label}</b><small></small></button>`;

/**
 * What `open` is given to run. It holds nothing that changes: each callback works on the Hunt
 * passed to it.
 */
const hunt: Game<Hunt> = {
  name: 'hunt',
  label: '#hunt-name',
  waiting: 'Synchronisation…',
  names: { unstarted: 'retryStart', unsent: 'retry' },
  markup({ event, captains, attempt, frost }) {
    // An attempt under way settles the captain, even when that means none. Otherwise the first one
    // listed is preselected, and an empty id selects the option without a captain.
    const chosen = attempt ? (attempt.captain?.id ?? '') : (captains[0]?.id ?? '');
    const options = captains.map((captain) => {
      const state = attributes({ value: captain.id, selected: captain.id === chosen });
      // The name is escaped because this string becomes markup.
      return `<option${state}>${esc(captain.name)} · niv. ${captain.level} · ${ability(captain)!.name}</option>`;
    });
    // Choice, captain and powers all begin hidden; `enter` uncovers what the mode calls for.
    return `
<header><div class="who">
  <h2 id="hunt-name">${event.mine ? 'Entraînement · sans gain' : esc(event.name)}</h2><small>Secteur ${event.sector}</small>
</div></header>
<div class="field" style="--place:url(${addressOf(frost ? FROST : FIELD)})"><canvas width="720" height="920" tabindex="0" role="img" data-steer aria-label="Déplace l’escouade horizontalement avec le doigt ou les flèches. Évite le rouge et aligne-toi sur les créatures."></canvas></div>
<section>
  <h3 role="status">Chargement…</h3><p data-text></p>
  <div class="hunt-choice" hidden>
    <button type="button" data-as="line" data-line><b>En ligne</b><small>Portée large</small></button>
    <button type="button" data-as="guard" data-guard><b>En garde</b><small>Vie et force +25 %</small></button>
  </div>
  <div class="hunt-leader" hidden>
    <span class="face"></span>
    <label>Capitaine de la cité<select>${options.join('')}<option value=""${chosen ? '' : ' selected'}>Sans capitaine</option></select></label>
    <p></p>
  </div>
  <div class="hunt-powers" hidden>${power('nova', 0, face(0), 'Onde')}${power('iris', 2, face(2), 'Soin')}${power('captain', BOLT, '', '')}</div>
  <small data-note></small><button type="button" class="go" data-go disabled>Préparation…</button>
</section>
${backBar('data-as="close" data-close')}`;
  },

  panels: {
    ready,
    starting: () => ({ title: 'Déploiement', text: WAITING }),
    sending: () => ({ title: 'Fin du combat', text: WAITING }),
    unstarted: unconfirmed,
    unsent: unconfirmed,
    playing: () => ({ go: 'Pause' }),
    paused({ state, practice, stored, deadline }) {
      // The deadline counts on the clock of performance.now(), which has no time of day. The time
      // left is therefore added to Date.now(): a deadline of 90,000 at 30,000 is one minute from
      // now.
      const until = new Date(Date.now() + deadline - performance.now());
      return {
        title: 'Combat en pause',
        text: `${state.hp} PV · ${state.kills} adversaires vaincus`,
        go: 'Reprendre',
        note: practice
          ? 'Fermer la fenêtre termine cet entraînement.'
          : stored
            ? `Reprends sur ce téléphone avant ${until.toLocaleTimeString('fr-CA')}.`
            : 'Garde cette fenêtre ouverte pour conserver ce combat.',
      };
    },
    result(g) {
      const { event, state, practice } = g;
      // Practice has no judge, so its result comes from the local state alone.
      if (practice)
        return {
          title: state.won ? 'Exercice réussi' : 'Fin de l’exercice',
          text: `${state.kills} / ${FOES} adversaires vaincus · ${state.hp} PV`,
          go: 'Rejouer',
          does: 'again',
          note: 'Aucun gain. Le monde reste inchangé.',
        };
      // From here the judged record counts and not `state`, which `enter` has already replaced
      // with a preview after a defeat.
      const { status, life, kills } = event.hunt!;
      if (status === 'won') return { ...won(g), does: 'return' };
      return {
        title: fate(life),
        text: `${kills} adversaires vaincus. Aucun gain. Reste près de ta cible et sors du rouge avant l’impact.`,
        go: 'Réessayer',
      };
    },
    expired: () => ({ title: 'Chasse terminée', text: 'Retrouve les créatures disponibles sur la carte.', go: BACK }),
    bare: () => ({ title: 'Illustrations indisponibles', text: 'Rouvre la chasse.', go: BACK }),
  },
  enter(g, before) {
    const { mode, practice, event, dialog } = g;
    // A power asked for in the mode before must not go off in the first step of this one.
    g.powers = 0;
    // The cast holds only in mode 'result', where the server has judged; the uses below all test
    // that mode first.
    const outcome = practice ? 'trained' : (event.hunt?.status as 'won' | 'lost');
    if (mode === 'result') dialog.dataset.mode = outcome;
    // Has to come before `leader` below, which reads the captain from the state that this
    // replaces.
    if (mode === 'result' && outcome === 'lost') preview(g);
    if ((mode === 'starting' && before !== 'unstarted') || (mode === 'playing' && (practice || before === 'paused')))
      battleSound('start');
    // What a victory shows is there in time.
    if (mode === 'playing') expectPictures([emblemOf(g.state.captain)[0]]);
    // Formation and captain can be changed only while no attempt is open, before a fight or after
    // a lost one. An open attempt has them fixed on the server.
    const choosing = !g.attempt && (mode === 'ready' || (mode === 'result' && outcome === 'lost'));
    part(g, '.hunt-choice').hidden = !choosing;
    // Without any captain to pick from, the choice would hold nothing but its empty option.
    part(g, '.hunt-leader').hidden = !choosing || !g.captains.length;
    part(g, '.hunt-powers').hidden = mode !== 'playing';
    for (const formation of ['line', 'guard'])
      part(g, `[data-${formation}]`).setAttribute('aria-pressed', String(g.formation === formation));
    leader(g);
  },
  hands: 'canvas',
  ending,
  // After a defeat the field shows the next fight.
  look: ({ state, practice }) => (state.won || practice ? 0 : DEFEAT),

  load(g) {
    // The formation is read when the change happens, so a new captain keeps whichever one is set
    // by then.
    part(g, '.hunt-leader select').addEventListener('change', () => choose(g, g.formation));
    // Echoes and attempts may bring captains that are no longer listed.
    const captains = [...g.captains, ...(g.attempt?.captain ? [g.attempt.captain] : [])];
    return load(
      g.frost,
      captains.map(({ portrait }) => portrait),
    );
  },
  first(g) {
    // The spread comes first, so Infinity replaces the sum made by `ticket`: an attempt that was
    // already active when the window opened gets no deadline at this point.
    if (g.attempt) take(g, { ...ticket(g, g.attempt), until: Infinity });
    else preview(g);
    show(g, 'ready');
  },
  paint(g) {
    const { canvas, state, mode, event, practice } = g;
    Object.assign(canvas.dataset, { tick: state.tick, life: state.hp });
    powers(g);
    const lost = mode === 'result' && event.hunt?.status === 'lost';
    const before = lost || mode === 'ready' || mode === 'starting';
    const air = AIR[event.name] ?? 'embers';
    const showing = { slot: slotOf(event.id), preview: before, calm: isCalm(), practice, air };
    // `carry` is the time not yet used up by a step. Half of MS gives a phase of 0.5, which draws
    // everybody halfway between `past` and `state`.
    if (mode === 'playing') draw(canvas, state, showing, g.carry / MS, g.past);
    else if (!before && over(state)) draw(canvas, state, showing, since(g) / MS, g.past);
    else draw(canvas, state, showing);
  },

  ms: MS,
  stall: 200,
  away: 'pagehide',
  // Serves fights and previews alike. For a fight, formation, captain and echo must be those of
  // the server's record, because the finishing order sends only the token and the inputs.
  start(g, seed) {
    const { attempt, boss, formation, frost } = g;
    // With an attempt the select is not asked, even if the attempt has no captain.
    const captain = attempt ? (attempt.captain ?? null) : chosenCaptain(g);
    const echo = (attempt?.echo as Echo | null | undefined) ?? null;
    g.state = start(seed, boss, formation, captain, frost, echo);
    // Otherwise the first picture would glide from where everybody stood in the fight before.
    g.past = undefined;
  },
  // Brings the aim to where the squad stands, so that it does not go on towards an older aim.
  rest: (g) => void (g.target = g.state.x),
  step(g, input) {
    const { state } = g;
    // Must run before the step, which changes this same state in place.
    g.past = remember(state, g.past);
    // Noted before the step too, so that `sound` can tell new ice from ice already announced.
    const iced = state.warnings.some(({ ice }) => ice);
    step(state, input);
    // Steps taken in any other mode stay silent.
    if (g.mode === 'playing') sound(state, iced);
  },
  over: ({ state }) => over(state),
  input(g) {
    const turn = g.turn || g.tap;
    // With KEY_STEP at 8, a turn of −1 takes an aim of 100 to 92; the clamp stops it at the edges.
    if (turn) aimAt(g, g.target + KEY_STEP * turn);
    // Aim and powers travel as one number. They can be told apart only while the aim is whole and
    // stays below the lowest power bit.
    const input = g.target + g.powers;
    // Emptied once sent, so one tap asks in one step only.
    g.powers = 0;
    return input;
  },
  // The picture is 360 units wide and the aim starts 60 units in: a share of 0.5 gives 120, and
  // 0.1 gives −24, which is clamped to 0. Rounding keeps the aim whole for `input`.
  steer: (g, share) => aimAt(g, Math.round(share * 360 - 60)),
  press(g, { key }) {
    const captain = part<HTMLButtonElement>(g, '[data-captain]');
    if (key === '1') g.powers |= NOVA;
    if (key === '2') g.powers |= HEAL;
    // A disabled or hidden button stops taps but not keys, so the key has to look at the button
    // itself.
    if (key === '3' && !captain.hidden && !captain.disabled) g.powers |= ORDER;
  },
  taps: {
    line: (g) => choose(g, 'line'),
    guard: (g) => choose(g, 'guard'),
    nova: (g) => void (g.powers |= NOVA),
    iris: (g) => void (g.powers |= HEAL),
    captain: (g) => void (g.powers |= ORDER),
    again(g) {
      preview(g);
      show(g, 'ready');
    },
    // Hands the sector and encounter to the map stage as an event. With no stage in the document,
    // closing the dialog is all that happens.
    return({ dialog, event }) {
      dialog.close();
      const detail = { sector: event.hunt!.sector, id: event.id };
      document.querySelector('.wm-stage')?.dispatchEvent(new CustomEvent('wm-hunt-return', { detail }));
    },
  },

  order(g, op) {
    const { id, sector } = g.event;
    const captain = chosenCaptain(g)?.id;
    const extra =
      op === 'start'
        ? { formation: g.formation, ...(g.frost && { echo: true }), ...(captain && { captain }) }
        : { token: g.token, trace: [...g.trace], captainControls: true };
    return { action: 'world.encounter', id, sector, op, ...extra };
  },
  read(g, s, op) {
    const event = updated(g, s);
    const attempt = event?.hunt;
    // Without a record, a snapshot that has a world means that the hunt is gone, and so does a
    // finish that comes too late. Anything else leaves the answer open as undefined.
    if (!attempt) return s?.world || (op === 'finish' && late(g)) ? 'gone' : undefined;
    g.event = event!;
    const active = attempt.status === 'active';
    // A judged attempt is dropped, which lets `enter` offer the choices again and `start` use
    // them.
    g.attempt = active ? attempt : null;
    if (!active) {
      battleSound(attempt.status);
      return 'judged';
    }
    // The fight must run with the formation on record, whatever was chosen here in the meantime.
    g.formation = attempt.formation as Formation;
    return ticket(g, attempt);
  },
  // A frontier has one key for each player whatever its id, such as vd-hunt-7-frontier for player
  // 7; other encounters are kept apart by slot.
  key: ({ event, player, frost }) => `vd-hunt-${player}-${frost ? 'frontier' : slotOf(event.id)}`,
};

export function play({ event, player, captains }: Pick<Hunt, 'event' | 'player' | 'captains'>, send: Send): void {
  const frost = event.kind === 'frontier';
  const boss = frost || event.kind === 'boss';
  // A record that is already judged counts as no attempt.
  const attempt = event.hunt?.status === 'active' ? event.hunt : null;
  const formation = (attempt?.formation ?? 'line') as Formation;
  // Gives the run a valid state from the outset. The captain is still null here, as the select
  // that holds the choice does not exist yet.
  const state = start(0, boss, formation, null, frost);
  const own = { event, player, captains, frost, boss, attempt, formation, state };
  open(hunt, send, { ...own, practice: event.mine, target: MIDDLE, powers: 0 });
}

/** The field before the fight, with the squad as chosen. */
const preview = (g: Hunt): void => hunt.start(g, 0);

/**
 * The formation has to be set before the preview, which starts from it, and the preview has to
 * stand before 'ready' is shown.
 */
function choose(g: Hunt, formation: Formation): void {
  g.formation = formation;
  preview(g);
  show(g, 'ready');
}

/**
 * A frontier is kept apart from the other encounters and is looked for there first. Gives
 * undefined without a snapshot or when the id is no longer there.
 */
function updated(g: Hunt, s: StateSnapshot | undefined): Encounter | undefined {
  const frontier = s?.world?.frontier;
  if (g.frost && frontier?.id === g.event.id) return frontier;
  return s?.world?.encounters.find(({ id }) => id === g.event.id);
}

function sound(state: HuntState, iced: boolean): void {
  if (!iced && state.warnings.some(({ ice }) => ice)) battleSound('ice');
  // Effects stay in the list for some steps, so only those of this very tick are heard; otherwise
  // each would sound again and again.
  const heard = new Set(state.fx.filter(({ at }) => at === state.tick).map(({ kind }) => kind));
  // At most one of these sounds plays in a step: a hurt comes before a link, and a link before any
  // power. Ice is heard besides.
  if (heard.has('hurt')) battleSound('hurt');
  else if (heard.has('link')) battleSound('link');
  else if ((['pierce', 'guard', 'scout', 'nova', 'heal'] as const).some((kind) => heard.has(kind)))
    battleSound('power');
}

function ending({ mode, event, practice, state }: Hunt, { title = '' }: Panel): Ending | undefined {
  const { won, hp, captain } = state;
  // A defeat is shown while the server still judges; a victory waits for its answer.
  if (mode === 'sending' && !won && !practice) return { won, title: fate(hp) };
  // A real defeat has had its ending during 'sending', so the result adds none.
  if (mode !== 'result' || (!practice && event.hunt!.status !== 'won')) return undefined;
  if (!won && practice) return { won, title };
  const emblem = picture(...emblemOf(captain));
  return {
    won: true,
    title,
    emblem: captain ? `<span class="medallion">${emblem}</span>` : emblem,
    prize: coins(practice ? 0 : event.hunt!.gold),
  };
}

/** Who led the squad, or its medal. */
const emblemOf = (captain: HuntCaptain | null): ReturnType<typeof ceremony> =>
  captain ? ceremony(captain.portrait) : ['distinctions', 3, 3, 2];

/**
 * Decides by life left alone: 12 means that time ran out, 0 that the squad fell.
 */
const fate = (life: number): string => (life > 0 ? 'Temps écoulé' : 'Escouade à terre');

// Panels -------------------------------------------------------------------------------------------------------------

function ready(g: Hunt): Panel {
  const { event, attempt, frost, boss } = g;
  // Named only for an open attempt; before one, the select shows who leads.
  const captain = attempt?.captain;
  const order = captain ? `${captain.name} · ${ability(captain)!.name}. ` : '';
  const danger = frost ? 'Sors des pointillés avant l’impact de la glace.' : 'Évite le rouge. Ton équipe tire seule.';
  const reward = frost
    ? (event as FrontierDefense).echo
      ? `Rejoins l’écho bleu du premier vainqueur pour obtenir ${WARD} points de bouclier par vague.`
      : 'Ta victoire ouvre un dépôt et des pistes pour tous. Le premier vainqueur laisse un écho de ses déplacements pour aider les suivants.'
    : `${boss ? 'À deux, gagnez une prime. ' : ''}Victoire · trajets deux fois plus rapides pendant ${TRAILS.hunt} h ici et autour.`;
  const title = frost
    ? `Défends le secteur ${event.sector}`
    : boss
      ? 'Deux victoires, un géant'
      : 'Élimine les trois vagues';
  return {
    title: g.practice ? event.name : title,
    text: `${order}Glisse pour viser et esquiver. ${danger}`,
    go: attempt ? 'Reprendre le combat' : `Combattre · ${SECONDS.hunt} s max`,
    note: g.practice ? 'Entraînement libre, sans gain.' : reward,
  };
}

function won({ event, frost, boss, state }: Hunt): Panel {
  const { sector, gold } = event.hunt!;
  if (frost) {
    // Links are counted in the local state, while gold and sector come from the server's record.
    const joined = state.links ? ` · Écho rejoint ${state.links} / ${WAVES}` : '';
    const shared = event.progress >= 2 ? 'Prime commune débloquée.' : 'Un autre joueur peut prolonger cet avantage.';
    return {
      title: `Frontière défendue · secteur ${sector}`,
      text: `+${gold} or · ${event.progress} défenseur${event.progress > 1 ? 's' : ''}${joined}`,
      go: 'Ouvrir le dépôt',
      note: `Récupère les provisions au dépôt. Les marches vers ce secteur et ses voisins sont deux fois plus rapides. ${shared}`,
    };
  }
  // Ends up in the text only for a boss.
  const shared = event.done
    ? ` · prime collective de ${SHARED.boss.gold} or`
    : ' · un autre commandant doit vaincre le géant pour la prime';
  return {
    title: `Victoire · secteur ${sector}`,
    text: `+${gold} or${boss ? ` · +${GIANT_MERIT} mérite${shared}` : ''}`,
    go: 'Voir le territoire',
    note: `Pistes ouvertes pendant ${TRAILS.hunt} h. Les nouvelles marches vers ce secteur et ses voisins directs prennent deux fois moins de temps. La tarrowen reste à lancer si le terrain est libre et accessible.`,
  };
}

/**
 * The select itself is the only store of this choice. Its empty value, or an id that is not
 * listed, gives null.
 */
const chosenCaptain = (g: Hunt): HuntCaptain | null => {
  const { value } = part<HTMLSelectElement>(g, '.hunt-leader select');
  return g.captains.find(({ id }) => id === value) ?? null;
};

/** The captain's face and order, where they are chosen and where they are used. */
function leader(g: Hunt): void {
  // Two captains are at work here: the one chosen in the select fills the choice, the one in
  // `g.state` fills the power button. During an attempt they may differ.
  const chosen = chosenCaptain(g);
  const choice = part(g, '.hunt-leader .face');
  choice.innerHTML = chosen ? face(chosen.portrait) : '';
  choice.hidden = !chosen;
  part(g, '.hunt-leader p').textContent = chosen
    ? `${ability(chosen)!.detail} Une fois par vague.`
    : 'Deux pouvoirs de soutien restent disponibles.';
  const { captain } = g.state;
  const button = part(g, '[data-captain]');
  button.hidden = !captain;
  part(g, '.hunt-powers').classList.toggle('with-captain', !!captain);
  // The button is hidden by now, so whatever it still shows of an earlier captain does no harm.
  if (!captain) return;
  const { name, detail } = ability(captain)!;
  button.title = `${captain.name} · ${detail}`;
  button.querySelector('.face')!.innerHTML = face(captain.portrait);
  // Replaces the whole element. The new one has to carry the class 'sign' again, or the next call
  // would not find it.
  button.querySelector('.sign')!.outerHTML = sign(SIGNS[captain.skill] ?? BOLT);
  button.querySelector('b')!.textContent = name;
}

function powers(g: Hunt): void {
  const { state, mode } = g;
  const set = (name: string, label: string, enabled: boolean): void => {
    const button = part<HTMLButtonElement>(g, `[data-${name}]`);
    write(g, `[data-${name}] small`, label);
    button.disabled = mode !== 'playing' || !enabled;
  };
  // Twenty steps make a second. Rounding up shows 1 s until the very step of readiness: 41 steps
  // to go read as 3 s.
  const wait = (step: number): number => Math.max(0, Math.ceil((step - state.tick) / 20));
  const [nova, iris] = [wait(state.nova), wait(state.iris)];
  set('nova', nova ? `${nova} s` : 'Zone', !nova);
  // At full life the button is off even when the wait is over, as there is nothing to heal.
  set('iris', iris ? `${iris} s` : `+${CURE} PV`, !iris && state.hp < state.max);
  const { captain } = state;
  if (!captain) return;
  // `used` holds the wave of the last order, so the next wave frees the order without any reset.
  const used = state.used === state.wave;
  // Only 'assault' needs a target: a foe with life left, no further sideways than PIERCE_REACH.
  const aligned =
    captain.skill !== 'assault' || state.foes.some(({ hp, x }) => hp && Math.abs(state.x - x) <= PIERCE_REACH);
  const later = state.wave === WAVES ? 'Utilisé' : 'Vague suiv.';
  // The first that applies wins: a standing shield, then an order already used, then a missing
  // target.
  const label = state.shield ? `Bouclier ${state.shield}` : used ? later : aligned ? 'Prêt' : 'Aligne-toi';
  set('captain', label, !used && !state.shield && aligned);
}
