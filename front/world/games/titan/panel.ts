/** The day's raid: a lobby that shows the whole world's work, and fights of twelve impacts. */
import { isCalm } from '../../../../shared/drawing/calm.ts';
import { esc } from '../../../kit/markup.ts';
import type { TitanRaid } from '../../../snapshot.ts';
import type { Send } from '../../../shell/sync.ts';
import { backBar, openGame } from '../dialog.ts';
import { draw, type Impact, kindOf, load } from './renderer.ts';
import { BEST, HEARTS, hit, pattern, rounds, type TitanWave } from './rules.ts';
// Last, since it refines the looks that all games share.
import './panel.css';

interface Fight {
  raid: TitanRaid;
  practice: boolean;
  waves: TitanWave[];
  /** The lanes held at each impact. */
  trace: number[];
  lane: number;
  /** The lane before, and when it was left. */
  from: number;
  moved: number;
  hearts: number;
  score: number;
  /** When the wave began, and when the fight was paused; 0 while it goes on. */
  begun: number;
  paused: number;
  impact: Impact | null;
}

interface Raid {
  dialog: HTMLDialogElement;
  send: Send;
  latest: () => TitanRaid | undefined;
  raid: TitanRaid;
  fight: Fight | null;
  frame: number;
}

const LIFE = 100;
const MIDDLE = 1;
const LANES = ['gauche', 'centre', 'droite'];
/** The first gold is paid from this record on. */
const FIRST_REWARD = 25;

const day = new Intl.DateTimeFormat('fr-CA', { month: 'short', day: 'numeric', hour: '2-digit', minute: '2-digit' });

let isOpen = false;

export function openTitan(initial: TitanRaid | undefined, send: Send, latest: () => TitanRaid | undefined): void {
  if (!initial || isOpen) return;
  isOpen = true;
  const hide = (): void => void (document.hidden && g.fight && !g.fight.paused && pause(g));
  document.addEventListener('visibilitychange', hide);
  const timer = setInterval(() => refresh(g), 1500);
  const markup = `<main></main><footer>${backBar('data-exit')}<button type="button" class="go" data-play></button></footer>`;
  const dialog = openGame('titan', 'La Tisseuse', markup, () => {
    g.fight = null;
    isOpen = false;
    cancelAnimationFrame(g.frame);
    clearInterval(timer);
    document.removeEventListener('visibilitychange', hide);
  });
  const g: Raid = { dialog, send, latest, raid: initial, fight: null, frame: 0 };
  load();
  dialog.querySelector('[data-exit]')!.addEventListener('click', () => dialog.close());
  playButton(g).addEventListener('click', () => void start(g));
  dialog.addEventListener('keydown', (event) => {
    if (!g.fight || !/^Arrow(Left|Right)$/.test(event.key)) return;
    event.preventDefault();
    choose(g, g.fight.lane + (event.key === 'ArrowLeft' ? -1 : 1));
  });
  lobby(g);
  playButton(g).focus();
}

const playButton = (g: Raid): HTMLButtonElement => g.dialog.querySelector<HTMLButtonElement>('[data-play]')!;
const main = (g: Raid): HTMLElement => g.dialog.querySelector('main')!;

// Lobby --------------------------------------------------------------------------------------------------------------

function lobby(g: Raid, note = ''): void {
  const { hp, best, paid, fighters, leaders, end } = g.raid;
  g.fight = null;
  g.dialog.dataset.mode = 'lobby';
  const button = playButton(g);
  Object.assign(button, { hidden: false, disabled: false, textContent: hp > 0 ? 'Combattre · 18 s' : 'Entraînement' });
  const rows = leaders.map(({ name, best: score }) => `<li><span>${esc(name)}</span><b>${score}</b></li>`).join('');
  main(g).innerHTML =
    `<div class="banner"><i aria-hidden="true"></i><div><small>RAID DU JOUR</small><h2>La Tisseuse</h2><b>${hp > 0 ? `${hp} / ${LIFE} PV` : 'Vaincue !'}</b><div class="bar"><i style="width:${hp}%"></i></div></div></div>
${note && `<p role="status" class="note">${esc(note)}</p>`}
<p class="record">Ton record · <b>${best} / ${BEST}</b></p>
<p>Touche la piste dorée avant chaque impact. Elle inflige 5 dégâts. La piste bleue en inflige 2. La rouge coûte un cœur. Tu peux changer de piste jusqu’au dernier instant.</p>
<p>Seul ton meilleur score compte. Il faut au moins deux joueurs du monde pour atteindre 100 dégâts. Vous pouvez jouer à des heures différentes.</p>
<p class="rewards"><span>${best >= FIRST_REWARD ? '✓ ' : ''}5 or dès 25 dégâts · </span><span>${paid ? '✓ ' : ''}20 or par participant à la victoire</span></p>
<h3>${fighters} participation${fighters === 1 ? '' : 's'} · Meilleurs scores</h3>${rows ? `<ol>${rows}</ol>` : '<p>Ouvre le combat !</p>'}
<p class="hint">Prochaine apparition · ${day.format(end)}</p>`;
  main(g).scrollTop = 0;
}

/** Other players fight too: the shell's polls bring what they did. */
function refresh(g: Raid): void {
  const button = playButton(g);
  const now = g.latest();
  if (g.fight || button.hidden || button.disabled || !now) return;
  // A result that waits to be sent again must not vanish with other players' news.
  if (g.dialog.dataset.mode === 'unconfirmed' && now.run && now.run.token === g.raid.run?.token) return;
  if ((['day', 'hp', 'fighters', 'best'] as const).every((field) => now[field] === g.raid[field])) return;
  g.raid = now;
  const { scrollTop } = main(g);
  lobby(g, now.paid ? 'Victoire commune · Ta prime est versée.' : 'Le bilan du monde a changé.');
  main(g).scrollTop = scrollTop;
}

async function start(g: Raid): Promise<void> {
  const now = g.latest();
  if (!now) return g.dialog.close();
  if (now.day !== g.raid.day || now.hp > 0 !== g.raid.hp > 0) {
    g.raid = now;
    return lobby(g, 'Le raid a changé. Voici le nouveau bilan.');
  }
  playButton(g).disabled = true;
  const practice = now.hp <= 0;
  const s = practice ? null : await g.send({ action: 'world.titanStart', day: now.day }).catch(() => undefined);
  if (!g.dialog.open) return;
  const raid = practice ? now : s?.world?.titan;
  if (!raid || (!practice && !raid.run))
    return lobby(g, 'Départ impossible. Vérifie ta connexion et le temps restant.');
  battle(g, raid, practice);
}

// Fight --------------------------------------------------------------------------------------------------------------

function battle(g: Raid, raid: TitanRaid, practice: boolean): void {
  const now = performance.now();
  g.raid = raid;
  g.fight = {
    raid,
    practice,
    waves: pattern(practice ? Date.now() : raid.run!.seed),
    trace: [],
    lane: MIDDLE,
    from: MIDDLE,
    moved: 0,
    hearts: HEARTS,
    score: 0,
    begun: now,
    paused: 0,
    impact: null,
  };
  g.dialog.dataset.mode = 'battle';
  playButton(g).hidden = true;
  const lanes = LANES.map(
    (name, i) => `<button type="button" data-lane="${i}"><span>Piste ${name} · </span><b></b></button>`,
  );
  main(g).innerHTML =
    `<header class="corner"><div class="who"><h2>La Tisseuse</h2><small data-wave></small></div><b class="hearts"></b><div class="score"><small>Score</small><b data-score></b></div>
<div class="life"><span data-life></span></div><div class="bar boss"><i></i></div></header>
<div class="field"><canvas aria-hidden="true"></canvas>${lanes.join('')}</div>
<div class="foot"><div class="life"><span>Temps avant impact</span><span>Vise la piste dorée · Évite le rouge</span></div><div class="bar time"><i></i></div>
<div class="steer"><button type="button" class="btn blue" data-side="-1" aria-label="Piste à gauche">◀</button><button type="button" class="btn" data-pause>Pause</button><button type="button" class="btn blue" data-side="1" aria-label="Piste à droite">▶</button></div></div>`;
  const { fight } = g;
  for (const button of main(g).querySelectorAll<HTMLElement>('[data-lane], [data-side]')) {
    const { lane, side } = button.dataset;
    const aim = (): void => choose(g, lane ? Number(lane) : fight.lane + Number(side));
    // The finger counts when it comes down.
    button.addEventListener('pointerdown', (event) => void (event.button || aim()));
    button.addEventListener('click', ({ detail }) => void (detail || aim()));
  }
  main(g)
    .querySelector('[data-pause]')!
    .addEventListener('click', () => pause(g));
  figures(g, fight);
  mark(g, fight);
  g.frame = requestAnimationFrame((next) => play(g, next));
}

function choose(g: Raid, lane: number): void {
  const { fight } = g;
  if (!fight || fight.paused) return;
  const to = Math.min(2, Math.max(0, lane));
  if (to === fight.lane) return;
  Object.assign(fight, { from: fight.lane, lane: to, moved: performance.now() });
  mark(g, fight);
}

function mark(g: Raid, { lane }: Fight): void {
  for (const button of main(g).querySelectorAll<HTMLElement>('[data-lane]'))
    button.setAttribute('aria-pressed', String(Number(button.dataset.lane) === lane));
}

const laneTexts = { gold: '◆ 5', red: '−1 ♥', blue: '2' };

function figures(g: Raid, fight: Fight): void {
  const { raid, practice, trace, score, hearts, waves } = fight;
  const write = (selector: string, text: string): void => {
    main(g).querySelector(selector)!.textContent = text;
  };
  write('[data-wave]', `Vague ${trace.length + 1} / ${rounds}`);
  write('.hearts', '♥'.repeat(hearts));
  write('[data-score]', `${score} / ${BEST}`);
  // What the world would have left once this score takes the place of the record.
  const life = practice ? LIFE - score : Math.max(0, raid.hp - Math.max(0, score - raid.best));
  write('[data-life]', `${life} / ${LIFE} PV${practice ? ' · Essai' : ' · Prévision'}`);
  main(g).querySelector<HTMLElement>('.boss i')!.style.width = `${life}%`;
  const wave = waves[trace.length]!;
  for (const button of main(g).querySelectorAll<HTMLElement>('[data-lane]')) {
    const lane = Number(button.dataset.lane);
    const text = laneTexts[kindOf(wave, lane)];
    button.dataset.points = text;
    button.querySelector('b')!.textContent = text;
  }
}

function play(g: Raid, now: number): void {
  const { fight } = g;
  if (!fight || fight.paused) return;
  const wave = fight.waves[fight.trace.length]!;
  const left = Math.min(1, Math.max(0, 1 - (now - fight.begun) / wave.ms));
  main(g).querySelector<HTMLElement>('.time i')!.style.width = `${100 * left}%`;
  const { lane, from, moved, impact } = fight;
  draw(main(g).querySelector('canvas')!, { wave, lane, from, moved, left, impact, now, calm: isCalm() });
  if (!left && strike(g, fight, wave, now)) return void finish(g, fight);
  g.frame = requestAnimationFrame((next) => play(g, next));
}

/** The impact; true when it was the last. */
function strike(g: Raid, fight: Fight, wave: TitanWave, now: number): boolean {
  const points = hit(wave, fight.lane);
  fight.trace.push(fight.lane);
  fight.score += points;
  if (!points) fight.hearts--;
  fight.impact = { lane: fight.lane, points, at: now };
  fight.begun = now;
  if (!fight.hearts || fight.trace.length === rounds) return true;
  figures(g, fight);
  return false;
}

function pause(g: Raid): void {
  const { fight } = g;
  if (!fight) return;
  const now = performance.now();
  if (fight.paused) {
    fight.begun += now - fight.paused;
    fight.paused = 0;
    g.frame = requestAnimationFrame((next) => play(g, next));
  } else {
    fight.paused = now;
    cancelAnimationFrame(g.frame);
  }
  main(g).querySelector('[data-pause]')!.textContent = fight.paused ? 'Reprendre' : 'Pause';
}

async function finish(g: Raid, fight: Fight): Promise<void> {
  const { raid: before, score, trace } = fight;
  g.fight = null;
  if (fight.practice) return lobby(g, `Entraînement terminé · ${score} dégâts, sans gain.`);
  g.dialog.dataset.mode = 'sending';
  playButton(g).hidden = true;
  main(g).innerHTML = `<p role="status" class="note">Enregistrement des ${score} dégâts…</p>`;
  const { token } = before.run!;
  const s = await g.send({ action: 'world.titanFinish', day: before.day, token, trace }).catch(() => undefined);
  if (!g.dialog.open) return;
  const raid = s?.world?.titan;
  if (!raid) return unconfirmed(g, fight);
  const gain = Math.max(0, raid.best - before.best);
  const first = raid.best >= FIRST_REWARD && before.best < FIRST_REWARD;
  const bonus = (raid.paid && !before.paid ? 20 : 0) + (first ? 5 : 0);
  g.raid = raid;
  const paid = bonus ? ` +${bonus} or reçus.` : '';
  const full = raid.hp > 0 && raid.best === BEST ? ' Record maximal ! Un autre joueur doit prendre le relais.' : '';
  lobby(g, `${score} dégâts cette fois · ${gain} ajoutés au total du monde.${paid}${full}`);
}

/** As long as the server still knows this fight, the same result may be sent again. */
function unconfirmed(g: Raid, fight: Fight): void {
  const now = g.latest();
  if (now?.run?.token !== fight.raid.run!.token) {
    g.raid = now ?? g.raid;
    return lobby(g, 'Vérifie ton record. Cette tentative est terminée ou remplacée.');
  }
  g.dialog.dataset.mode = 'unconfirmed';
  main(g).innerHTML =
    `<p role="status" class="note">Résultat non confirmé. Réessaie dans les dix minutes suivant le départ.</p><button type="button" class="btn wide">Renvoyer le résultat</button>`;
  main(g)
    .querySelector('button')!
    .addEventListener('click', () => void finish(g, fight));
  Object.assign(playButton(g), { hidden: false, disabled: false, textContent: 'Nouvel essai' });
}
