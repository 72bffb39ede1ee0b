/** City places whose houses stand on land, four in a digit; found by tools/dry-places.mjs in the continent's picture. */
const DRY =
  'df7bfefffe2defd6feff7f6bffbd57fffac6ffdbfc7fffb96ddd739fff6b57ff57bcfff6edf7796bfebceebfffd0bdfedbcbf795ebf7abfeff5bdebbb99dffd67defff6bde756dcfefd29df9df7bffac6fdf9fd7fffb16fdef997ff6bc67fd7beffdefdf7ff43eefcefbfffd0bdfbdbcbf7f46bf7fbfeff5bfebbfea3fff6fdeeff689e7d6bcfeef69dfbdc7affad6fdfbfd7fffb97ddc71d5ff6b5777f7bcfff6edff3d63ffbdefbfffd2bdeadb6bf7956bf6ebdeff7bfebf37bdffd67fefff6bde7d6deeebe2bff3d57bffad6fdd1fd7fff996fdefb9efb6be7ff57bcffb6fd7fb548dffcefbfffc0bdfbdbcbfff56bf6a9feff5bdebf1ab5f';

/** Whether the city of this place has land around it; other cities heap up an islet first. */
export const isDry = (slot: number): boolean => ((Number.parseInt(DRY[slot >> 2]!, 16) >> (slot & 3)) & 1) === 1;
