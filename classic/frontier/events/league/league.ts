/*
 * Runs the hero league: friendly duels between two commanders, stages against the computer and
 * distinction trials all become matches on one shared board. An order first brings the board up to
 * date through tick, then opens a match, handles an invitation or passes an input to the engine. A
 * live match stores no result; settling asks the engine for the frame at the current tick, and
 * once that names a winner the match is closed, rewarded and archived. The view reads the same
 * board without settling anything.
 */
import { presence } from '../../alliance/command-post/presence.ts';
import { pick } from '../../ground/lookups.ts';
import { tell } from '../../ground/messages.ts';
import type { Commander, World } from '../../ground/records.ts';
import * as laurels from '../laurels/rules.ts';
import { tiers } from '../laurels/tables.ts';
import {
  ARENA_HEROES,
  frame,
  fresh,
  isArenaHero,
  lineup,
  newestOf,
  opponent,
  play,
  pool,
  type Recruiter,
  squad,
  toTick,
} from './engine.ts';
import type {
  ArenaFighter,
  ArenaFrame,
  ArenaMatch,
  ArenaOrder,
  ArenaServices,
  Bout,
  LeagueBoard,
  LeagueInvitation,
} from './records.ts';
import { ARCHIVED, INVITATION, STAGES } from './tables.ts';

export { fresh } from './engine.ts';

interface LeagueRank {
  id: string;
  cleared: number;
  wins: number;
  losses: number;
  draws: number;
  /** In a live match or an invitation. */
  busy: boolean;
  /** Gone for longer than a challenge waits. */
  away: boolean;
}

/** A seat's private view of the arena. */
interface ArenaView {
  live: ArenaMatch | null;
  invite: LeagueInvitation | null;
  archive: ArenaMatch[];
  /** Lineups of the three formations. */
  teams: ArenaFighter[][];
  ranks: LeagueRank[];
}

/**
 * The inherited id depends on the type: the invitation for accept and decline, the rival commander
 * for an invite, the hero for a trial.
 */
interface LeagueOrder extends ArenaOrder {
  type: string;
  army?: number;
  stage?: number;
  tier?: number;
}

/** A distinction trial before it is fought. */
export type Exhibition = Pick<ArenaMatch, 'stage' | 'teams'> & { laurel: NonNullable<ArenaMatch['laurel']> };

/** What the first win of a stage pays. */
export function prize(stage: number): { cores: number; tickets: number } {
  // Stage 5 pays 9 cores and 4 tickets, stage 6 pays 10 cores and 1 ticket.
  return { cores: 4 + stage, tickets: stage % 5 === 0 ? 4 : 1 };
}

const liveMatch = (board: LeagueBoard, id: string) => board.live.find((g) => g.ids.includes(id));
const invitation = (board: LeagueBoard, id: string) => board.invitations.find((i) => i.from === id || i.to === id);
/**
 * An invitation occupies its sender and its recipient alike, until it is answered, withdrawn or
 * lapsed.
 */
const occupied = (board: LeagueBoard, id: string) => Boolean(liveMatch(board, id) ?? invitation(board, id));

/** Drops lapsed invitations and settles decided matches. */
export function tick(w: World): void {
  const board = pool(w);
  if (board.invitations.some((i) => i.end <= w.time)) {
    board.invitations = board.invitations.filter((i) => i.end > w.time);
  }
  // Finishing a match assigns a new array to board.live instead of splicing it, so this loop keeps
  // walking the old one and skips no match.
  for (const g of board.live) settle(w, board, g);
}

function settle(w: World, board: LeagueBoard, g: ArenaMatch): void {
  const f = frame(g, toTick(w, g));
  if (f.winner !== null) finish(w, board, g, f);
}

function finish(w: World, board: LeagueBoard, g: ArenaMatch, f: ArenaFrame): void {
  g.end = f.tick;
  g.winner = f.winner!;
  board.live = board.live.filter((other) => other !== g);
  g.ids.forEach((id, side) => {
    const p = id === null ? undefined : pick(w.players, id);
    if (!p) return;
    const won = g.winner === side;
    const draw = g.winner === 2;
    const record = fresh(p);
    // Trials carry a stage too, so they are told apart first; otherwise a won trial could count as
    // a cleared stage.
    if (g.laurel) {
      if (won) laurels.award(p, g.laurel);
    } else if (g.stage > 0) {
      // Only the stage right after the highest cleared one pays: with 5 cleared, winning stage 3
      // again changes nothing.
      if (won && g.stage === record.cleared + 1) payStage(p, g);
    } else {
      record[won ? 'wins' : draw ? 'draws' : 'losses'] += 1;
    }
    const fr = won ? 'Victoire' : draw ? 'Égalité' : 'Défaite';
    const en = won ? 'Victory' : draw ? 'Draw' : 'Defeat';
    const rival = g.names[1 - side];
    const against = rival && ` · ${rival}`;
    tell(w, p, `Ligue · ${fr}${against}`, `League · ${en}${against}`);
  });
  board.archive = newestOf([g, ...board.archive], w.players, ARCHIVED);
}

function payStage(p: Commander, g: ArenaMatch): void {
  fresh(p).cleared += 1;
  g.loot = prize(g.stage);
  p.cores += g.loot.cores;
  p.tickets += g.loot.tickets;
}

function open(w: World, board: LeagueBoard, p: Commander, q: Commander | null, bout: Bout): boolean {
  // Refused before the serial moves or the board changes, so a failed opening leaves no trace.
  if (bout.teams.some((team) => !team.length)) return false;
  w.serial += 1;
  board.live.push({
    id: `league${w.serial}`,
    ids: [p.id, q ? q.id : null],
    names: [p.name, q ? q.name : ''],
    start: w.time,
    log: [],
    ...bout,
  });
  return true;
}

export function order(w: World, p: Commander, a: LeagueOrder, s: ArenaServices): boolean {
  // Lapsed invitations and decided matches must go first, or they would still make a commander
  // count as occupied below.
  tick(w);
  const board = pool(w);
  if (a.type === 'leaguePlay') {
    const g = liveMatch(board, p.id);
    if (!g || !play(w, p, g, a)) return false;
    // If this input decides the match, it is closed now instead of at the next tick.
    settle(w, board, g);
    return true;
  }
  const offer = board.invitations.find((i) => i.id === a.id && (i.from === p.id || i.to === p.id));
  if (a.type === 'leagueDecline') {
    // Only the recipient's refusal is announced to the sender; a sender who takes back his own
    // invitation does so silently.
    if (offer?.to === p.id) answer(w, offer, `${p.name} refuse ton défi`, `${p.name} declined your challenge`);
    return offer ? withdraw(board, offer) : false;
  }

  const { army } = a;
  if (army === undefined || !p.formations[army]?.length) return false;
  // Handled before the check for occupied commanders, because the invitation being accepted
  // occupies both of them.
  if (a.type === 'leagueAccept') {
    const q = offer?.to === p.id ? pick(w.players, offer.from) : undefined;
    if (!offer || !q) return false;
    // The invitation holds only a formation number, so the sender fights with that formation as it
    // stands now. He takes side 0, the accepting commander side 1.
    const teams: ArenaMatch['teams'] = [lineup(q, offer.army, s), lineup(p, army, s)];
    // If either lineup is empty nothing opens, and the invitation stays on the board.
    if (!open(w, board, q, p, { stage: 0, teams })) return false;
    answer(w, offer, `${p.name} accepte ton défi`, `${p.name} accepted your challenge`);
    return withdraw(board, offer);
  }
  if (occupied(board, p.id)) return false;
  if (a.type === 'leagueInvite') return invite(w, board, p, a.id, army);
  if (a.type === 'laurelFight') {
    const trial = exhibition(p, a.id, army, s);
    // The order must name the tier that is next for this hero, so one sent for an earlier tier
    // starts nothing.
    if (!trial || trial.laurel.tier !== a.tier || !laurels.eligible(p, trial.laurel.id, a.tier)) return false;
    // The team must be exactly one larger than the tier number: one fighter at tier 0, three at
    // tier 2.
    return trial.teams[0].length === a.tier + 1 && open(w, board, p, null, trial);
  }
  const { stage } = a;
  if (a.type !== 'leagueStage' || !Number.isInteger(stage)) return false;
  // With 4 stages cleared, 1 to 5 are open; after the last stage the cap keeps the range from
  // growing.
  if (stage! < 1 || stage! > Math.min(STAGES, fresh(p).cleared + 1)) return false;
  return open(w, board, p, null, { stage: stage!, teams: [lineup(p, army, s), opponent(stage!, s)] });
}

function answer(w: World, { from }: LeagueInvitation, fr: string, en: string): void {
  const q = pick(w.players, from);
  if (q) tell(w, q, fr, en);
}

function withdraw(board: LeagueBoard, offer: LeagueInvitation): boolean {
  board.invitations = board.invitations.filter((i) => i !== offer);
  return true;
}

function invite(w: World, board: LeagueBoard, p: Commander, id: string | undefined, army: number): boolean {
  const q = id === undefined ? undefined : pick(w.players, id);
  if (!q || q === p || occupied(board, q.id)) return false;
  w.serial += 1;
  board.invitations.push({ id: `invite${w.serial}`, from: p.id, to: q.id, army, end: w.time + INVITATION });
  return true;
}

/** The trial for a hero’s next distinction: the hero and his companions against his own double, made strong by the tier. */
export function exhibition(p: Recruiter, id: string | undefined, army: number, s: ArenaServices): Exhibition | null {
  if (!isArenaHero(id) || !p.heroes[id] || !p.formations[army]) return null;
  // Tiers count from 0, so the rank already held is also the index of the next tier; at the end of
  // the table no trial is left.
  const tier = laurels.rank(p, id);
  if (tier >= tiers.length) return null;
  const { stage } = tiers[tier]!;
  const allies = squad(p, laurels.picks(p, id, army, tier), s);
  const rivals = opponent(stage, s, laurels.opponents(ARENA_HEROES, id, tier));
  return { stage, laurel: { id, tier }, teams: [allies, laurels.empower(rivals, tier)] };
}

export function view(w: World, p: Commander, s: ArenaServices): ArenaView {
  const board = pool(w);
  const missing = presence(w)?.missing;
  // The map yields a new array, so sorting it in place below leaves the world's order of players
  // alone.
  const ranks = w.players.map((q) => {
    const { cleared, wins, losses, draws } = fresh(q);
    // A commander without an entry in missing gets an absence of 0 and is not away.
    const away = w.time - (missing?.get(q.id) ?? w.time) > INVITATION;
    return { id: q.id, cleared, wins, losses, draws, busy: occupied(board, q.id), away };
  });
  return {
    live: liveMatch(board, p.id) ?? null,
    invite: invitation(board, p.id) ?? null,
    archive: board.archive.filter((g) => g.ids.includes(p.id)).slice(0, ARCHIVED),
    teams: p.formations.map((_, army) => lineup(p, army, s)),
    ranks: ranks.sort((a, b) => b.cleared - a.cleared || b.wins - a.wins),
  };
}
