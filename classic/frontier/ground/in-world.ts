/**
 * What the city's offers do in a world of the main front. There it stands alone: nobody marches on its board, besieges it
 * or gets hurt. An offer that is not listed does there what its own text says.
 */
import type { FocusId } from '../progression/astrolabe/tables.ts';
import type { CharterId } from '../progression/eras/tables.ts';
import type { TalentId } from '../progression/hero-mastery/tables.ts';
import type { EffectId } from '../progression/outskirts/tables.ts';
import type { MonumentId } from '../progression/plaza/tables.ts';
import type { RelicId } from '../progression/relic-forge/tables.ts';
import type { StudyId } from '../progression/research/tables.ts';
import type { LinkId } from '../progression/urban/tables.ts';
import { BUILDING_GAINS } from './gains.ts';
import type { BuildingId } from './vocabulary.ts';

/** `post` is a resident's post in that building, `district` the bonus of a freed one, `module` one of the drone's. */
export type Offer =
  | `study.${StudyId}`
  | `building.${BuildingId}`
  | `post.${BuildingId}`
  | `charter.${CharterId}`
  | `landmark.${MonumentId}`
  | `focus.${FocusId}`
  | `district.${EffectId}`
  | `relic.${RelicId}`
  | `talent.${TalentId}`
  | `link.${LinkId}`
  | `module.${string}`;

/** The line beside an offer's price. */
export interface InWorld {
  /** Whether it changes anything there. */
  counts: boolean;
  /**
   * Complete sentences for the player, with any figure already filled in. Both languages must make
   * the same claim as `counts`.
   */
  fr: string;
  en: string;
}

/**
 * For offers without effect there. The test beside this module demands that granting one leaves
 * every measured figure of the city as it was.
 */
const idle = (fr: string, en: string): InWorld => ({ counts: false, fr, en });
/**
 * For offers that do work there, but otherwise than their own text says. `counts` stays true, so
 * the test expects a changed figure.
 */
const instead = (fr: string, en: string): InWorld => ({ counts: true, fr, en });

/**
 * One object shared by all offers that only speed up marches, from studies to the drone's wing. A
 * new wording reaches them all; an offer that also does something else needs its own entry.
 */
const MARCH = idle(
  'Dans le monde, toutes les armées marchent à la même allure. Une piste rapide divise le trajet par deux.',
  'In the world all armies march at the same pace. A fast trail halves the journey.',
);
const UNHURT = idle(
  'Dans le monde, personne n’est blessé. Ce bonus n’y change rien.',
  'In the world nobody is wounded. This bonus changes nothing there.',
);
/**
 * Fits offers that purely defend or protect. The vault shows the limit: a resident's post there
 * uses this line, while the building itself also raises production and so has an entry that
 * counts.
 */
const PEACE = idle(
  'Dans le monde, personne n’assiège ni ne pille ta cité. Ce bonus n’y change rien.',
  'In the world nobody besieges or raids your city. This bonus changes nothing there.',
);
const ALLIES = idle(
  'Dans le monde, l’entraide et les renforts passent par ton alliance.',
  'In the world help and reinforcements come from your alliance.',
);
/**
 * Names no figure, because the offers that share it need not give the same amount. The outposts
 * study and the radar have their own lines, which quote `BUILDING_GAINS.reach`, at present 5%.
 */
const HARVEST = instead(
  'Dans le monde, ce bonus agrandit tes récoltes sur la carte.',
  'In the world this bonus enlarges your harvests on the map.',
);

/**
 * Lists exceptions only, so a lookup may give undefined, which readers must take as "counts, as
 * its own text says"; the test does so with `?? true`. Misspelt keys are rejected by the compiler,
 * except after `module.`, where any ending is accepted and a wrong one would simply never match.
 * An idle entry does not mean that the offer is useless: the infirmary changes no figure, yet its
 * line says that the headquarters needs it. When a rule changes so that an offer gains or loses
 * its effect there, its entry has to change with it.
 */
export const IN_WORLD: Partial<Record<Offer, InWorld>> = {
  'study.medicine': UNHURT,
  'study.wards': UNHURT,
  'study.bastions': PEACE,
  'study.logistics': MARCH,
  'study.routing': MARCH,
  'study.express': MARCH,
  'study.prospecting': HARVEST,
  'study.salvagers': HARVEST,
  'study.outposts': instead(
    `Dans le monde, chaque niveau agrandit tes récoltes sur la carte de ${BUILDING_GAINS.reach} %.`,
    `In the world each level enlarges your harvests on the map by ${BUILDING_GAINS.reach}%.`,
  ),

  'building.hospital': idle(
    'Dans le monde, personne n’est blessé. L’infirmerie y sert seulement à améliorer le QG.',
    'In the world nobody is wounded. There the infirmary only serves to upgrade the headquarters.',
  ),
  'building.radar': instead(
    `Dans le monde, il agrandit tes récoltes sur la carte : +${BUILDING_GAINS.reach} % à la construction, puis tous les 3 niveaux.`,
    `In the world it enlarges your harvests on the map: +${BUILDING_GAINS.reach}% when built, then every 3 levels.`,
  ),
  'building.garage': MARCH,
  'building.walltower': idle(
    'Dans le monde, les terres se défendent par leurs garnisons et par les fortifications de ton alliance.',
    'In the world lands are held by their garrisons and by your alliance’s fortifications.',
  ),
  'building.embassy': ALLIES,
  'building.vault': instead(
    'Dans le monde, personne ne pille ta cité. Seule la production y gagne.',
    'In the world nobody raids your city. Only production benefits.',
  ),

  'post.hospital': UNHURT,
  'post.tavern': UNHURT,
  'post.garage': MARCH,
  'post.hangar': MARCH,
  'post.walltower': PEACE,
  'post.vault': PEACE,
  'post.embassy': ALLIES,

  'charter.hospices': UNHURT,
  'charter.sanctuary': PEACE,

  'landmark.explorer': MARCH,
  'landmark.skywing': MARCH,
  'landmark.airballoon': MARCH,

  'focus.flight': MARCH,

  'district.recovery': UNHURT,
  'district.defense': PEACE,

  'relic.balm': UNHURT,
  'relic.wings': MARCH,
  'relic.crown': idle(
    'Dans le monde, une terre conquise ne rapporte pas de noyaux à la cité.',
    'In the world a conquered land brings the city no cores.',
  ),

  'talent.trail': MARCH,
  'talent.recover': UNHURT,
  'talent.salvage': HARVEST,

  'link.speed': MARCH,
  'link.walls': PEACE,

  'module.wing': MARCH,
};
