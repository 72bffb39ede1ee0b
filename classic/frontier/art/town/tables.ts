/** A building's or landmark's name in the town. */
export function cityLabel(id: string, _lang: string): string {
  // stand-in: town names
  return id;
}
