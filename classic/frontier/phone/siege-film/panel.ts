/**
 * Loads the screens on demand; repeated calls share one module.
 */
export const screens = () => import('./screens.ts');
