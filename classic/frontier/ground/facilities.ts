/*
 * Supplies the bilingual names, descriptions and weights of the specialist facilities. The
 * descriptions are built once, when the module loads, and take their figures from `gains.ts`, so a
 * changed gain reaches the text without an edit here: the vault's reads 80 food and metal, and 2%.
 * The construction office text names exactly three crew levels (1, 8 and 18), and a fourth entry
 * in `CREW_LEVELS` would not show up in it. Gains are inserted without `comma`, which suits whole
 * numbers; a fraction would print with a point in the French text.
 */
import { BUILDING_GAINS as GAINS, CREW_LEVELS } from './gains.ts';
import type { Label } from './records.ts';

/**
 * Both tables below are a full `Record` over these ids, so a new id does not compile until it has
 * a label and a weight. The order of this union has no effect at run time: listings follow the
 * order of the keys in `FACILITIES`. Only `bureau`, `command`, `academyhall` and `vault` have an
 * entry in `BUILDING_GAINS`; the descriptions of the other four therefore quote no figure.
 */
export type FacilityId =
  | 'bureau'
  | 'infantry'
  | 'armory'
  | 'airfield'
  | 'command'
  | 'academyhall'
  | 'refinery'
  | 'vault';

/** The eight specialist facilities, in the order in which the building catalogue and the panels list them. */
export const FACILITIES: Record<FacilityId, Label> = {
  bureau: {
    fr: 'Bureau des travaux',
    en: 'Construction office',
    descFr: `Un chantier de plus aux niveaux ${CREW_LEVELS[0]}, ${CREW_LEVELS[1]} et ${CREW_LEVELS[2]}. Chaque niveau accélère tous les nouveaux chantiers de ${GAINS.bureau} %.`,
    descEn: `One extra builder at levels ${CREW_LEVELS[0]}, ${CREW_LEVELS[1]} and ${CREW_LEVELS[2]}. Each level speeds up new projects by ${GAINS.bureau}%.`,
  },
  infantry: {
    fr: 'École d’infanterie',
    en: 'Infantry school',
    descFr: 'Forme et promeut les fantassins. Leur endurance protège les troupes et la garnison.',
    descEn: 'Train and promote infantry. Their endurance protects troops and garrisons.',
  },
  armory: {
    fr: 'Usine de blindés',
    en: 'Armor plant',
    descFr: 'Forme et promeut les équipages blindés. Leur spécialité est la puissance en attaque.',
    descEn: 'Train and promote armored crews. They excel at offensive power.',
  },
  airfield: {
    fr: 'Base aérienne',
    en: 'Airfield',
    descFr: 'Forme les pilotes. Les unités aériennes accélèrent les marches et rapportent plus de ressources.',
    descEn: 'Train pilots. Air units travel faster and bring home more resources.',
  },
  command: {
    fr: 'Centre tactique',
    en: 'Tactical center',
    descFr: `Choisis la priorité de chaque armée. Les spécialistes de la filière choisie gagnent ${GAINS.command.base} % de puissance, puis ${GAINS.command.level} % par niveau.`,
    descEn: `Set each army’s priority. Specialists of that branch gain ${GAINS.command.base}% power plus ${GAINS.command.level}% per level.`,
  },
  academyhall: {
    fr: 'Institut des héros',
    en: 'Hero institute',
    descFr: `Débloque quatre choix de talents par héros. Chaque niveau augmente l’expérience gagnée de ${GAINS.academyhall} %.`,
    descEn: `Unlock four talent choices per hero. Each level increases experience gains by ${GAINS.academyhall}%.`,
  },
  refinery: {
    fr: 'Raffinerie de cristaux',
    en: 'Crystal refinery',
    descFr: 'Transforme des vivres et du métal en cristaux. Le rendement et la vitesse augmentent avec le niveau.',
    descEn: 'Turn food and metal into crystals. Higher levels improve yield and speed.',
  },
  vault: {
    fr: 'Trésor fortifié',
    en: 'Fortified vault',
    descFr: `Chaque niveau protège ${GAINS.vault.stock} vivres et ${GAINS.vault.stock} métal de plus en cas de brèche et augmente les deux productions de ${GAINS.vault.production} %.`,
    descEn: `Each level protects ${GAINS.vault.stock} more food and metal from raids and boosts both production rates by ${GAINS.vault.production}%.`,
  },
};

/** Weight of a facility's first construction; also the headquarters level that the development panels announce. */
export const UNLOCK: Record<FacilityId, number> = {
  bureau: 1,
  infantry: 1,
  armory: 3,
  airfield: 5,
  command: 2,
  academyhall: 2,
  refinery: 4,
  vault: 3,
};
