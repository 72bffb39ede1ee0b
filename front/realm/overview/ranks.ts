/*
 * Answers one question with a ranking, picked by the kind in the query. The archive of a season is
 * built directly; other kinds are looked up among the boards for commanders, then alliances, then
 * worlds. The board found scores each candidate from the world's rows or the war annals, ranked
 * drops those without points and sorts the rest, and keep holds the list for a while. The answer
 * cuts it to the first rows and tells readers further down their own place, found by name. Kinds
 * must differ across the three sets of boards, because the first match wins.
 */
import { nameOf } from '../war/scores.ts';
import { sum } from '../../../shared/arithmetic.ts';
import { members } from '../alliance/alliances.ts';
import { standingOf, weightOf } from '../alliance/contributions.ts';
import { treasuryOf } from '../alliance/treasury.ts';
import { strengthOf, townOf } from '../city/simulated-town.ts';
import { weekAt } from '../clock.ts';
import { optional, whole } from '../fields.ts';
import { factsAt } from '../map/lands.ts';
import { type Commander, seated } from '../people/commanders.ts';
import { about, keep, list, listBy, read, type Realm, type World, worlds } from '../record.ts';
import { must, refuse } from '../refusal.ts';
import type { Subject } from '../subject.ts';
import type { Annal, Side } from '../war/annals.ts';
import { seasonOf } from '../war/records.ts';

interface Entry {
  name: string;
  score: number;
}

/** What a board is made of, and one sentence for those who read it. */
interface Board<T> {
  note: string;
  score: (place: { realm: Realm; world: World; time: number }, of: T) => number;
}

/**
 * Readers of one world share a kept list for this long, so a fresh deed can be late to show.
 */
const LIFE = 15_000;
const SHOWN = 50;
/** What a level of the headquarters adds to a city's power. */
const HEADQUARTERS = 50;
const PRODUCERS = ['mill', 'foundry', 'quarry'];

// Commanders ----------------------------------------------------------------------------------------------------------

const buildingsOf = (world: World, commander: Readonly<Commander>): Readonly<Record<string, number>> =>
  commander.account ? (world.cities[commander.id]?.note.buildings ?? {}) : townOf(commander);

/** Soldiers at home and on their way, with what they are worth. */
function armyOf(world: World, commander: Readonly<Commander>): number {
  if (!commander.account) return strengthOf(commander);
  // The last value is scaled by how many times the free soldiers fill the list: 900 free, 300
  // entries and a last value of 6000 give 6000 * 3 = 18000. With fewer free than entries the
  // factor stays 1. An empty list counts as 0, which also avoids a division by zero.
  const { worth = [], free = 0 } = world.cities[commander.id]?.note ?? {};
  // The list ends with a few hundred soldiers; the others are worth as much.
  const home = worth.length ? worth.at(-1)! * Math.max(1, free / worth.length) : 0;
  // Starting from home keeps the value of a commander who has no army out.
  return listBy(world, 'armies', 'player', commander.id).reduce((sum, { lent }) => sum + lent.power, home);
}

/**
 * Rounds once, after adding: an army of 1234.6 and level 3 give 1234.6 + 150, so 1385.
 */
export const powerOf = (world: World, commander: Readonly<Commander>): number =>
  Math.round(armyOf(world, commander) + HEADQUARTERS * commander.hq);

/**
 * A fighter's total counts only while its stored season is the current one; an older row, or none,
 * gives 0 without anything having to be reset here.
 */
const fightsOf = (realm: Realm, world: World, player: number, time: number): number => {
  const fighter = world.fighters[player];
  return fighter?.season === seasonOf(weekAt(realm, time)) ? fighter.total : 0;
};

const COMMANDERS: Record<string, Board<Readonly<Commander>>> = {
  power: {
    note: 'Valeur des soldats et niveau du quartier général.',
    score: ({ world }, commander) => powerOf(world, commander),
  },
  merit: { note: 'Mérite gagné depuis l’arrivée.', score: ({ world }, { id }) => read(world, 'purses', id).merit },
  explore: {
    note: 'Sorties terminées et secteurs explorés.',
    score: ({ world }, { id }) => (world.ventures[id]?.total ?? 0) + (world.fieldwork[id]?.explored.length ?? 0),
  },
  research: {
    note: 'Niveaux du laboratoire et de la cartographie.',
    // A missing laboratory or venture adds 0, so level 4 with tech 2 gives 6 and tech 2 alone
    // gives 2.
    score: ({ world }, commander) =>
      (buildingsOf(world, commander).lab ?? 0) + (world.ventures[commander.id]?.tech ?? 0),
  },
  production: {
    note: 'Niveaux des serres, de la fonderie et de la carrière.',
    score: ({ world }, commander) => sum(PRODUCERS.map((name) => buildingsOf(world, commander)[name] ?? 0)),
  },
  contribution: {
    note: 'Points gagnés pour les alliances.',
    score: ({ world }, { id }) => standingOf(world, id).points,
  },
  containment: {
    note: 'Opérations menées contre la varrow.',
    score: ({ world }, { id }) => world.honours[id]?.containment ?? 0,
  },
  support: {
    note: 'Appels à l’aide suivis et cités ravitaillées.',
    score: ({ world }, { id }) => world.honours[id]?.support ?? 0,
  },
  season: {
    note: 'Participations à la guerre de cette saison.',
    score: ({ realm, world, time }, { id }) => fightsOf(realm, world, id, time),
  },
};

// Alliances -----------------------------------------------------------------------------------------------------------

const landsOf = (world: World, alliance: number) => listBy(world, 'lands', 'owner', alliance);

/**
 * Sums over members use the same helpers as the commanders' boards, so a change to powerOf or
 * fightsOf moves both rankings.
 */
const ALLIANCES: Record<string, Board<number>> = {
  influence: {
    note: 'Or que rapportent les terres en une heure, avant tout bonus.',
    score: ({ world }, id) => sum(landsOf(world, id).map((land) => factsAt(world, land.id).rate)),
  },
  land: { note: 'Territoires tenus en ce moment.', score: ({ world }, id) => landsOf(world, id).length },
  strength: {
    note: 'Puissance de toutes les cités réunies.',
    score: ({ world }, id) => sum(members(world, id).map((member) => powerOf(world, member))),
  },
  service: {
    note: 'Points gagnés par les membres en sept jours.',
    score: ({ realm, world, time }, id) =>
      sum(members(world, id).map((member) => weightOf(realm, world, member.id, time))),
  },
  treasury: { note: 'Or de la trésorerie.', score: ({ world }, id) => treasuryOf(world, id).gold },
  team: {
    note: 'Participations des membres à la guerre de cette saison.',
    score: ({ realm, world, time }, id) =>
      sum(members(world, id).map((member) => fightsOf(realm, world, member.id, time))),
  },
};

// Worlds --------------------------------------------------------------------------------------------------------------

type Chronicle = readonly (Readonly<Annal> & { own: Side })[];

const count = (annals: Chronicle, test: (side: Side) => boolean): number =>
  annals.filter(({ own }) => test(own)).length;

const WORLDS: Record<string, Board<Chronicle>> = {
  wins: { note: 'Semaines de guerre gagnées.', score: (_, annals) => count(annals, ({ won }) => won) },
  invasions: {
    note: 'Guerres gagnées chez l’adversaire.',
    // Together with defences this splits the wins: of five won weeks, two of them with invaded
    // set, two count here and three there.
    score: (_, annals) => count(annals, ({ won, invaded }) => won && invaded),
  },
  defences: {
    note: 'Invasions repoussées.',
    score: (_, annals) => count(annals, ({ won, invaded }) => won && !invaded),
  },
  record: {
    note: 'Meilleur score de confinement d’une semaine.',
    // The leading 0 gives a world without annals 0; Math.max of nothing would be -Infinity.
    score: (_, annals) => Math.max(0, ...annals.map(({ own }) => own.containment)),
  },
  current: {
    note: 'Semaines gagnées cette saison.',
    score: ({ realm, time }, annals) =>
      count(
        annals.filter(({ season }) => season === seasonOf(weekAt(realm, time))),
        ({ won }) => won,
      ),
  },
  global: {
    note: 'Points de toutes les manches du samedi.',
    score: (_, annals) => sum(annals.map(({ own }) => own.battle)),
  },
};

const ARCHIVE = 'archive';

/** The weeks of a season, each under the name of the world that won it. */
const archive = (realm: Realm, season: number): object[] =>
  list(realm.common, 'annals')
    .filter((annal) => annal.season === season)
    .map(({ week, summary, sides }) => {
      // A week in which no side won stays in the list under a fallback name.
      const winner = sides.find(({ won }) => won);
      const name = winner ? nameOf(realm, winner.world) : 'Sans vainqueur';
      return { name, week, summary, ...(winner?.hero && { hero: winner.hero }) };
    });

// Answers -------------------------------------------------------------------------------------------------------------

const ranked = (entries: Entry[]): Entry[] =>
  entries.filter(({ score }) => score > 0).sort((a, b) => b.score - a.score || (a.name < b.name ? -1 : 1));

interface Table {
  rows: Entry[];
  note: string;
  /** Whose place the reader looks for. */
  own: string;
}

function tableOf(realm: Realm, world: World, me: Readonly<Commander>, kind: string, time: number): Table {
  const place = { realm, world, time };
  // Only own keys count. The kind comes from the query, and a word such as toString would
  // otherwise find an inherited function and never reach the refusal below.
  const board = <T>(boards: Record<string, Board<T>>) => (Object.hasOwn(boards, kind) ? boards[kind] : undefined);
  // Only the rows are kept, under the kind, in the record given as at: the world, or realm.common
  // for the boards of worlds. The note and the name to look for are made anew for each call,
  // because the name depends on the reader while the rows are shared.
  const table = (note: string, own: string, at: Parameters<typeof keep>[0], make: () => Entry[]): Table => ({
    rows: keep(at, `ranks/${kind}`, time, LIFE, () => ranked(make())),
    note,
    own,
  });
  const ofCommanders = board(COMMANDERS);
  if (ofCommanders) {
    return table(ofCommanders.note, me.name, world, () =>
      list(world, 'commanders').map((row) => ({ name: row.name, score: ofCommanders.score(place, row) })),
    );
  }
  const ofAlliances = board(ALLIANCES);
  if (ofAlliances) {
    return table(ofAlliances.note, world.alliances[me.alliance]?.name ?? '', world, () =>
      list(world, 'alliances').map(({ id, name }) => ({ name, score: ofAlliances.score(place, id) })),
    );
  }
  // The last set to be searched, so a kind unknown here is refused before any list is made.
  const ofWorlds = board(WORLDS) ?? refuse('Ce classement n’existe pas.');
  return table(ofWorlds.note, about(world).name, realm.common, () =>
    worlds(realm).map((each) => {
      // Turns the annals into this world's chronicle: each week with a side of its own gets that
      // side as own, and the others drop out. Three annals with the world in two of them give two
      // entries.
      const own = list(realm.common, 'annals').flatMap((annal) => {
        const side = annal.sides.find((entry) => entry.world === each.id);
        return side ? [{ ...annal, own: side }] : [];
      });
      return { name: about(each).name, score: ofWorlds.score(place, own) };
    }),
  );
}

export const questions: Subject['questions'] = {
  ranks: {
    admin: false,
    answer({ realm, actor, time }, query) {
      const seat = seated(realm, actor.account);
      must(seat, 'Choisis d’abord un monde.');
      const kind = String(query.kind);
      if (kind === ARCHIVE) {
        // Without a season in the query, the current one is shown.
        const season = optional(whole(1))(query.season) ?? seasonOf(weekAt(realm, time));
        return { rows: archive(realm, season), note: 'Les guerres des mondes, semaine après semaine.' };
      }
      const { rows, note, own } = tableOf(realm, seat.world, seat.me, kind, time);
      // A reader who is not listed, for instance with a score of 0, gives -1 + 1 = 0. That passes
      // the next test too, so they get the plain table without a place. Place 50 still does; 51 is
      // the first that needs the extra row.
      const place = rows.findIndex(({ name }) => name === own) + 1;
      if (place <= SHOWN) return { rows: rows.slice(0, SHOWN), note };
      const where = ` Ta place\u00a0: ${place}e sur ${rows.length}.`;
      // Places count from 1 and rows from 0: place 73 of 210 adds "73e sur 210" to the note and
      // sends rows[72] as own.
      return { rows: rows.slice(0, SHOWN), note: note + where, own: { ...rows[place - 1], place } };
    },
  },
};
