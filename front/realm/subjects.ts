import * as admissions from './alliance/admissions.ts';
import * as chronicle from './alliance/chronicle.ts';
import * as contributions from './alliance/contributions.ts';
import * as fellows from './alliance/fellows.ts';
import * as government from './alliance/government.ts';
import * as sight from './alliance/sight.ts';
import * as teamwork from './alliance/teamwork.ts';
import * as treasury from './alliance/treasury.ts';
import * as alliances from './alliances.ts';
import * as annals from './annals.ts';
import * as brief from './brief.ts';
import * as chat from './chat.ts';
import * as city from './city.ts';
import * as commanders from './commanders.ts';
import * as contentVersions from './content-versions.ts';
import * as council from './council.ts';
import * as economy from './economy.ts';
import * as games from './games.ts';
import * as honours from './honours.ts';
import * as armies from './map/armies.ts';
import * as encounters from './map/encounters.ts';
import * as fieldwork from './map/fieldwork.ts';
import * as frontier from './map/frontier.ts';
import * as marches from './map/marches.ts';
import * as news from './map/news.ts';
import * as objective from './map/objective.ts';
import * as pins from './map/pins.ts';
import * as rallies from './map/rallies.ts';
import * as sieges from './map/sieges.ts';
import * as strategy from './map/strategy.ts';
import * as territories from './map/territories.ts';
import * as titan from './map/titan.ts';
import * as trails from './map/trails.ts';
import * as moderation from './moderation.ts';
import * as moments from './moments.ts';
import * as operations from './operations.ts';
import * as outbreak from './outbreak.ts';
import * as population from './population.ts';
import * as ranks from './ranks.ts';
import * as rooms from './rooms.ts';
import * as smallTalk from './small-talk.ts';
import type { Subject } from './subject.ts';
import * as war from './war.ts';
import * as warContent from './war-content.ts';
import * as worldChoice from './world-choice.ts';

/** All subjects. Their hooks run in this order: who reads a result stands behind who makes it. */
export const SUBJECTS: readonly Subject[] = [
  moments,
  commanders,
  worldChoice,
  population,
  city,
  alliances,
  territories,
  trails,
  armies,
  sieges,
  marches,
  rallies,
  strategy,
  news,
  objective,
  encounters,
  frontier,
  titan,
  fieldwork,
  pins,
  games,
  honours,
  outbreak,
  contributions,
  chronicle,
  government,
  treasury,
  teamwork,
  admissions,
  fellows,
  sight,
  warContent,
  war,
  rooms,
  chat,
  smallTalk,
  council,
  economy,
  annals,
  ranks,
  brief,
  operations,
  contentVersions,
  moderation,
];
