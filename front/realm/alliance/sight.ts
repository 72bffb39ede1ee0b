/*
 * Builds what a player sees about alliances: the full detail of their own, and a list of them all
 * with the player's relation to each. The detail is worked out afresh for each call from the
 * treasury, the roll, the admissions and the teamwork tables. The list is kept under a key that
 * names its audience and the quiet alliances, so players who would read the same rows can share
 * one result. Quiet alliances have to be known before the list, since they shape both its key and
 * its order.
 */
import type { AllianceDetail, AllianceListing, Rank } from '../../snapshot.ts';
import { HOUR } from '../clock.ts';
import { type Finished, finished } from '../finished.ts';
import { attacksOn } from '../map/sieges.ts';
import { landsOf } from '../map/territories.ts';
import { list, listBy, read, remember } from '../record.ts';
import type { Look, View } from '../subject.ts';
import { admissionOf, isOpen, successionBlock } from './admissions.ts';
import { type Alliance, declared, isAway, lastSeen, members, relation, rollOf } from './alliances.ts';
import { chronicleOf } from './chronicle.ts';
import { eligibleUntil, standingOf, WEIGHED_DAYS, weightOf } from './contributions.ts';
import { askBlock, gatheringsOf, nextTeam, pleasOf } from './teamwork.ts';
import {
  BASE_STOCK,
  calmBlock,
  GOLD,
  ownStock,
  payments,
  production,
  stockRows,
  treasuryOf,
  yieldOf,
} from './treasury.ts';

/** What a member may know of their alliance. */
function detail(look: Look): AllianceDetail | null {
  const { realm, world, me, time } = look;
  // Without a row under the commander's alliance there is nothing to tell, and null ends the work
  // before anything is summed.
  const alliance = world.alliances[me.alliance];
  if (!alliance) return null;
  const { id, name, settings, level } = alliance;
  const { gold, reserve, logistics, relay } = treasuryOf(world, id);
  // Production comes as one record with gold among the resources; gold is split off as the hourly
  // rate, so that the rest can be shown as stock alone.
  const { [GOLD]: rate = 0, ...stock } = production(world, alliance, time);
  const attacks = attacksOn(look, id);
  const roll = rollOf(world, id).map((member) => {
    // Weighed once for each member and used three times: here, for the count of those eligible and
    // for the total of weights. A member with weight 0 has no share, so their end of eligibility
    // is 0 too.
    const weight = weightOf(realm, world, member.id, time);
    return {
      id: member.id,
      name: member.name,
      rank: member.rank as Rank,
      points: standingOf(world, member.id).points,
      seen: lastSeen(world, member.id),
      bot: !member.account,
      weight,
      eligibleUntil: weight ? eligibleUntil(realm, world, member.id, time) : 0,
    };
  });
  // Resources whose hourly amount rounds to 0 are left out of the stock, and the attacks key is
  // absent when there are none, since spreading the number 0 adds nothing.
  return {
    id,
    name,
    settings,
    level,
    gold,
    rate,
    rank: me.rank as Rank,
    members: roll,
    requests: listBy(world, 'admissions', 'alliance', id)
      .filter(isOpen)
      .map(({ player, kind }) => ({ player, name: read(world, 'commanders', player).name, kind })),
    successionBlock: successionBlock(look),
    inventory: stockRows(reserve),
    stock: Object.fromEntries(Object.entries(stock).filter(([, amount]) => amount)),
    infection: yieldOf(world, alliance, time),
    calmBlock: calmBlock(look),
    tech: logistics,
    lands: landsOf(world, id).map((land) => ({ id: land.id, level: land.level })),
    ...(attacks.length && { attacks }),
    events: gatheringsOf(world, id).map(({ id: event, title, sector, start, joined }) => ({
      id: event,
      title,
      sector,
      start,
      count: joined.length,
      joined: joined.includes(me.id),
    })),
    aid: pleasOf(world, id).map(({ id: player }) => ({ player, name: read(world, 'commanders', player).name })),
    askBlock: askBlock(look, me.id),
    relay: { ...relay, ready: nextTeam(world, me.id) },
    income: {
      eligible: roll.filter(({ weight }) => weight).length,
      days: WEIGHED_DAYS,
      total: roll.reduce((sum, { weight }) => sum + weight, 0),
      recent: payments(world, id, me.id),
    },
    reports: chronicleOf(world, id)
      .toReversed()
      .map(({ id: report, at, text }) => ({ id: report, time: at, text })),
  };
}

/**
 * Alliances in which nobody has played lately: looked for once an hour, and when somebody joins or leaves one. Whoever plays
 * again is answered first, and takes their own out.
 */
function quietOnes({ world, me, time }: Look): ReadonlySet<number> {
  // An alliance without members counts as quiet, because every() is true for an empty list.
  const isQuiet = (id: number): boolean => members(world, id).every((member) => isAway(world, member.id, time));
  // The hour is part of the key below because members become away by time passing alone, which
  // changes no table that could renew the result.
  const hour = Math.floor(time / HOUR);
  const quiet = remember(
    world,
    `quiet alliances/${hour}`,
    ['commanders'],
    () => new Set(list(world, 'alliances').flatMap(({ id }) => (isQuiet(id) ? id : []))),
  );
  // The result of this hour may be older than the player's return, so their alliance is taken out
  // here. Without an alliance, or with one that is not in the set, this does nothing.
  if (!isAway(world, me.id, time)) quiet.delete(me.alliance);
  return quiet;
}

/**
 * Takes the look and the quiet set first and gives back the function that turns one alliance into
 * its row, ready for map().
 */
const listing =
  ({ world, me }: Look, quiet: ReadonlySet<number>) =>
  ({ id, name, banner, settings }: Readonly<Alliance>): AllianceListing => {
    // Only a player without an alliance can have a request shown; for members it stays empty in
    // every row.
    const request = me.alliance ? undefined : admissionOf(world, me.id, id);
    return {
      id,
      name,
      color: banner,
      badge: settings.badge,
      tag: settings.tag,
      description: settings.description,
      closed: settings.closed,
      count: members(world, id).length,
      lands: landsOf(world, id).length,
      request: request && isOpen(request) ? request.kind : '',
      relation: relation(world, me.alliance, id),
      incoming: declared(world, id, me.alliance),
      outgoing: declared(world, me.alliance, id),
      ...(quiet.has(id) && { quiet: true }),
    };
  };

/** Invitations come first, alliances without anybody who plays last. */
const place = ({ request, quiet }: AllianceListing): number => (request === 'invite' ? 0 : quiet ? 2 : 1);

/** Members of one alliance see the same list, and so does everybody without one or a request. */
function listings(look: Look): Finished<AllianceListing[]> {
  const { world, me } = look;
  // Any admission row counts, even one that is no longer open: that costs the player a list of
  // their own, but never shows one player's request to another.
  const isAsked = !me.alliance && listBy(world, 'admissions', 'player', me.id).length > 0;
  const quiet = quietOnes(look);
  // With alliances 3 and 9 quiet, members of alliance 4 read "alliances/4/3,9", and player 57 with
  // a request reads "alliances/of 57/3,9". Quietness must be in the key since it also depends on
  // the time, not just on these tables.
  return remember(
    world,
    `alliances/${isAsked ? `of ${me.id}` : me.alliance}/${[...quiet].join()}`,
    ['alliances', 'commanders', 'lands', 'treaties', 'admissions'],
    () => {
      const rows = list(world, 'alliances').map(listing(look, quiet));
      // The sort is stable, so alliances of the same place keep the order in which the world lists
      // them. It has to come before finished(), which takes the rows as they are to be sent.
      return finished(rows.sort((a, b) => place(a) - place(b)));
    },
  );
}

export const view: View = {
  social: (look) => ({
    alliance: detail(look),
    alliances: listings(look),
    inventory: ownStock(look.world, look.me.id),
    practice: false,
    baseStockRate: BASE_STOCK,
  }),
};
