/*
 * Holds the claims of `IN_WORLD` against the real rules. A city is built, one offer is granted to
 * it through `GET`, and `figures` boils everything it counts with down to one string. If that
 * string differs from the one of an untouched city, the offer counts. Building, granting and
 * measuring must happen in that order, on a new city for each offer, because measuring also fights
 * a battle and awards experience.
 */
import { expect, test } from 'vitest';
import * as hall from '../../../host/front/cities/hall.ts';
import { frontBattle } from '../battles/expedition/rules.ts';
import { hit } from '../battles/lane/hit.ts';
import { burst } from '../battles/lane/steering.ts';
import { createWorld, join } from '../engine/world-creation.ts';
import { cap, formationSize, squadFor } from '../numbers/armies.ts';
import { daily } from '../numbers/daily-challenges.ts';
import { income, worldHarvest } from '../numbers/economy/income.ts';
import { buildRates, gearCost, heroCost, recruitRate, studyRates, trainCost } from '../numbers/economy/prices.ts';
import { FOCUS } from '../progression/astrolabe/tables.ts';
import { builders } from '../progression/construction-crews.ts';
import * as drone from '../progression/drone/rules.ts';
import { MODULES } from '../progression/drone/tables.ts';
import { ERAS } from '../progression/eras/tables.ts';
import * as factory from '../progression/factory/rules.ts';
import { awardExperience, heroSkill } from '../progression/hero-mastery/rules.ts';
import { TALENTS, type TalentId } from '../progression/hero-mastery/tables.ts';
import { EFFECTS, SITES } from '../progression/outskirts/tables.ts';
import { type MonumentId, monuments } from '../progression/plaza/tables.ts';
import { refineryCost } from '../progression/refinery-and-vault.ts';
import { forgeCost } from '../progression/relic-forge/rules.ts';
import { RELICS } from '../progression/relic-forge/tables.ts';
import { node } from '../progression/research/rules.ts';
import { POSTS } from '../progression/residents/tables.ts';
import { drillOffer } from '../progression/specialists/rules.ts';
import { CORPS } from '../progression/specialists/tables.ts';
import * as urban from '../progression/urban/rules.ts';
import { type LinkId, links } from '../progression/urban/tables.ts';
import { IN_WORLD, type Offer } from './in-world.ts';
import type { Commander, World } from './records.ts';
import { type BuildingId, BUILDINGS, TECH } from './vocabulary.ts';

/** A city inside the main front in which every bonus can show. */
function city(): { w: World; p: Commander } {
  // The baseline and each changed city come from the same arguments. The comparison relies on
  // this: any variation between two builds would look like the effect of an offer.
  const w = createWorld(5, 0, { individualCity: true });
  const p = join(w, hall.SEAT, 'Ann')!;
  hall.moveIn(w, p);
  // Level 5 leaves room for the `building` offers, which raise one building to 20.
  for (const id in BUILDINGS) {
    p.buildings[id as BuildingId] = 5;
    p.layout[id] = { x: 9, y: 9 };
  }
  // Has to stay ahead of the next line and of the `module` offers, which both take `p.drone` to
  // exist.
  drone.fresh(p);
  p.drone!.level = 9;
  Object.assign(p, { troops: 60, regiments: { infantry1: 9 }, doctrines: ['infantry', 'balanced', 'balanced'] });
  // Nova is the hero under test: relics and talents go to it, and its costs, skill and experience
  // are measured.
  p.heroes.nova = 10;
  return { w, p };
}

/** All that its screens and the map around it count with. What only a board with others on it knows is not here. */
function figures({ w, p }: ReturnType<typeof city>): string {
  const { note } = hall.report(w, p);
  // Worked out before the fight below, so these figures show the city as the offer left it. The
  // entry with `lab` reads 10 at level 5 and reaches its ceiling of 40 at level 20.
  const lists = [
    [note.free, note.worth, note.squads.map((squad) => squad.factor), note.hourly],
    [income(w, p), worldHarvest(p, { food: 1000, metal: 1000 })],
    [
      cap(p),
      builders(p),
      buildRates(p),
      studyRates(p),
      recruitRate(p),
      trainCost(p),
      formationSize(p),
      daily(w, p).tickets,
    ],
    [Math.min(40, 2 * p.buildings.lab), heroCost(p, 'nova'), gearCost(p, 'nova'), heroSkill(p, 'nova')],
    [refineryCost(p), forgeCost(p, 'compass'), factory.capacity(p), factory.quote(p, 0, 5), drone.strength(p, 0)],
    Object.keys(CORPS).map((id) => drillOffer(p, id, 'drill', {}, 60, 999, 3)),
  ];
  const battle = frontBattle(w, p, 0, 'road', 60, { infantry1: 9 }, 30);
  // A single target with a billion health keeps differences in damage visible as remaining health,
  // where a weak one could end at zero either way.
  battle.objects = [{ at: 0, kind: 'boss', x: 0.5, y: 0.2, value: '', hp: 1e9, maxHp: 1e9 }];
  battle.burstReady = w.time;
  w.battles.push(battle);
  const team = squadFor(p, 0);
  burst(w, battle, team);
  drone.launch(p, battle);
  drone.pulse(w, battle, team, 100, hit);
  awardExperience(p, ['nova'], 1000);
  // The battle is written out after the burst and the drone have acted on it. JSON turns `NaN` and
  // infinities into null and drops undefined properties, so a change between such values would go
  // unnoticed.
  return JSON.stringify([lists, battle, p.experience]);
}

/** How a commander gets each offer, or all of its levels. */
const GET: Record<string, (p: Commander, id: string) => void> = {
  study(p, id) {
    const { tree, max, i } = node(id)!;
    p.research[id] = max;
    // Nodes with an index of 5 or more are also made the focus of their tree; for the others the
    // level alone is set.
    if (i >= 5) p.researchFocus[tree] = { id, until: 0 };
  },
  // Going from 5 to 20 crosses steps as well as slopes: the construction office passes its crew
  // levels 8 and 18.
  building: (p, id) => (p.buildings[id as BuildingId] = 20),
  post: (p, id) => (p.residents = { ines: { site: id as BuildingId, xp: 50, shift: 45 } }),
  charter: (p, id) => (p.charters[0] = id),
  landmark: (p, id) => (p.plaza.levels[id as MonumentId] = 5),
  focus: (p, id) => Object.assign(p.astrolabe, { level: 6, focus: id }),
  // Each effect must belong to a site. Otherwise the index is −1, no real level is set and the
  // offer appears to change nothing.
  district: (p, id) => (p.outskirts.levels[SITES.findIndex(({ effect }) => effect === id)] = 5),
  relic: (p, id) => Object.assign(p, { relics: { [id]: 5 }, equippedRelics: { nova: id } }),
  talent: (p, id) => (p.talents = { nova: [id as TalentId] }),
  link: (p, id) => (p.urban = { ...urban.fresh(), funded: [id as LinkId] }),
  module: (p, id) => p.drone!.installed.push(id),
};

/**
 * Ids come from the rules' own tables, so new ones are tested at once. Each kind needs a function
 * of the same name in `GET`; the types do not enforce it.
 */
const OFFERS: Record<string, string[]> = {
  study: Object.keys(TECH),
  building: Object.keys(BUILDINGS),
  post: Object.keys(POSTS),
  charter: ERAS.flatMap(({ choices }) => choices),
  landmark: Object.keys(monuments),
  focus: Object.keys(FOCUS),
  district: Object.keys(EFFECTS),
  relic: Object.keys(RELICS),
  talent: Object.keys(TALENTS),
  link: Object.keys(links),
  module: Object.keys(MODULES),
};

test.each(Object.entries(OFFERS))(
  'each %s changes a figure of the city in a world, or says that it does not',
  (kind, ids) => {
    const before = figures(city());
    const counted = ids.filter((id) => {
      const place = city();
      GET[kind]!(place.p, id);
      return figures(place) !== before;
    });
    // Fails in both directions: when an offer marked idle changes a figure, and when one that is
    // unlisted or marked as counting changes none.
    expect(counted).toEqual(ids.filter((id) => IN_WORLD[`${kind}.${id}` as Offer]?.counts ?? true));
  },
);
