/** Roads in sector coordinates. */
export interface RoadNetwork {
  /** From the capital to the cities. */
  trunk: Path2D;
  /** Between the cities, and from the headquarters. */
  track: Path2D;
  /** Short spurs to farms, mines and forts. */
  branches: Path2D;
}
