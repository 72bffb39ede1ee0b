/*
 * Goes through the league data of a world and throws at the first value that breaks a rule. Player
 * counters and list sizes come first, then invitations, running matches and the archive. Each
 * match passes the same shape check, and archived ones are then replayed, which relies on their
 * teams and log having been checked before.
 */
import { isList, isWhole } from '../../../../shared/input-checks.ts';
import { tiers } from '../laurels/tables.ts';
import { frame, fresh, INPUT_KINDS, isArenaHero, pool } from './engine.ts';
import { INPUTS, LIMIT, MAX_ARCHIVE, MAX_STAT, STAGES } from './tables.ts';
import type { ArenaFighter, ArenaMatch, LeagueHolder } from './records.ts';

function demand(ok: unknown): asserts ok {
  if (!ok) throw new Error('Invalid hero league');
}

/** Checks a saved arena. Every finished match is replayed and must end as it is stored. */
export function check(w: LeagueHolder): void {
  const board = pool(w);
  for (const p of w.players) {
    const record = fresh(p);
    demand(isWhole(record.cleared, 0, STAGES));
    for (const n of [record.wins, record.losses, record.draws]) demand(isWhole(n, 0, 1e9));
  }
  demand(isList(board.live, 8));
  demand(isList(board.invitations, 4));
  demand(isList(board.archive, MAX_ARCHIVE));

  const players = new Set(w.players.map((p) => p.id));
  const busy = new Set<string>();
  // Claims a player for one engagement, counted across invitations and live matches together. A
  // second claim throws, so an invitation with the same player in from and to fails at its second
  // call.
  const engage = (id: string) => {
    demand(players.has(id) && !busy.has(id));
    busy.add(id);
  };
  for (const offer of board.invitations) {
    demand(offer && isWhole(offer.army, 0, 2) && Number.isFinite(offer.end) && typeof offer.id === 'string');
    engage(offer.from);
    engage(offer.to);
  }
  for (const g of board.live) {
    checkMatch(g, players);
    for (const id of g.ids) if (id !== null) engage(id);
  }
  // Archived matches claim nobody, so a player may appear in several of them and still be in a
  // live one.
  for (const g of board.archive) {
    checkMatch(g, players);
    checkResult(g);
  }
}

function checkMatch(g: ArenaMatch, players: ReadonlySet<string>): void {
  demand(g && typeof g.id === 'string' && isWhole(g.stage, 0, STAGES) && Number.isFinite(g.start));
  demand(Array.isArray(g.ids) && g.ids.length === 2 && players.has(g.ids[0]));
  const [first, second] = g.ids;
  // A stage above 0 has one player, so the second id must be null; stage 0 needs two different
  // known players.
  demand(g.stage > 0 ? second === null : second !== null && second !== first && players.has(second));
  demand(Array.isArray(g.names) && g.names.length === 2 && g.names.every((name) => typeof name === 'string'));
  demand(Array.isArray(g.teams) && g.teams.length === 2);
  demand(isList(g.log, INPUTS + 1));
  g.teams.forEach(checkTeam);
  if (g.laurel) checkTrial(g, g.laurel);
  let t = 0;
  for (const e of g.log) {
    // The lower bound is the time of the entry before, so times may repeat but not go back: 5, 5,
    // 9 passes, while 5, 4 throws.
    demand(e && isWhole(e.t, t, LIMIT) && isWhole(e.side, 0, 1) && isWhole(e.slot, 0, 4));
    demand(INPUT_KINDS.includes(e.kind));
    t = e.t;
  }
}

function checkTeam(team: ArenaFighter[]): void {
  demand(isList(team, 5) && team.length);
  for (const u of team) {
    demand(u && isArenaHero(u.id));
    for (const n of [u.hp, u.attack, u.skill, u.tempo]) demand(isWhole(n, 1, MAX_STAT));
    demand(isWhole(u.heir ?? 0, 0, 12) && isWhole(u.current ?? u.hp, 0, u.hp));
    demand(isWhole(u.openShield ?? 0, 0, MAX_STAT) && isWhole(u.openEnergy ?? 0, 0, 100));
  }
}

function checkTrial(g: ArenaMatch, { id, tier }: NonNullable<ArenaMatch['laurel']>): void {
  demand(isWhole(tier, 0, 2) && isArenaHero(id) && g.stage === tiers[tier]!.stage);
  // Tier 0, 1 or 2 asks for one, two or three heroes on both sides, led by the laurel's hero.
  // checkTeam has already refused empty teams, so team[0] exists.
  demand(g.teams.every((team) => team.length === tier + 1 && team[0]!.id === id));
}

function checkResult(g: ArenaMatch): void {
  demand(isWhole(g.end, 0, LIMIT) && isWhole(g.winner, 0, 2));
  const last = g.log.at(-1);
  demand(!last || last.t <= g.end);
  const f = frame(g, g.end);
  demand(f.tick === g.end && f.winner === g.winner);
}
