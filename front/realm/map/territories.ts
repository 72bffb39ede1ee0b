import { capitalized, spelled } from '../../../shared/typography.ts';
import type { BlockCode, Territory } from '../../snapshot.ts';
import { CAPITAL } from '../../ground/geometry.ts';
import { neighbours } from '../../ground/campaign-route.ts';
import { CAPITAL_DAYS, LANDS_FOR_CAPITAL, PAUSE_MINUTES, SAFE_HOURS } from '../../ground/tarrowen.ts';
import { type Alliance, relation } from '../alliance/alliances.ts';
import { between, type Checks, flag, since, whole } from '../checks.ts';
import { DAY, dayStart, HOUR, MINUTE, weekday } from '../clock.ts';
import { type Finished, finished } from '../finished.ts';
import { edit, insert, listBy, read, type Realm, remember, type Row, type World } from '../record.ts';
import type { Scene, View } from '../subject.ts';
import { factsOf, wardensOf } from './lands.ts';

/** A sector; what never changes about it stands in `factsOf`. */
export interface Land extends Row {
  /** Alliance, or 0. */
  owner: number;
  /** Fortification, 0 to 5. */
  level: number;
  /** When it last changed hands, or 0. */
  taken: number;
  /** Who held it before, or 0. */
  former: number;
  /** Who is safe there again after winning it back: `former`, or whoever had just lost it to them; or 0. */
  loser: number;
  /** Taken by an alliance without land older than a day: nothing protects it, or accounts made for it would strip a rival bare. */
  raided: boolean;
}

export interface Tables {
  lands: Land;
}

export const tables: Checks<Tables> = {
  lands: {
    owner: whole,
    level: between(0, 5),
    taken: whole,
    former: since(whole, 0),
    loser: since(whole, 0),
    raided: since(flag, false),
  },
};

/** How long a conquest is protected, and how long it is still its loser's. */
const SAFE = SAFE_HOURS * HOUR;
/** The same for what was taken in a raid. */
const RAIDED = 7 * DAY;

const wild = (id: number): Land => ({ id, owner: 0, level: 0, taken: 0, former: 0, loser: 0, raided: false });

export function fresh({ world }: Scene): void {
  for (const { id } of factsOf(world)) insert(world, 'lands', wild(id));
}

/** Owners that were set aside leave neutral land. */
export function mend({ world }: Scene): void {
  for (const { id } of factsOf(world)) {
    const land = world.lands[id];
    if (!land) insert(world, 'lands', wild(id));
    else if (land.owner && !world.alliances[land.owner]) edit(world, 'lands', id).owner = 0;
  }
}

/** The lands of an alliance, in the order of their numbers. */
export const landsOf = (world: World, alliance: number): readonly Readonly<Land>[] =>
  listBy(world, 'lands', 'owner', alliance);

/**
 * Soldiers who stand on a neutral land. They come an hour after its holder has left: else whoever is about to lose it
 * would leave, and have them fight the besiegers.
 */
export function wardensAt({ world, time }: Scene, sector: number): number {
  const { owner, taken } = read(world, 'lands', sector);
  return owner || taken > time - HOUR ? 0 : wardensOf(world, sector);
}

/** How many lands an alliance can hold. */
export const landLimit = (alliance: Readonly<Alliance>): number => 5 + 3 * alliance.level;

/**
 * Gives a land to an alliance, or to nobody. What an alliance without land older than a day takes from others is not
 * protected, unless it wins back its own. And a land stays its loser's for a while, whoever holds it meanwhile: else
 * raiders would pass it on to friends, or come back for it as for their own.
 */
export function hand(world: World, sector: number, owner: number, time: number): void {
  const land = read(world, 'lands', sector);
  const isRecent = land.taken > time - (land.raided ? RAIDED : SAFE);
  const loser = (isRecent && land.loser) || (owner && land.owner);
  const isWonBack = land.loser === owner;
  const isSettled = landsOf(world, owner).some(({ taken }) => taken <= time - SAFE);
  const raided = owner > 0 && loser > 0 && !isWonBack && !isSettled;
  Object.assign(edit(world, 'lands', sector), { owner, taken: time, former: land.owner, loser, raided });
}

/** Why a land is closed to an alliance. */
interface Block {
  code: BlockCode;
  text: string;
  /** When it opens by itself, or 0. */
  until: number;
}

const DELAY = capitalized(`${spelled(PAUSE_MINUTES)} minutes d’attente après une conquête.`);
const OPEN: Block = { code: '', text: '', until: 0 };

/** The first rule that closes the land, or `OPEN`'s empty code. */
export function blockOf(realm: Realm, world: World, allianceId: number, sector: number, time: number): Block {
  const block = (code: BlockCode, text: string, until = 0): Block => ({ code, text, until });
  const alliance = world.alliances[allianceId];
  if (!alliance) return block('alliance', 'Rejoins une alliance pour conquérir.');
  const land = read(world, 'lands', sector);
  if (land.owner === allianceId) return block('owned', 'Sous le contrôle de ton alliance.');
  const own = landsOf(world, allianceId);
  if (sector === CAPITAL) {
    if (!CAPITAL_DAYS.includes(weekday(realm, time))) {
      return block('calendar', `La capitale s’ouvre les jours ${CAPITAL_DAYS.join(' et ')} de la semaine.`);
    }
    if (own.length < LANDS_FOR_CAPITAL)
      return block('capital', `La capitale exige ${spelled(LANDS_FOR_CAPITAL)} terres.`);
  }
  if (own.length >= landLimit(alliance)) return block('limit', 'Améliore le QG d’alliance pour tenir plus de terres.');
  if (land.owner && !['neutral', 'rival', 'war'].includes(relation(world, allianceId, land.owner))) {
    return block('pact', 'Un accord protège cette terre.');
  }
  const shield = land.taken + SAFE;
  if (land.owner && land.taken && !land.raided && shield > time) {
    return block('protected', `Terre protégée pendant ${SAFE_HOURS} h après sa conquête.`, shield);
  }
  if (own.length && !neighbours(sector).some((id) => read(world, 'lands', id).owner === allianceId)) {
    return block('border', 'Aucune de tes terres ne touche ce secteur.');
  }
  const pause = Math.max(0, ...own.map(({ taken }) => taken)) + PAUSE_MINUTES * MINUTE;
  if (land.owner && pause > time) return block('delay', DELAY, pause);
  return OPEN;
}

/** All territories as one alliance sees them, kept until a land, an alliance or a deadline changes. */
function territories({ realm, world, time, me }: Scene & { me: { alliance: number } }): Finished<Territory[]> {
  const kept = remember(
    world,
    `territories/${me.alliance}`,
    ['lands', 'alliances', 'treaties'],
    (): { from: number; until: number; part?: Finished<Territory[]> } => ({ from: 0, until: 0 }),
  );
  if (kept.part && time >= kept.from && time < kept.until) return kept.part;
  const rows = factsOf(world).map((facts): Territory => {
    const { code, text, until } = blockOf(realm, world, me.alliance, facts.id, time);
    const { owner, taken, former, loser } = read(world, 'lands', facts.id);
    const isLost = me.alliance && owner !== me.alliance && [former, loser].includes(me.alliance);
    return { ...facts, owner, available: !code, blocked: text, blockCode: code, until, ...(isLost && { lost: taken }) };
  });
  kept.from = time;
  kept.until = Math.min(dayStart(realm, time) + DAY, ...rows.map(({ until }) => until || Infinity));
  return (kept.part = finished(rows));
}

export const view: View = {
  social: (look) => ({ territories: territories(look) }),
};
