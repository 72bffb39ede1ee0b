/*
 * Builds lane battles and puts them on the field. An arrived march becomes a battle whose whole
 * road is scheduled in advance from the world's random stream; launchTrail then equips it,
 * registers it and lets the first objects appear. Events must stay in ascending time, because
 * spawn looks only at the front of the list.
 */
import type { Commander, Tile, World } from '../../ground/records.ts';
import type { March } from '../march/rules.ts';
import type { LaneBattle, LaneEvent } from './rules.ts';
import { defense } from '../../numbers/economy/income.ts';
import { player } from '../../ground/lookups.ts';
import { tell } from '../../ground/messages.ts';
import { rand } from '../../../../shared/random-stream.ts';
import { HEROES } from '../../ground/vocabulary.ts';
import { lead } from '../../events/laurels/rules.ts';
import * as prestige from '../../progression/prestige/rules.ts';
import * as veterans from '../../progression/veterans/rules.ts';
import * as drone from '../../progression/drone/rules.ts';
import { prepareHunt } from '../titan/rules.ts';
import { spawn } from './power.ts';
import { GUARDIAN_AT, PAIR_SECONDS, SECTOR_SECONDS, freshBattle, gatesOf } from './tables.ts';

/** Puts a prepared battle on the field: captain, specialists, unit plan and drone join in this order. */
export function launchTrail(w: World, p: Commander, b: LaneBattle): void {
  lead(p, b, HEROES);
  veterans.launch(p, b);
  prestige.start(p, b);
  drone.launch(p, b);
  // Copies the setting, so changing it on the commander later does not alter this field. An absent
  // setting becomes false.
  b.autoPowers = p.autoPowers === true;
  w.battles.push(b);
  spawn(b);
}

/** Starts the battle of an arrived march: for the sector, or against the titan that stands there. */
export function launch(w: World, p: Commander, tile: Tile, m: March): void {
  const hunt = m.kind === 'hunt';
  const power = hunt ? 5 + 2 * w.titan.level : defense(w, tile);
  // The defaults come first so that the fields below replace them. The road is drawn for a hunt
  // too, before prepareHunt sees the battle.
  const b: LaneBattle = {
    ...freshBattle(w.time),
    id: p.id,
    key: m.key,
    army: m.army,
    ordered: m.ordered ?? 0,
    regular: m.regular,
    roster: m.roster ?? {},
    tile: tile.id,
    count: m.count,
    initial: m.regular,
    duration: SECTOR_SECONDS,
    power,
    events: roadTo(w, tile, power),
  };
  if (hunt) prepareHunt(w, b);
  launchTrail(w, p, b);
  const owner = hunt ? undefined : player(w, tile.owner);
  if (owner) tell(w, owner, 'Un secteur est attaqué !', 'One of your sectors is under attack!');
}

/** Three gate pairs, each with its wave, then the guardian. Takes two draws a pair, in road order. */
function roadTo(w: World, { kind }: Tile, power: number): LaneEvent[] {
  const events: LaneEvent[] = [];
  const crowded = kind === 'core' || kind === 'city' || kind === 'monster';
  gatesOf(kind).forEach(([first, second], i) => {
    const at = PAIR_SECONDS * i;
    // The first draw of a pair may swap its gates, the second picks the side where the wave
    // begins.
    const [left, right] = rand(w) < 0.5 ? [first, second] : [second, first];
    events.push({ at, kind: 'gate', x: 0.25, value: left });
    events.push({ at, kind: 'gate', x: 0.75, value: right });
    const side = rand(w) < 0.5 ? 0.24 : 0.76;
    // Power 40 gives columns of 26, 35 and 44 over the three pairs, and a guardian of 360.
    const hp = Math.ceil(power * (0.65 + 0.22 * i));
    const lanes = [side, 1 - side, 0.5];
    const wave = crowded || (kind === 'fort' && i === 2) ? 3 : 2;
    // The wave takes the chosen side, then the opposite one, then the middle. Its last column
    // comes 4 seconds after the gates, which keeps it ahead of the next pair.
    for (let j = 0; j < wave; j += 1) events.push({ at: at + 2 + j, kind: 'enemy', x: lanes[j]!, hp });
  });
  events.push({ at: GUARDIAN_AT, kind: 'boss', x: 0.5, hp: Math.ceil(9 * power) });
  return events;
}
