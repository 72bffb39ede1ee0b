import { icon } from '../kit/icons.ts';
import { button, go, panel } from '../kit/markup.ts';
import type { Phone } from '../kit/phone.ts';
import { tabs } from '../kit/tables.ts';
import { t } from '../kit/text.ts';

/** The links to first steps and directory. */
export const guideLinks = (): string =>
  `<div class="gd-links">${go('firstSteps', t('Premiers pas', 'Getting started'))}${go('gdDirectory', t('Activités ★', 'Activities ★'))}</div>`;

/** Chapters of the manual, after their numbers; a tab's name where there is one. */
const LESSONS: [tab: keyof typeof tabs, fr: string, en: string][] = [
  [
    'base',
    'Touche un bâtiment pour l’améliorer. Pince pour zoomer, glisse pour regarder autour. Pour un nouveau bâtiment, choisis un terrain dans la liste Bâtir. Pour le déplacer, touche-le, choisis Déplacer et confirme sur un terrain libre.',
    'Tap a building to upgrade it. Pinch to zoom, drag to look around. For a new building, choose a plot in the Build list. To move one, tap it, choose Move and confirm on free ground.',
  ],
  [
    'heroes',
    'Les événements donnent des billets. Recrute des héros, équipe-les et répartis-les entre tes trois formations. Les trois peuvent partir en même temps avec des héros différents.',
    'Events give you tickets. Recruit heroes, equip them and assign them to your three formations. All three can march at once with different heroes.',
  ],
  [
    'world',
    'Choisis un secteur à ta frontière et pars en marche. À l’arrivée, glisse pour diriger ton groupe : il tire tout seul. Le bouton Auto / Manuel te laisse diriger ou rend la main au pilote automatique. Déclenche un pouvoir quand les ennemis approchent. Reviens à la carte pour lancer une autre marche ou une récolte, et touche une opération en haut de l’écran pour la reprendre.',
    'Choose a sector on your border and march. On arrival, drag to steer: your group fires by itself. The Auto / Manual button lets you steer or hands control back to the autopilot. Trigger a power when enemies come. Go back to the map to send another march or a gathering, and tap an operation at the top of the screen to take it over again.',
  ],
  [
    'alliance',
    'Dans la liste des bases de l’onglet Monde, attaque un QG ennemi en solo ou invite ton alliance. Envoie une armée défendre un allié et rappelle-la depuis tes opérations.',
    'From the bases list of the World tab, attack an enemy HQ alone or invite your alliance. Send an army to defend an ally and recall it from your operations.',
  ],
  [
    'season',
    'Tiens des secteurs et récupère tes récompenses. Ton armée, ta ville et tes héros te suivent de saison en saison.',
    'Hold sectors and claim your rewards. Your army, city and heroes carry over from season to season.',
  ],
];

/** The manual. */
export function manual(phone: Phone): string {
  const { battle, placement } = phone;
  const lesson = ([tab, fr, en]: (typeof LESSONS)[number], index: number) =>
    panel(`<h3>${icon(tab)}${index + 1} · ${t(...tabs[tab])}</h3><p>${t(fr, en)}</p>`);
  return `
    ${battle || placement ? '' : guideLinks()}
    ${LESSONS.map(lesson).join('')}
    ${button('leavePhone', t('Quitter la campagne', 'Leave campaign'), { look: 'vr-danger vr-wide' })}
  `;
}
