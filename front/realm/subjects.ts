import * as admissions from './alliance/admissions.ts';
import * as alliances from './alliance/alliances.ts';
import * as chronicle from './alliance/chronicle.ts';
import * as contributions from './alliance/contributions.ts';
import * as council from './alliance/council.ts';
import * as fellows from './alliance/fellows.ts';
import * as government from './alliance/government.ts';
import * as sight from './alliance/sight.ts';
import * as teamwork from './alliance/teamwork.ts';
import * as treasury from './alliance/treasury.ts';
import * as treaties from './alliance/treaties.ts';
import * as chat from './chat/chat.ts';
import * as moderation from './chat/moderation.ts';
import * as rooms from './chat/rooms.ts';
import * as smallTalk from './chat/small-talk.ts';
import * as city from './city/city.ts';
import * as contentVersions from './desk/content-versions.ts';
import * as operations from './desk/operations.ts';
import * as economy from './economy/economy.ts';
import * as games from './games.ts';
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
import * as moments from './moments.ts';
import * as brief from './overview/brief.ts';
import * as ranks from './overview/ranks.ts';
import * as worldChoice from './overview/world-choice.ts';
import * as commanders from './people/commanders.ts';
import * as honours from './people/honours.ts';
import * as population from './people/population.ts';
import type { Subject } from './subject.ts';
import * as annals from './war/annals.ts';
import * as warContent from './war/content.ts';
import * as outbreak from './war/outbreak.ts';
import * as war from './war/war.ts';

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
  treaties,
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
