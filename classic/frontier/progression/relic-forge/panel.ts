import { t } from '../../phone/kit/text.ts';

/** The hero who would wear a relic. */
export const fresh = () => ({ recipient: 'nova' });

export const headings = () => ({ pgForge: t('Forge des reliques', 'Relic forge') });

export const screens = () => import('./screens.ts');
