/**
 * Runs of the five games of skill. The server gives out the seed, plays the submitted inputs again and keeps the result.
 * Answers get lost: whoever sends the same inputs again finds the same result, and nobody is paid twice.
 */
import { spelled } from '../../shared/typography.ts';
import type { HuntCaptain } from '../snapshot.ts';
import * as assaultRules from '../world/games/assault/rules.ts';
import * as escortRules from '../world/games/escort/rules.ts';
import * as huntRules from '../world/games/hunt/rules.ts';
import * as rampartRules from '../world/games/rampart/rules.ts';
import { FINISH, FULL_BONUS, PERFECT, SECONDS } from '../world/games/tables.ts';
import * as titanRules from '../world/games/titan/rules.ts';
import { secretSeed, secretToken } from './chance.ts';
import { noteOf } from './city/city.ts';
import { dayAt, MINUTE } from './clock.ts';
import { exact, flag, optional, type Reader, whole } from './fields.ts';
import type { Army, RampartRun } from './map/armies.ts';
import { PROMISES } from './map/encounter-tables.ts';
import { type Attempt, type Meeting, meetingNamed, succeed, visit } from './map/encounters.ts';
import { assaultEnd, siegesAgainst } from './map/sieges.ts';
import { raider, strike, titanHealth } from './map/titan.ts';
import { pay } from './people/commanders.ts';
import { edit, insert, listBy, type New } from './record.ts';
import { must, refuse } from './refusal.ts';
import type { Orders, Turn } from './subject.ts';

/** Tables of this subject: runs stand in the rows of armies, meetings and raiders. */
export interface Tables {}

/** An escort, a hunt and a raid must be finished within this. */
const PATIENCE = FINISH.minutes * MINUTE;
/** Clocks of page and server may differ by this much in a run. */
const TOLERANCE = 2000;
/**
 * In milliseconds. Assault and rampart have a fixed length; for an escort or a hunt it follows
 * from the steps played, and a raid's replay gives its own.
 */
const ASSAULT_TIME = 1000 * SECONDS.assault;
const RAMPART_TIME = 1000 * SECONDS.rampart;

/** The rules themselves check every entry. */
const inputs = ((value) => value) as Reader<number[]>;

/** What the rules find wrong with a trace is the player's answer. */
function judge<T>(replay: () => T): T {
  try {
    return replay();
  } catch (error) {
    // The rules report a bad trace with a plain `Error`, whose message goes to the player. A
    // `TypeError` or any other named error is passed on unchanged, as it isn't an answer to a
    // player.
    if (error instanceof Error && error.name === 'Error') return refuse(error.message);
    throw error;
  }
}

/**
 * A run that needs 20 000 ms is accepted from 18 000 ms after its start. Callers replay first,
 * since for some games only the replay tells how long the run was.
 */
const inTime = (time: number, begun: number, needs: number): void =>
  must(time - begun >= needs - TOLERANCE, 'Résultat arrivé trop tôt. Renvoie-le dans quelques secondes.');

/**
 * One text for no run, a wrong token and a run that a later start has replaced.
 */
const REPLACED = 'Cette tentative est terminée ou remplacée.';

// Escort and hunt ----------------------------------------------------------------------------------------------------

const attemptAt = ({ world, me }: Turn, { id }: Readonly<Meeting>): Readonly<Attempt> | undefined =>
  listBy(world, 'attempts', 'player', me.id).find(({ meeting }) => meeting === id);

/**
 * As the page sent them, still unchecked: `huntWith` does that. A convoy ignores them.
 */
interface Wishes {
  formation?: string;
  echo: boolean;
  captain?: string;
}

/** What a hunt keeps from its start to its end. */
function huntWith(turn: Turn, { track }: Readonly<Meeting>, { formation, echo, captain }: Wishes): Partial<Attempt> {
  // Compared with the two names themselves; a missing formation is refused as well.
  must(formation === 'line' || formation === 'guard', 'Formation inconnue.');
  // The attempt keeps the captain's whole entry, not just the id, because `result` hands it to the
  // replay without looking it up again.
  const chosen: HuntCaptain | undefined = captain
    ? noteOf(turn.world, turn.me)?.captains.find(({ id }) => id === captain)
    : undefined;
  must(chosen || !captain, 'Ce capitaine n’est plus disponible.');
  // Absent parts are left out rather than stored as undefined. An echo that is wished for where
  // the meeting has no track is ignored, not refused.
  return { formation, ...(chosen && { captain: chosen }), ...(echo && track && { track }) };
}

/** A run under way is given out again, so that another page can go on with it. */
function begin(turn: Turn, meeting: Readonly<Meeting>, sector: number, wishes: Wishes): void {
  const { world, me, time, secret } = turn;
  // Comes first, so a winner can't start again, whatever the state of the attempt.
  must(!meeting.winners.includes(me.id), 'Participation déjà enregistrée.');
  const before = attemptAt(turn, meeting);
  // Before the check of the sector: a run under way stays valid when its creature has moved on.
  // The new wishes are dropped, since the run was started with others.
  if (before?.status === 'active' && before.until > time) return;
  must(meeting.sector === sector, 'Cette rencontre a changé de secteur.');
  // The run never outlasts its meeting: with four minutes left there, it gets four instead of the
  // full patience. A refusal from `huntWith` comes while this object is built, before anything is
  // written.
  const run: New<Attempt> = {
    player: me.id,
    meeting: meeting.id,
    status: 'active',
    seed: secretSeed(secret),
    token: secretToken(secret),
    begun: time,
    until: Math.min(time + PATIENCE, meeting.end),
    sector,
    gold: 0,
    life: 0,
    ...(meeting.kind !== 'convoy' && huntWith(turn, meeting, wishes)),
  };
  // One row for each player and meeting: `attemptAt` takes the first it finds, so a retry must
  // reuse the row.
  if (!before) return void insert(world, 'attempts', run);
  const row = edit(world, 'attempts', before.id);
  // The new run may lack these, and `Object.assign` would then leave those of the last try in
  // place. They must go before it, or the new captain and track would be lost.
  for (const field of ['captain', 'track', 'kills', 'crates'] as const) delete row[field];
  Object.assign(row, run);
}

/** Plays the inputs again; gives what the attempt earned, or nothing when it was lost. */
function result(run: Readonly<Attempt>, { kind }: Readonly<Meeting>, trace: number[]) {
  // Everything but the trace comes from the stored attempt, so what a finish says about formation
  // or captain has no effect.
  const { seed, formation = 'line', captain = null, track = null } = run;
  if (kind === 'convoy') {
    const s = judge(() => escortRules.verify(seed, trace));
    const found = { won: escortRules.won(s), premium: escortRules.premium(s), steps: s.tick };
    return { ...found, kept: { life: s.life, crates: s.crates }, track: undefined };
  }
  const frost = kind === 'frontier';
  // The frontier is fought as a boss with frost; a creature is neither.
  const boss = frost || kind === 'boss';
  const s = judge(() => huntRules.replay(seed, boss, formation, trace, false, captain, frost, track));
  const found = { won: s.won, premium: huntRules.premium(s), steps: s.tick };
  return { ...found, kept: { life: s.hp, kills: s.kills }, track: s.track };
}

function finish(turn: Turn, meeting: Readonly<Meeting>, token: string | undefined, trace: number[]): void {
  const { world, me, time } = turn;
  const run = attemptAt(turn, meeting);
  // A missing token is refused by itself, so that it can't match a run that has none.
  must(run && token && run.token === token, REPLACED);
  // Judged before: the answer was lost.
  if (run.status !== 'active') return;
  // Checked after the status, so that repeating an order already judged stays silent even past the
  // deadline.
  must(run.until > time, 'Le délai de cette tentative est dépassé.');
  const { won, premium, steps, kept, track } = result(run, meeting, trace);
  // An attempt without `begun` counts as started long ago.
  inTime(time, run.begun ?? 0, steps * huntRules.MS);
  const { gold } = PROMISES[meeting.kind];
  const row = edit(world, 'attempts', run.id);
  // A creature may have wandered on during the fight.
  const { sector } = meeting;
  // From here on the status is no longer 'active', and the same order sent again returns above
  // without paying. The row shows promised gold and premium together, but only the premium is paid
  // below.
  Object.assign(row, { status: won ? 'won' : 'lost', gold: won ? gold + premium : 0, sector, ...kept });
  // A lost attempt stays in its row, where `begin` can put the next one.
  if (!won) return;
  // Simulated commanders win without a way of their own.
  if (meeting.kind === 'frontier' && !meeting.track) edit(world, 'meetings', meeting.id).track = track;
  pay(world, me.id, premium);
  succeed(turn, meeting.id, me.id);
}

// Assault and rampart ------------------------------------------------------------------------------------------------

function ownArmy({ world, me }: Turn, id: number): Readonly<Army> {
  const army = world.armies[id];
  // A missing army gets the same answer as one that belongs to somebody else.
  must(army?.player === me.id, 'Ce détachement n’est plus disponible.');
  return army;
}

/** An army that still has a siege before it. */
function attacker(turn: Turn, id: number): Readonly<Army> {
  const army = ownArmy(turn, id);
  // At the very moment of the end it is already too late.
  must(assaultEnd(turn, army) > turn.time, 'Ce siège est terminé.');
  return army;
}

/** A garrison's siege, by the alliance that leads it and the moment of its result. */
function defender(turn: Turn, id: number, enemy: number, until: number): { army: Readonly<Army>; siege: number } {
  const army = ownArmy(turn, id);
  // The page names a siege by enemy and due time. Both must match exactly, so a page that shows an
  // older siege can't act on a newer one.
  const siege = siegesAgainst(turn.world, army).find(({ alliance, due }) => alliance === enemy && due === until);
  must(siege && until > turn.time, 'Cette défense est terminée.');
  return { army, siege: siege.id };
}

export const orders: Orders = {
  'world.encounter': {
    fields: {
      id: exact(),
      sector: whole(1, 500),
      op: optional((value) => (value === 'start' || value === 'finish' ? value : refuse('Demande inconnue.'))),
      token: optional(exact()),
      trace: optional(inputs),
      formation: optional(exact()),
      echo: flag,
      captain: optional(exact()),
    },
    apply(turn, { id, sector, op, token, trace = [], formation, echo = false, captain }) {
      // Without `op` there is no game: the order is a visit.
      if (!op) return visit(turn, id, sector);
      const meeting = meetingNamed(turn, id);
      // Other kinds can be visited but have no rules to replay.
      must(['convoy', 'creature', 'boss', 'frontier'].includes(meeting.kind), 'Cette rencontre ne se joue pas.');
      if (op === 'start') begin(turn, meeting, sector, { formation, echo, captain });
      else finish(turn, meeting, token, trace);
    },
  },

  // One course a siege: a second start, on another device, mustn't let the first run be judged by another.
  'world.assaultStart': {
    fields: { id: whole(1) },
    apply(turn, { id }) {
      const { assault } = attacker(turn, id);
      // Nothing is left to gain, and the stored run stays as it is.
      if (assault?.bonus === FULL_BONUS) return;
      // The order of the parts matters: a stored seed overrides the fresh one, score and bonus
      // survive, and only `begun` is renewed. The fresh seed counts at the first start alone.
      edit(turn.world, 'armies', id).assault = { seed: secretSeed(turn.secret), ...assault, begun: turn.time };
    },
  },

  'world.assaultFinish': {
    fields: { id: whole(1), trace: inputs },
    apply(turn, { id, trace }) {
      const { assault, lent } = attacker(turn, id);
      // There is no token here, as the course stays the same for the whole siege; `begun` shows
      // that it was started.
      must(assault?.begun !== undefined, REPLACED);
      // The skill of the first hero in the team, or null when the army has no team or an empty
      // one.
      const captain = lent.team?.heroes[0]?.skill ?? null;
      const { score, bonus } = judge(() => assaultRules.replay(assault.seed, trace, captain));
      inTime(turn.time, assault.begun, ASSAULT_TIME);
      // The -1 lets a first score of 0 be kept. An equal score writes nothing, which makes a
      // repeated order harmless.
      if (score > (assault.score ?? -1)) edit(turn.world, 'armies', id).assault = { ...assault, score, bonus };
    },
  },

  'world.rampartStart': {
    fields: { id: whole(1), enemy: whole(1), until: whole() },
    apply(turn, { id, enemy, until }) {
      const { army, siege } = defender(turn, id, enemy, until);
      const before = army.ramparts.find((run) => run.siege === siege);
      // A perfect defence can't be improved, so no further run is given out.
      must(before?.score !== PERFECT.rampart, `Les ${spelled(PERFECT.rampart)} cristaux sont déjà arrêtés.`);
      const begun = turn.time;
      // Unlike in an assault, seed and token are drawn anew and override the old ones, so an
      // unfinished run can no longer be handed in. Score, bonus and `judged` are carried over.
      const run: RampartRun = {
        ...before,
        siege,
        seed: secretSeed(turn.secret),
        token: secretToken(turn.secret),
        begun,
      };
      // Keeps one entry for each siege; without an earlier one the filter removes nothing.
      edit(turn.world, 'armies', id).ramparts = [...army.ramparts.filter((other) => other !== before), run];
    },
  },

  'world.rampartFinish': {
    fields: { id: whole(1), enemy: whole(1), until: whole(), token: exact(), trace: inputs },
    apply(turn, { id, enemy, until, token, trace }) {
      const { army, siege } = defender(turn, id, enemy, until);
      const open = army.ramparts.find((run) => run.siege === siege);
      // Must come before the next check: a judged run has lost its token, and a repeat would
      // otherwise be refused.
      if (token && open?.judged === token) return;
      must(open?.token && open.token === token, REPLACED);
      const { score } = judge(() => rampartRules.replay(open.seed, trace));
      inTime(turn.time, open.begun ?? 0, RAMPART_TIME);
      // After a 7, a run of 0 leaves the score at 7 and the bonus at 21.
      const best = Math.max(score, open.score ?? 0);
      // Takes the token out of the entry and keeps it as `judged`: the run can't be finished
      // twice, but its repeat is recognised.
      const { token: judged, ...run } = open;
      const done: RampartRun = { ...run, judged, score: best, bonus: rampartRules.EACH * best };
      edit(turn.world, 'armies', id).ramparts = army.ramparts.map((other) => (other === open ? done : other));
    },
  },

  'world.titanStart': {
    fields: { day: whole() },
    apply(turn, { day }) {
      const { realm, world, me, time, secret } = turn;
      // A page left open past the change of day must not start a run for the raid before.
      must(day === dayAt(realm, time), 'Ce raid est terminé. Le suivant a commencé.');
      must(titanHealth(turn) > 0, 'La Tisseuse est déjà vaincue.');
      const run = { seed: secretSeed(secret), token: secretToken(secret), begun: time, until: time + PATIENCE };
      // Replaces a run under way, whose token then no longer counts. `until` may lie in the next
      // day, where the check of the day refuses the result.
      edit(world, 'raiders', raider(turn, me.id).id).run = run;
    },
  },

  'world.titanFinish': {
    fields: { day: whole(), token: exact(), trace: inputs },
    apply(turn, { day, token, trace }) {
      const { realm, world, me, time } = turn;
      must(day === dayAt(realm, time), 'Ce raid est terminé. Le suivant a commencé.');
      const { id, run, judged } = raider(turn, me.id);
      // Recognises the repeat by the token kept below, since the run itself is gone by then.
      if (token && judged === token) return;
      must(run && run.token === token && run.until > time, REPLACED);
      const { score, ms } = judge(() => titanRules.replay(run.seed, trace));
      // The replay says how many milliseconds this fight took.
      inTime(time, run.begun, ms);
      const row = edit(world, 'raiders', id);
      delete row.run;
      row.judged = token;
      // Gets the score of every judged fight, better or worse than the last. The run is closed by
      // then, so a repeat never reaches this line.
      strike(turn, me.id, score);
    },
  },
};
