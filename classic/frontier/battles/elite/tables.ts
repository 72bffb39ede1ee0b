/** The city trophy of each front. */
export const NAMES: readonly { fr: string; en: string }[] = [
  { fr: 'Cerf des pins', en: 'Pine stag' },
  { fr: 'Crabe de cuivre', en: 'Copper crab' },
  { fr: 'Ours polaire', en: 'Polar bear' },
  { fr: 'Serpent du prisme', en: 'Prism serpent' },
  { fr: 'Phénix de cendre', en: 'Ash phoenix' },
  { fr: 'Couronne solaire', en: 'Sun crown' },
];

/** Medals in a front that earn its trophy, with one of them on its final stage. */
export const TROPHY_MEDALS = 18;
