/**
 * The features' panels, one line each; `phone.chosen` has a record of what the player has chosen under the same name.
 * A later one wins a dialog that two of them name.
 */
import * as cityWar from '../../alliance/city-war/panel.ts';
import * as commandPost from '../../alliance/command-post/panel.ts';
import * as embassy from '../../alliance/embassy/panel.ts';
import * as jointFront from '../../alliance/joint-front/panel.ts';
import * as room from '../../alliance/room/panel.ts';
import * as expedition from '../../battles/expedition/panel.ts';
import * as garrison from '../../battles/garrison/panel.ts';
import * as trail from '../../battles/trail/panel.ts';
import * as breach from '../../events/breach/panel.ts';
import * as freight from '../../events/freight/panel.ts';
import * as isles from '../../events/isles/panel.ts';
import * as laurels from '../../events/laurels/panel.ts';
import * as league from '../../events/league/panel.ts';
import * as spire from '../../events/spire/panel.ts';
import * as dig from '../../missions/dig/panel.ts';
import * as duel from '../../missions/duel/panel.ts';
import * as journal from '../../missions/journal/panel.ts';
import * as journeys from '../../missions/journeys/panel.ts';
import * as radar from '../../missions/radar/panel.ts';
import * as aid from '../../progression/aid/panel.ts';
import * as astrolabe from '../../progression/astrolabe/panel.ts';
import * as clinic from '../../progression/clinic/panel.ts';
import * as drone from '../../progression/drone/panel.ts';
import * as eras from '../../progression/eras/panel.ts';
import * as factory from '../../progression/factory/panel.ts';
import * as formations from '../../progression/formations/panel.ts';
import * as heroMastery from '../../progression/hero-mastery/panel.ts';
import * as muster from '../../progression/muster/panel.ts';
import * as outskirts from '../../progression/outskirts/panel.ts';
import * as planner from '../../progression/planner/panel.ts';
import * as plaza from '../../progression/plaza/panel.ts';
import * as prestige from '../../progression/prestige/panel.ts';
import * as relicForge from '../../progression/relic-forge/panel.ts';
import * as research from '../../progression/research/panel.ts';
import * as residents from '../../progression/residents/panel.ts';
import * as sorties from '../../progression/sorties/panel.ts';
import * as specialists from '../../progression/specialists/panel.ts';
import * as urban from '../../progression/urban/panel.ts';
import * as veterans from '../../progression/veterans/panel.ts';
import * as hub from '../../territory/hub/panel.ts';
import * as passages from '../../territory/passages/panel.ts';
import * as provinces from '../../territory/provinces/panel.ts';
import * as alliance from '../alliance/panel.ts';
import * as calendar from '../calendar/panel.ts';
import * as city from '../city/panel.ts';
import * as development from '../development/panel.ts';
import * as enlist from '../enlist/panel.ts';
import * as guide from '../guide/panel.ts';
import * as heroes from '../heroes/panel.ts';
import type { Chosen, Feature, Phone } from '../kit/phone.ts';
import * as lane from '../lane/panel.ts';
import * as news from '../news/panel.ts';
import * as siegeFilm from '../siege-film/panel.ts';
import * as war from '../war/panel.ts';

/**
 * The keys are more than labels: `freshChoices` files each panel's `fresh()` under its key, so
 * renaming one here moves the record that the panel's choices live in. A panel without `fresh`
 * gets undefined there. The order counts as well, because `headings` merges the panels from top to
 * bottom and a later entry overwrites an earlier one. If `guide` and `city` both gave a heading
 * for the same dialog, the one from `city` would stay, as it comes last. The order of the imports
 * has no such effect, so sorting them is harmless while sorting this list may not be.
 */
export const features = {
  enlist,
  sorties,
  muster,
  laurels,
  urban,
  trail,
  dig,
  astrolabe,
  factory,
  planner,
  provinces,
  prestige,
  spire,
  garrison,
  plaza,
  league,
  freight,
  calendar,
  veterans,
  journeys,
  outskirts,
  guide,
  journal,
  radar,
  development,
  specialists,
  heroMastery,
  relicForge,
  eras,
  clinic,
  aid,
  hub,
  passages,
  room,
  commandPost,
  jointFront,
  cityWar,
  embassy,
  isles,
  residents,
  research,
  breach,
  drone,
  duel,
  expedition,
  formations,
  siegeFilm,
  lane,
  news,
  alliance,
  heroes,
  war,
  city,
};

/**
 * The same modules as a list, in the order of the record above, which `headings` needs for its
 * merge. Typing them as `Feature<unknown>` drops what each panel's choices look like, so code that
 * loops over them can treat them alike but has to allow for optional parts: a panel without
 * `headings` yields undefined, which `Object.assign` skips. The list is built once, when the
 * module loads, and holds the modules themselves; whatever depends on the phone is asked of them
 * anew at each call, as `headings` does by handing the phone to every panel.
 */
export const panels: Feature<unknown>[] = Object.values(features);

/** Nothing chosen yet: another seat, or another campaign. */
export const freshChoices = (): Chosen =>
  Object.fromEntries(
    Object.entries<Feature<unknown>>(features).map(([name, panel]) => [name, panel.fresh?.()]),
  ) as Chosen;

/** Every dialog's heading, by id. */
export const headings = (phone: Phone): Record<string, string> =>
  Object.assign({}, ...panels.map((panel) => panel.headings?.(phone))) as Record<string, string>;
