import { between, type Checks, fault, listOf, shape, type Test, text, whole } from '../checks.ts';
import { WEEKS_IN_SEASON } from '../clock.ts';
import { VERSIONS_SHOWN } from '../economy/content.ts';
import { insert, list, type Realm, remove, type Row } from '../record.ts';
import { seasonOf } from './records.ts';
import { CHAPTERS, type Chapter, JOBS, LEGACIES, type Legacy, TECHNOLOGY } from './tables.ts';

/** What a season tells: an administrator can write the next one's. */
export interface SeasonContent {
  /** One a week. */
  chapters: readonly Chapter[];
  legacies: readonly Legacy[];
  /** The day's three operations, Monday to Friday. */
  jobs: readonly (readonly string[])[];
  technology: string;
}

/** A version that an administrator has saved. It counts from its season on, until a newer one does. */
interface Scenario extends Row {
  at: number;
  season: number;
  content: SeasonContent;
}

export interface CommonTables {
  scenarios: Scenario;
}

export const STANDARD: SeasonContent = { chapters: CHAPTERS, legacies: LEGACIES, jobs: JOBS, technology: TECHNOLOGY };

const LINE = 80;
const STORY = 600;

const words =
  (most: number): Test<string> =>
  (value): value is string =>
    text(value) && value.trim() !== '' && value.length <= most;

const series = <T>(test: Test<T>, length: number): Test<never> => {
  const list = listOf(test);
  return Object.assign((value: unknown): value is never => list(value) && value.length === length, {
    parts: list.parts,
  });
};

const chapter = {
  title: words(LINE),
  name: words(LINE),
  story: words(STORY),
  journal: series(words(STORY), 3),
  choices: series(shape<Chapter['choices'][number]>({ label: words(LINE), outcome: words(STORY) }), 2),
  boss: words(LINE),
  objectives: series(words(LINE), 4),
  landmark: shape<Chapter['landmark']>({ territory: between(1, 500), name: words(LINE) }),
};
const legacy = shape<Legacy>({ label: words(LINE), relic: words(LINE), memory: words(STORY) });

const season = {
  chapters: series(shape<Chapter>(chapter), WEEKS_IN_SEASON),
  legacies: series(legacy, LEGACIES.length),
  jobs: series(series(words(LINE), 3), JOBS.length),
  technology: words(LINE),
};

/** What is wrong with a season's content, in words for the administrator; empty when it can be played. */
export function faultOf(value: unknown): string {
  if (typeof value !== 'object' || value === null) return 'Objet attendu.';
  const part = fault(value as Record<string, unknown>, season);
  if (part !== 'chapters') return part ? `« ${part} » est incomplet ou trop long.` : '';
  const { chapters } = value as { chapters: unknown };
  if (!Array.isArray(chapters) || chapters.length !== WEEKS_IN_SEASON) return `${WEEKS_IN_SEASON} chapitres attendus.`;
  const i = chapters.findIndex((entry) => !shape<Chapter>(chapter)(entry));
  return `Chapitre ${i + 1} : « ${fault(Object(chapters[i]), chapter)} » est incomplet ou trop long.`;
}

export const commonTables: Checks<CommonTables> = {
  scenarios: { at: whole, season: whole, content: shape<SeasonContent>(season) },
};

export const scenarios = (realm: Realm): readonly Readonly<Scenario>[] => list(realm.common, 'scenarios');

const inForce = (realm: Realm, of: number): Readonly<Scenario> | undefined =>
  scenarios(realm).findLast((row) => row.season <= of);

export const seasonContent = (realm: Realm, of: number): SeasonContent => inForce(realm, of)?.content ?? STANDARD;

/** Saves what the next season will tell. The present one goes on as it began. */
export function writeSeason(realm: Realm, time: number, present: number, content: SeasonContent): void {
  insert(realm.common, 'scenarios', { at: time, season: present + 1, content });
  const played = inForce(realm, present)?.id;
  for (const { id } of scenarios(realm).slice(0, -VERSIONS_SHOWN - 1)) {
    if (id !== played) remove(realm.common, 'scenarios', id);
  }
}

/** What is told in a week, counted from the game's beginning. */
export const contentAt = (realm: Realm, week: number): SeasonContent => seasonContent(realm, seasonOf(week));
export const chapterOf = (realm: Realm, week: number): Chapter =>
  contentAt(realm, week).chapters[week % WEEKS_IN_SEASON]!;
