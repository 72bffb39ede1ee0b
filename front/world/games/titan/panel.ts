/** The day's raid: a lobby that shows the whole world's work, and fights of twelve impacts. */
import { clamp } from '../../../../shared/arithmetic.ts';
import { isCalm } from '../../../../shared/drawing/calm.ts';
import { glue } from '../../../../shared/typography.ts';
import { esc } from '../../../kit/markup.ts';
import type { Send } from '../../../shell/sync.ts';
import type { TitanRaid } from '../../../snapshot.ts';
import { backBar } from '../dialog.ts';
import { coins } from '../finale.ts';
import { type Game, open, part, type Run, show, start, write } from '../run.ts';
import { draw, type Impact, kindOf, load, ruin } from './renderer.ts';
import { BEST, DAMAGE, FIGHT, GOOD, HEARTS, hit, LIFE, pattern, rounds, type TitanWave, VICTORY } from './rules.ts';
import { FINISH } from '../tables.ts';
// Last, since it refines the looks that all games share.
import './panel.css';

export { PICTURES } from './renderer.ts';

interface Fight {
  waves: TitanWave[];
  hearts: number;
  score: number;
}

/**
 * A fight is measured against before: start() sets it to the raid then shown, read() replaces raid
 * with the server's answer, and gain() and ending() compare the two.
 */
interface Raid extends Run<Raid> {
  latest: () => TitanRaid | undefined;
  /** As the lobby shows it, and as it was before the fight. */
  raid: TitanRaid;
  before: TitanRaid;
  state: Fight;
  lane: number;
  /** The lane before, and when it was left. */
  from: number;
  moved: number;
  impact: Impact | null;
}

const BEATEN = 'Vaincue !';
const MIDDLE = 1;
const LANES = ['gauche', 'centre', 'droite'];
/** The last blow and the score are looked at for so long before the lobby comes back, ms. */
const LAST_LOOK = 2100;

const day = new Intl.DateTimeFormat('fr-CA', { month: 'short', day: 'numeric', hour: '2-digit', minute: '2-digit' });

/** The wave under way, or the last one of all. */
const waveOf = (g: Raid): TitanWave => g.state.waves[g.trace.length - Number(titan.over(g))]!;

/**
 * The modes share two main screens, lobby and battle. tell() fills main for a mode, paint() draws
 * the canvas if there is one, and step() settles one impact. order() words a start or a result for
 * the server, and read() says what its answer means for the run.
 */
export const titan: Game<Raid> = {
  name: 'titan',
  label: 'La Tisseuse',
  waiting: '',
  names: {
    ready: 'lobby',
    starting: 'lobby',
    unstarted: 'lobby',
    result: 'lobby',
    expired: 'lobby',
    playing: 'battle',
    paused: 'battle',
    sending: 'battle',
    unsent: 'unconfirmed',
  },
  markup: () => `
<main></main>
<footer>${backBar('data-as="close" data-exit')}<button type="button" class="go" data-as="fight" data-go data-play></button></footer>`,

  panels: {
    ready: () => ({}),
    starting: () => ({}),
    unstarted: () => ({ note: 'Départ impossible. Vérifie ta connexion et le temps restant.' }),
    playing: () => ({}),
    paused: () => ({}),
    sending: ({ state, practice }) => ({ note: practice ? '' : `Enregistrement des ${state.score} dégâts…` }),
    unsent: () => ({ note: `Résultat non confirmé. Réessaie dans les ${FINISH.told} suivant le départ.` }),
    result: (g) => ({ note: gain(g) }),
    expired: () => ({ note: 'Vérifie ton record. Cette tentative est terminée ou remplacée.' }),
  },
  tell(g, { note = '' }) {
    const { mode, dialog, raid } = g;
    // This comes before the early return, since the button must be disabled while a start is asked
    // for.
    playButton(g);
    // While a start is asked for, the lobby stays.
    if (mode === 'starting') return;
    if (mode === 'playing' || mode === 'paused') return fight(g);
    const told = note && glue(`<p role="status" class="note">${esc(note)}</p>`);
    // After a fight the field is still there and stays for its last look. When a result is sent
    // again, the pause button is gone and main gets the note alone.
    if (mode === 'sending' && dialog.querySelector('[data-pause]')) return lastLook(g, told);
    const main = part(g, 'main');
    if (mode === 'sending') main.innerHTML = told;
    else if (mode === 'unsent') main.innerHTML = banner(raid) + told + RESEND;
    else main.innerHTML = lobby(raid, told);
    main.scrollTop = 0;
  },
  hands: '[data-pause]',
  ending(g) {
    const { mode, state, before, practice, raid } = g;
    const title = `${state.score} / ${BEST}`;
    const beaten = lifeLeft(g) === 0;
    // The blow that takes her last points counts as won even with no heart left. Otherwise a heart
    // must remain, and outside practice the score must beat the old record.
    const won = beaten || (state.hearts > 0 && (practice || state.score > before.best));
    if (mode === 'sending') return { won, title, quiet: beaten };
    // The mode is tested as well as the points: practice is played while hp is 0, and would
    // otherwise be told as a victory during the fight.
    if (mode === 'playing' || mode === 'paused' || raid.hp > 0) return undefined;
    // Rays and gold come with the answer that pays.
    const paid = raid.paid && !before.paid;
    return { won: true, title: BEATEN, prize: coins(paid ? earned(before, raid) : 0), quiet: !paid };
  },
  look: () => LAST_LOOK,

  /** Other players fight too: the shell's polls bring what they did. */
  watch(g) {
    const now = g.latest();
    // A result that can still be sent again doesn't vanish with other players' news.
    const waits = g.mode === 'unsent' && now?.run?.token === g.token;
    // A fight, its start and its sending are left out, because raid and before must keep the
    // values from its beginning.
    if (!now || waits || !['ready', 'unstarted', 'unsent', 'result', 'expired'].includes(g.mode)) return;
    if ((['day', 'hp', 'fighters', 'best'] as const).every((name) => now[name] === g.raid[name])) return;
    // The raid shown so far becomes before, so ending() notices when paid turns true through
    // another player's blow.
    Object.assign(g, { before: g.raid, raid: now });
    const { scrollTop } = part(g, 'main');
    show(g, g.mode === 'unsent' ? 'ready' : (g.mode as 'ready'), {
      note: now.paid ? 'Victoire commune · Ta prime est versée.' : 'Le bilan du monde a changé.',
    });
    // tell() scrolls main to its top; without this, a reader of the lobby would lose the place
    // with each piece of news.
    part(g, 'main').scrollTop = scrollTop;
  },

  load: (g) => load().then(() => titan.paint(g)),
  paint(g) {
    const { carry, lane, from, moved, impact } = g;
    const canvas = g.dialog.querySelector('canvas');
    if (!canvas) return;
    // The lobby has a canvas only once she is beaten; while she lives it has none, and painting
    // ends above.
    if (canvas.closest('.banner')) return ruin(canvas);
    const over = titan.over(g);
    const wave = waveOf(g);
    // carry is the time already spent in the wave: 250 of 1000 ms leave 0.75, and the bar stands
    // at 75%.
    const left = over ? 0 : clamp(1 - carry / wave.ms, 0, 1);
    part(g, '.time i').style.width = `${100 * left}%`;
    // A changed name shows that the figures are old, so they are not rewritten with each frame.
    // The last impact leaves the name as it is (11 + 1 and 12 + 0 are both 12), so lastLook() has
    // to write the figures after it.
    if (part(g, '[data-wave]').textContent !== waveName(g)) figures(g);
    draw(canvas, {
      wave,
      lane,
      from,
      moved,
      left,
      impact,
      over,
      beaten: lifeLeft(g) === 0,
      now: performance.now(),
      calm: isCalm(),
    });
  },

  ms: (g) => waveOf(g).ms,
  stall: Infinity,
  away: 'pagehide',
  // The raid as shown becomes the measure for this fight. moved is 0, long past, so the runner
  // stands in the middle without sliding in.
  start: (g, seed) =>
    void Object.assign(g, {
      state: { waves: pattern(seed), hearts: HEARTS, score: 0 },
      before: g.raid,
      lane: MIDDLE,
      from: MIDDLE,
      moved: 0,
      impact: null,
    }),
  step(g, lane) {
    const wave = waveOf(g);
    const points = hit(wave, lane);
    // The next wave begins with this impact, however late its frame came.
    g.carry = wave.ms;
    g.state.score += points;
    // No points means a lost heart, and at 0 hearts over() ends the fight before all rounds are
    // played.
    if (!points) g.state.hearts--;
    g.impact = { lane, points, at: performance.now() };
  },
  over: ({ state, trace }) => !state.hearts || trace.length === rounds,
  // What counts is the lane held at the impact, not the changes on the way, so the trace needs one
  // entry for each wave played.
  input: ({ lane }) => lane,
  press(g, { key }) {
    if (key === 'ArrowLeft' || key === 'ArrowRight') choose(g, g.lane + (key === 'ArrowLeft' ? -1 : 1));
  },
  taps: {
    lane: (g, { dataset }) => choose(g, Number(dataset.lane)),
    side: (g, { dataset }) => choose(g, g.lane + Number(dataset.side)),
    fight(g) {
      const now = g.latest();
      if (!now) return g.dialog.close();
      // A drop from 30 to 12 points is no change here, but one to 0 is, for the same button would
      // then begin a practice instead of a fight.
      const changed = now.day !== g.raid.day || now.hp > 0 !== g.raid.hp > 0;
      Object.assign(g, { before: g.raid, raid: now });
      if (changed) return show(g, 'ready', { note: 'Le raid a changé. Voici le nouveau bilan.' });
      g.practice = now.hp <= 0;
      start(g);
    },
  },

  // A result names the day on which its fight began, taken from before, even if raid has been
  // renewed since. The trace is copied, so the message doesn't change with the run.
  order: ({ raid, before, token, trace }, op) =>
    op === 'start'
      ? { action: 'world.titanStart', day: raid.day }
      : { action: 'world.titanFinish', day: before.day, token: token!, trace: [...trace] },
  read(g, s, op) {
    const raid = s?.world?.titan;
    if (raid) g.raid = raid;
    if (op === 'start') return raid?.run && { ...raid.run, until: Infinity };
    if (raid) return 'judged';
    // As long as the server still knows this fight, the same result may be sent again.
    const now = g.latest();
    // undefined leaves the result open to be sent again; gone is told once the latest raid holds
    // another run or none.
    if (now?.run?.token === g.token) return undefined;
    g.raid = now ?? g.raid;
    return 'gone';
  },
};

export function play(latest: () => TitanRaid | undefined, send: Send): void {
  const raid = latest();
  if (!raid) return;
  // ending() and lifeLeft() read the state in the lobby too, so it must exist before the first
  // fight, with a score of 0. start() replaces it with the waves of the run's own seed.
  const state = { waves: pattern(0), hearts: HEARTS, score: 0 };
  open(titan, send, { latest, raid, before: raid, state, lane: MIDDLE, from: MIDDLE, moved: 0, impact: null });
}

/** Gold that the raid has paid since. */
const earned = (before: TitanRaid, { best, paid }: TitanRaid): number =>
  (paid && !before.paid ? VICTORY : 0) + (best >= GOOD.score && before.best < GOOD.score ? GOOD.gold : 0);

/** What this fight has brought, to the player and to the world. */
function gain({ practice, state: { score }, raid, before }: Raid): string {
  if (practice) return `Entraînement terminé · ${score} dégâts, sans gain.`;
  // Only what exceeds the old record reaches the world: a score of 40 after a record of 10 adds
  // 30, and a lower score adds 0.
  const added = Math.max(0, raid.best - before.best);
  const bonus = earned(before, raid);
  const paid = bonus ? ` +${bonus} or reçus.` : '';
  const full = raid.hp > 0 && raid.best === BEST ? ' Record maximal ! Un autre joueur doit prendre le relais.' : '';
  return `${score} dégâts cette fois · ${added} ajoutés au total du monde.${paid}${full}`;
}

const RESEND = '<button type="button" class="go wide" data-as="retry" data-go>Renvoyer le résultat</button>';

function playButton({ dialog, mode, raid }: Raid): void {
  const button = part<HTMLButtonElement>({ dialog }, '[data-play]');
  button.disabled = mode === 'starting';
  button.hidden = mode === 'playing' || mode === 'paused' || mode === 'sending';
  // A result that waits is the way on.
  button.className = mode === 'unsent' ? 'btn' : 'go';
  button.textContent = mode === 'unsent' ? 'Nouvel essai' : raid.hp > 0 ? `Combattre · ${FIGHT} s` : 'Entraînement';
}

/** The field of a new fight, or the same one after a pause. */
function fight(g: Raid): void {
  // The pause button exists only within the field, so finding it means that the fight goes on and
  // its canvas must not be replaced.
  if (!g.dialog.querySelector('[data-pause]')) {
    part(g, 'main').innerHTML = field;
    figures(g);
  }
  const paused = g.mode === 'paused';
  const pause = part(g, '[data-pause]');
  pause.className = paused ? 'go' : 'btn';
  pause.dataset.as = paused ? 'resume' : 'pause';
  pause.textContent = paused ? 'Reprendre' : 'Pause';
}

/** The field stays until its last blow has been seen; what is told stands where the thumbs were. */
function lastLook(g: Raid, told: string): void {
  // The lane buttons stay on view, and after practice, which has no note, the steering buttons do
  // too; none of them may move the runner any more.
  for (const button of part(g, 'main').querySelectorAll('button')) button.disabled = true;
  if (told) part(g, '.steer').outerHTML = told;
  figures(g);
}

const banner = ({ hp }: TitanRaid): string => `
<div class="banner">${hp > 0 ? '<i aria-hidden="true"></i>' : '<div class="field"><canvas aria-hidden="true"></canvas></div>'}<div>
  <small>RAID DU JOUR</small><h2>La Tisseuse</h2>${hp > 0 ? `<b>${hp} / ${LIFE} PV</b>` : `<b class="unseen">${BEATEN}</b>`}
  <div class="bar"><i style="width:${hp}%"></i></div>
</div></div>`;

function lobby(raid: TitanRaid, note: string): string {
  const { best, paid, fighters, leaders, end } = raid;
  // Players' names are escaped because the rows end up in innerHTML. Without leaders rows is
  // empty, and the lobby shows an invitation instead of an empty list.
  const rows = leaders.map(({ name, best: score }) => `<li><span>${esc(name)}</span><b>${score}</b></li>`).join('');
  return `${banner(raid)}
${note}
<p class="record">Ton record · <b>${best} / ${BEST}</b></p>
<p>Touche la piste dorée avant chaque impact. Elle inflige ${DAMAGE.gold} dégâts. La piste bleue en inflige ${DAMAGE.blue}. La rouge coûte un cœur. Tu peux changer de piste jusqu’au dernier instant.</p>
<p>Seul ton meilleur score compte. Il faut au moins deux joueurs du monde pour atteindre ${LIFE} dégâts. Vous pouvez jouer à des heures différentes.</p>
<p class="rewards"><span>${best >= GOOD.score ? '✓ ' : ''}${GOOD.gold} or dès ${GOOD.score} dégâts · </span><span>${paid ? '✓ ' : ''}${VICTORY} or par participant à la victoire</span></p>
<h3>${fighters} participation${fighters === 1 ? '' : 's'} · Meilleurs scores</h3>${rows ? `<ol>${rows}</ol>` : '<p>Ouvre le combat !</p>'}
<p class="hint">Prochaine apparition · ${day.format(end)}</p>`;
}

const lanes = LANES.map(
  (name, i) => `<button type="button" data-now="lane" data-lane="${i}"><span>Piste ${name} · </span><b></b></button>`,
);

const field = `
<header class="corner">
  <div class="who"><h2>La Tisseuse</h2><small data-wave></small></div>
  <b class="hearts"></b><div class="score"><small>Score</small><b data-score></b></div>
  <div class="life"><span data-life></span></div><div class="bar boss"><i></i></div>
</header>
<div class="field"><canvas aria-hidden="true"></canvas>${lanes.join('')}</div>
<div class="foot">
  <div class="life"><span>Temps avant impact</span><span>Vise la piste dorée · Évite le rouge</span></div>
  <div class="bar time"><i></i></div>
  <div class="steer">
    <button type="button" class="btn blue" data-now="side" data-side="-1" aria-label="Piste à gauche">◀</button>
    <button type="button" class="btn" data-as="pause" data-go data-pause>Pause</button>
    <button type="button" class="btn blue" data-now="side" data-side="1" aria-label="Piste à droite">▶</button>
  </div>
</div>`;

function choose(g: Raid, lane: number): void {
  const to = clamp(lane, 0, 2);
  // At an edge the clamp gives the same lane again: 2 + 1 becomes 2. Returning here leaves moved
  // untouched, so the slide isn't started anew.
  if (to === g.lane) return;
  Object.assign(g, { from: g.lane, lane: to, moved: performance.now() });
  mark(g);
}

function mark({ dialog, lane }: Raid): void {
  for (const button of dialog.querySelectorAll<HTMLElement>('[data-lane]'))
    button.setAttribute('aria-pressed', String(Number(button.dataset.lane) === lane));
}

/** What the weaver would have left once this score takes the place of the record. */
const lifeLeft = ({ practice, state: { score }, before }: Raid): number =>
  practice ? LIFE - score : Math.max(0, before.hp - Math.max(0, score - before.best));

const laneTexts = { gold: '◆ 5', red: '−1 ♥', blue: '2' };
const waveName = (g: Raid): string => `Vague ${g.trace.length + Number(!titan.over(g))} / ${rounds}`;

function figures(g: Raid): void {
  const { practice, state, dialog } = g;
  write(g, '[data-wave]', waveName(g));
  write(g, '.hearts', '♥'.repeat(state.hearts));
  write(g, '[data-score]', `${state.score} / ${BEST}`);
  const life = lifeLeft(g);
  write(g, '[data-life]', `${life} / ${LIFE} PV${practice ? ' · Essai' : ' · Prévision'}`);
  // The points left serve directly as a percentage, which fits a LIFE of 100.
  part(g, '.boss i').style.width = `${life}%`;
  for (const button of dialog.querySelectorAll<HTMLElement>('[data-lane]')) {
    // After the last impact waveOf() still gives the last wave, so the buttons keep the values
    // that were just played.
    const text = laneTexts[kindOf(waveOf(g), Number(button.dataset.lane))];
    button.dataset.points = text;
    button.querySelector('b')!.textContent = text;
  }
  mark(g);
}
