import type { EngineServices } from '../engine/services.ts';
import { player } from '../ground/lookups.ts';
import { report } from '../ground/messages.ts';
import { heroOf } from '../ground/vocabulary.ts';
import { missionEvent } from '../missions/journal/rules.ts';
import { awardExperience } from '../progression/hero-mastery/rules.ts';

/** The few services that rules below the engine need when a battle or a finished job calls them. */
export type FieldServices = Pick<EngineServices, 'player' | 'branch' | 'report' | 'experience' | 'missionEvent'>;

export const fieldServices: FieldServices = {
  player,
  branch: (hero) => heroOf(hero).branch,
  report,
  experience: awardExperience,
  missionEvent,
};
