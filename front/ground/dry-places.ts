/** City places whose houses stand on land, four in a digit; found by tools/dry-places.mjs in the continent's picture. */
const DRY =
  'df7bfefffe2defd6feff7f6bffbdd7fffac6ffdbfc7fffb96fdd739fff6b57ff57bcfff6edf7796beebcefbfffd0bdfedbcbf7b4ebf7ebfeff5bdebbbdbdffd67defff6bde7d6dcfefd29df9df7bffa56fdf9dd7fffb96fdefb97ff6bc67fd7beffdefdf7ff43eefcefbfffd4bcfbdecbf7f56bf7fbfeff59febbfe83fff6fdeeff689e7d6bcfeef695fbdc7affad6fdf9fd7fffb97fdc7195ff695777f7bcfff6edff3d63ffbdefbfffd2bdeadb6bf7b56bf6e3deff7bfebf379dffd67fefff6bdf7d6defebe2bff3d57bffad6fdd1dd7fffb96fdefb9efb6be7ff57bcbfb6fd7fb548dffcebbfffd0bdfbdacbfff56bf6e9eeff5bcebf1ab5f';

/** Whether the city of this place has land around it; other cities heap up an islet first. */
export const isDry = (slot: number): boolean => ((Number.parseInt(DRY[slot >> 2]!, 16) >> (slot & 3)) & 1) === 1;
