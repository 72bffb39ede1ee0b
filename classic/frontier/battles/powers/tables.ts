/** What a hero's lane power does. */
export type PowerKind = 'strike' | 'wave' | 'shield' | 'heal' | 'fury' | 'haste';

/**
 * The scale goes straight into `intensity` as a factor. A fresh hero of scale 1.5 who casts a
 * strike automatically, with lane base 10 and no relay, deals ceil(10 * 1.5 * 2.35) = 36.
 */
interface Power {
  kind: PowerKind;
  fr: string;
  en: string;
  /** Cooldown in seconds of battle time. */
  cd: number;
  /** Strength against an ordinary power of its kind. */
  scale: number;
}

/**
 * The arguments go by position, and both names are strings and both last values numbers, so the
 * compiler does not notice a swap within either pair.
 */
const power = (fr: string, en: string, kind: PowerKind, cd: number, scale: number): Power => ({
  kind,
  fr,
  en,
  cd,
  scale,
});

/** Seconds that a fury or a haste lasts, and percent that a power gains when it is cast by hand. */
export const BUFF_SECONDS = 5;
/**
 * Applied as the factor 1.3 before rounding: a fresh hero with a fury of scale 1.35 gives round(45
 * * 1.35) = 61 percent automatically and round(45 * 1.35 * 1.3) = 79 by hand.
 */
export const MANUAL = 30;

/**
 * Keyed by hero id. Callers test for an own key before they use `powerOf`, so a hero without an
 * entry simply has no button and no cast. Names may change freely, because the save check rewrites
 * those of the last cast. A changed kind is different: a save whose last cast still holds the old
 * kind is refused.
 */
export const POWERS: Record<string, Power> = {
  nova: power('Onde solaire', 'Solar wave', 'wave', 12, 1),
  bram: power('Mur de lumière', 'Light wall', 'shield', 11, 1),
  iris: power('Seconde chance', 'Second chance', 'heal', 10, 1),
  volt: power('Arc en chaîne', 'Chain arc', 'wave', 10, 0.82),
  nyx: power('Éclipse', 'Eclipse', 'strike', 9, 0.85),
  atlas: power('Fracas', 'Shatter', 'strike', 14, 1.5),
  rex: power('Cri de ralliement', 'Rally cry', 'fury', 12, 1),
  mei: power('Relève express', 'Rapid relief', 'heal', 12, 1.2),
  orion: power('Vent arrière', 'Tailwind', 'haste', 11, 1),
  sol: power('Aube', 'Dawn', 'heal', 14, 1.55),
  echo: power('Écho temporel', 'Time echo', 'haste', 12, 1.2),
  flint: power('Varrow', 'Fault line', 'strike', 10, 0.96),
  jade: power('Dôme de jade', 'Jade dome', 'shield', 9, 0.84),
  odin: power('Rempart runique', 'Rune wall', 'shield', 14, 1.5),
  sky: power('Comète', 'Comet', 'strike', 11, 1.12),
  axel: power('Surcadence', 'Overdrive', 'haste', 10, 0.9),
  luna: power('Marée lunaire', 'Lunar tide', 'wave', 14, 1.28),
  titan: power('Force colossale', 'Colossal force', 'fury', 14, 1.35),
  sylva: power('Floraison', 'Bloom', 'heal', 12, 1.32),
  copper: power('Carapace', 'Shell', 'shield', 10, 1),
  neve: power('Glacier', 'Glacier', 'shield', 14, 1.6),
  prism: power('Spectre', 'Spectrum', 'wave', 12, 1.15),
  cinder: power('Fournaise', 'Furnace', 'wave', 15, 1.5),
  helios: power('Zénith', 'Zenith', 'fury', 13, 1.38),
  mako: power('Courant porteur', 'Slipstream', 'haste', 10, 1),
  patch: power('Évacuation', 'Evacuation', 'heal', 13, 1.46),
  spark: power('Surtension', 'Surge', 'haste', 13, 1.38),
  rook: power('Forteresse', 'Fortress', 'shield', 12, 1.28),
  saffron: power('Caravane', 'Caravan', 'heal', 10, 1.1),
  nimbus: power('Foudre', 'Thunderbolt', 'strike', 13, 1.46),
};

/** The power of a hero who has one. */
export const powerOf = (hero: string): Power => POWERS[hero]!;

/**
 * The record type demands a text for each kind, so a new kind does not compile without one. The
 * seconds quoted are the basic length; the grade of a solo hero lengthens the buff, and that shows
 * in the ability's `duration`, not here.
 */
export const descriptions: Record<PowerKind, { fr: string; en: string }> = {
  strike: {
    fr: 'Frappe le gardien ou, à défaut, la colonne la plus proche.',
    en: 'Hits the guardian or, if absent, the closest column.',
  },
  wave: {
    fr: 'Frappe tous les ennemis visibles.',
    en: 'Hits all visible enemies.',
  },
  shield: {
    fr: 'Absorbe les prochaines pertes, y compris les impacts de zone.',
    en: 'Absorbs incoming losses, including area impacts.',
  },
  heal: {
    fr: 'Ajoute des renforts temporaires pour cette bataille.',
    en: 'Adds temporary reinforcements for this battle.',
  },
  fury: {
    fr: `Augmente les dégâts des attaques et pouvoirs pendant ${BUFF_SECONDS} secondes.`,
    en: `Boosts attack and skill damage for ${BUFF_SECONDS} seconds.`,
  },
  haste: {
    fr: `Accélère les attaques du groupe pendant ${BUFF_SECONDS} secondes.`,
    en: `Speeds up squad attacks for ${BUFF_SECONDS} seconds.`,
  },
};
