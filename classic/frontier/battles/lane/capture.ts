/*
 * Settles the capture of a sector: it changes the owner, counts the win, and pays loot, experience
 * and points if the commander has not looted that sector yet. `awardTerritory` leads, and its
 * order matters, since the land mission counts sectors by owner and so needs the handover done
 * first. Lane battles and city offensives share this path; a lane battle also gets its report and
 * message here, while an offensive gets a return value to work with.
 */
import { GEAR_GAINS } from '../../ground/gains.ts';
import type { Commander, Tile, World } from '../../ground/records.ts';
import type { LaneBattle } from './rules.ts';
import { finishMarch } from '../../alliance/joint-front/rules.ts';
import { equipped, lvl, squadFor } from '../../numbers/armies.ts';
import { advance } from '../../numbers/daily-challenges.ts';
import { diminishing } from '../../numbers/economy/income.ts';
import { score } from '../../numbers/economy/payment.ts';
import { faction, pick, player, theme } from '../../ground/lookups.ts';
import { tell } from '../../ground/messages.ts';
import { missionEvent } from '../../missions/journal/rules.ts';
import { victory } from '../../missions/journeys/rules.ts';
import * as astrolabe from '../../progression/astrolabe/rules.ts';
import { awardExperience, salvage } from '../../progression/hero-mastery/rules.ts';
import * as plaza from '../../progression/plaza/rules.ts';
import { relicLevel } from '../../progression/relic-forge/rules.ts';
import * as research from '../../progression/research/rules.ts';
import * as provinces from '../../territory/provinces/rules.ts';
import { tarrowenCapture } from '../../territory/war/rules.ts';
import * as withdrawals from '../../territory/withdrawals.ts';
import * as drone from '../../progression/drone/rules.ts';
import { fieldServices } from '../field-services.ts';
import { laneReport } from './report.ts';

interface CaptureLoot {
  food: number;
  metal: number;
  cores: number;
}

/** Crystals of a first capture. */
const CRYSTALS: Partial<Record<Tile['kind'], number>> = { core: 18, city: 12, monster: 8, fort: 6 };
/**
 * Paid for kinds absent from the table above, such as a relay, even though a relay counts as an
 * elite site.
 */
const CRYSTALS_ELSEWHERE = 3;
const ELITE_SITES = new Set<Tile['kind']>(['fort', 'relay', 'core', 'monster', 'city']);
/** The season theme that doubles crystals. */
const CRYSTAL_SEASON = 3;

/**
 * Hands a sector to its conqueror and pays its loot, once a season. Serves lane battles, whose battle `b` is, and
 * city offensives, for which `b` names army and power: these get the loot back, or null when it was paid before.
 */
export function awardTerritory(
  w: World,
  p: Commander,
  tile: Tile,
  b: LaneBattle | { army: number; power: number },
  losses: number,
  frLoss: string,
  enLoss: string,
  fromLane: boolean,
): CaptureLoot | null | undefined {
  const team = squadFor(p, b.army);
  // The cast rests on `fromLane` alone, so a caller may pass true only with a real lane battle.
  // From here on, null stands for a city offensive.
  const battle = fromLane ? (b as LaneBattle) : null;
  // Must be read before `takeOver` overwrites `tile.owner`; the war bonus below still needs the
  // former owner.
  const old = player(w, tile.owner);
  takeOver(w, p, tile, old, team.squad, battle);
  countCapture(w, p, tile);

  // The handover and the win have already been counted here, so a recapture still advances
  // missions and challenges. It skips experience, loot and capture points.
  if (p.looted.includes(tile.id)) {
    if (!battle) return null;
    const fr = 'Secteur repris · butin déjà reçu';
    const en = 'Reclaimed · loot already collected';
    laneReport(w, p, battle, true, losses, fr, en);
    tell(w, p, `Secteur repris · ${frLoss} · butin déjà reçu`, `Sector reclaimed · ${enLoss} · loot already collected`);
    return undefined;
  }

  // Experience runs from 12 to 36: power 60 gives 12 + 12 = 24, and from power 120 on the cap of
  // 24 is reached.
  awardExperience(p, team.squad, 12 + Math.min(24, Math.floor(b.power / 5)));
  astrolabe.record(w, p, 'lands');
  p.looted.push(tile.id);
  drone.salvage(p, 'capture');
  const loot = spoils(w, team, tile, b.power);
  p.food += loot.food;
  p.metal += loot.metal;
  p.cores += loot.cores;
  score(w, p, b.power * (atWar(w, p, old) ? 2 : 1), 'capturePoints');
  const lair = tile.kind === 'monster';
  if (lair) p.tickets += 1;
  // The loot has already been added to the commander, so a caller must not add it again. The
  // lair's ticket is not part of the returned value.
  if (!battle) return loot;

  const { food, metal, cores } = loot;
  const paid = { food, metal, cores, tickets: Number(lair) };
  laneReport(w, p, battle, true, losses, 'Secteur conquis', 'Sector captured', paid);
  tell(
    w,
    p,
    `Tarrowen ! +${food} rations, +${metal} métal, +${cores} cristaux${lair ? ', +1 billet' : ''} · ${frLoss}`,
    `Captured! +${food} food, +${metal} metal, +${cores} crystals${lair ? ', +1 ticket' : ''} · ${enLoss}`,
  );
  return undefined;
}

/** Changes the owner and tells everyone who counts captures. The provinces must hear of it before. */
function takeOver(
  w: World,
  p: Commander,
  tile: Tile,
  old: Commander | undefined,
  squad: string[],
  battle: LaneBattle | null,
): void {
  if (!battle) victory(p, squad);
  if (old) tell(w, old, `Secteur perdu face à ${p.name}`, `Sector lost to ${p.name}`);
  provinces.changed(w, tile);
  tile.owner = p.id;
  tile.level = 1;
  if (old) withdrawals.note(w, old, tile.id, true, p);
  // The former owner is handed over separately because the tile already names the new one. A
  // missing result counts as zero war points for the march.
  const warPoints = tarrowenCapture(w, p, tile, old, fieldServices);
  if (battle) finishMarch(w, battle, true, warPoints ?? 0);
}

function countCapture(w: World, p: Commander, { id, kind }: Tile): void {
  if (p.bot) plaza.botGift(w, p);
  else missionEvent(w, p, 'capture', 1, { tile: id, kind });
  p.wins += 1;
  advance(p, 'wins');
  if (ELITE_SITES.has(kind)) advance(p, 'elite');
  const mission = pick(p.missions, 'land');
  if (!mission) return;
  let held = 0;
  for (const tile of w.tiles) if (tile.owner === p.id) held += 1;
  // The sector just taken is among those held, and one is subtracted: holding 5 gives progress 4.
  // The inner maximum keeps progress from falling after losses, and the outer minimum stops it at
  // the goal.
  mission.progress = Math.min(mission.goal, Math.max(mission.progress, held - 1));
}

/**
 * Reads only the conqueror's alliance, and is false when either side has none.
 */
function atWar(w: World, p: Commander, old: Commander | undefined): boolean {
  if (!p.alliance || !old?.alliance) return false;
  return faction(w, p.alliance)?.war?.id === old.alliance;
}

function spoils(w: World, team: Commander, { kind }: Tile, power: number): CaptureLoot {
  // These two heroes raise all three kinds of loot, while flint adds to metal only and luna to
  // crystals only.
  const heroes = 0.13 * lvl(team, 'nyx') + 0.08 * lvl(team, 'saffron');
  const resources =
    1 + research.gain(team, 'prospecting') + (GEAR_GAINS.scanner / 100) * equipped(team, 'scanner') + salvage(team);
  const salvagers = research.policy(team, 'salvagers');
  const ore = heroes + 0.16 * lvl(team, 'flint');
  const gems = 1 + diminishing(heroes + 0.07 * lvl(team, 'luna'), 0.9);
  // Rounded up before the season doubles it: 3 crystals at a factor of 1.1 make 4, then 8, where
  // rounding last would give 7. The crown's level is added after the doubling.
  const crystals = Math.ceil((CRYSTALS[kind] ?? CRYSTALS_ELSEWHERE) * gems);
  // With both bonus factors at 1, power 50 yields 18 + 24 = 42 food and 15 + 27.5 metal, rounded
  // up to 43.
  return {
    food: Math.ceil((18 + 0.48 * power) * (resources + diminishing(heroes, 1.5)) * salvagers),
    metal: Math.ceil((15 + 0.55 * power) * (resources + diminishing(ore, 1.5)) * salvagers),
    cores: crystals * (theme(w) === CRYSTAL_SEASON ? 2 : 1) + relicLevel(team, 'crown'),
  };
}
