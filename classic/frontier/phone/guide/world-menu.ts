/*
 * Builds the HTML of the embedded mode's menu from two sources: the main front's context and the
 * phone's own state. worldMenu reads the context, hands it whole to warBanner for the top button,
 * and lets supplies take its gold and prices from phone.v. The results are joined as strings, so
 * an optional block such as the announcement or the admin button becomes an empty string when its
 * value is missing. The world, enemy, alliance, version and announcement texts go through esc
 * before they enter the markup.
 */
import * as journal from '../../missions/journal/panel.ts';
import { button, launch, meter, panel, tiny } from '../kit/markup.ts';
import { control } from '../kit/orders.ts';
import type { Phone } from '../kit/phone.ts';
import { crop } from '../kit/pieces.ts';
import { resourceName } from '../kit/stocks.ts';
import { esc, n, t } from '../kit/text.ts';
import { mainFront, type MainFrontContext, strategic } from '../news/main-front.ts';
import { foldButton } from './panel.ts';

/** Pages of the main front that its menu lists, with the icons that they have there. */
const pages: [page: string, icon: string, fr: string, en: string][] = [
  ['brief', 'away', 'Mon bilan', 'My summary'],
  ['map', 'world', 'Monde', 'World'],
  ['alliance', 'alliance', 'Alliance', 'Alliance'],
  ['chat', 'chat', 'Chat', 'Chat'],
  ['expeditions', 'tarrowen', 'Expéditions', 'Expeditions'],
  ['guide', 'manual', 'Guide d’Ise', 'Ise’s guide'],
  ['rank', 'rank', 'Palmarès', 'Rankings'],
  ['shop', 'crate', 'Boutique', 'Shop'],
  ['profile', 'resident', 'Profil', 'Profile'],
];

function warBanner(context: MainFrontContext): string {
  const { world, scenario, season = 1, week = 1, day = 1, enemy, infection } = context;
  // Day 6 is the invasion and day 7 the results; any other value, including the default day 1,
  // reads as containment.
  const phase =
    day === 6
      ? t('Invasion', 'Invasion')
      : day === 7
        ? t('Bilan de guerre', 'War results')
        : t('Confinement', 'Containment');
  const place = esc(world || t('Monde', 'World')) + (scenario ? t(' · Essai', ' · Test') : '');
  const date = `${t('Saison', 'Season')} ${season} · ${t('Sem.', 'Wk')} ${week} · J${day}`;
  // Clamped to 0–100 before rounding, so 137.4 shows as 100 and -3 as 0. The meter gets the same
  // number as a fraction, 42 becoming 0.42. A missing infection counts as 0 here, but the
  // Number.isFinite test below then drops the gauge, while a real 0 still shows an empty one.
  const spread = Math.round(Math.min(100, Math.max(0, infection ?? 0)));
  return button(
    'dominion',
    `${crop('war-banner', [0, 60, 1280, 330], [1280, 540])}<small>${place} · ${date}</small>
    <b>${t('Guerre des Varrow', 'Varrow War')}</b>
    <span>${phase}${enemy ? ` · ${esc(enemy)}` : ''}</span>
    ${Number.isFinite(infection) ? `<span>Infection ${spread} %</span><span class="varrow">${meter(spread / 100)}</span>` : ''}`,
    { id: 'war', look: 'gd-warbanner' },
  );
}

/** Food and metal from the main front, for its gold. */
function supplies(phone: Phone): string {
  // The defaults keep the panel readable before the main front has sent its figures. One
  // supplyAmount serves both resources: 500 means 500 food and 500 metal for a single supplyCost.
  const { strategicGold = 0, supplyCost = 0, supplyAmount = 0 } = phone.v;
  const amount = `${n(supplyAmount)} ${resourceName('food')} + ${n(supplyAmount)} ${resourceName('metal')}`;
  return panel(`
    <p><b>${n(strategicGold)}</b>${t(' or disponible', ' gold available')}</p>
    ${tiny(`${t('Jusqu’à', 'Up to')} ${amount}`)}
    ${control(phone, 'vdSupply', `${t('Ravitaillement', 'Resupply')}<small>${n(supplyCost)}${t(' or', ' gold')}</small>`, { disabled: strategicGold < supplyCost })}
  `);
}

/** The menu of the embedded mode. */
export function worldMenu(phone: Phone): string {
  const context = mainFront();
  const { updateVersion, alliance, announcement, admin } = context;
  const objective = journal.objective(phone);
  // Closes the sentence about HQ records near the end of the menu, which is why it starts with the
  // number and carries the full stop.
  const merit = `<b>${n(phone.v.hqMerit)}</b>${t(' de mérite.', ' merit.')}`;
  return `
    ${warBanner(context)}
    ${
      updateVersion
        ? `<a class="vr-note" href="/android.apk" target="_top">${t('Mettre à jour', 'Update')} · ${esc(updateVersion)}</a>`
        : button('dominion', t('Mise à jour Android', 'Android update'), { id: 'update', look: 'vr-wide' })
    }
    ${button('center', t('Recentrer ma ville', 'Recenter city'), { look: 'vr-wide' })}
    ${foldButton(phone)}
    ${launch('msBook', 'journal', t('Missions de cité', 'City missions'), objective.title, '', phone.m.operationsBook?.ready)}
    <p><b>Alliance · ${esc(alliance) || t('Aucune', 'None')}</b><br>${t(
      'Retrouve les bases de tes alliés sur la carte, visite leur cité et apporte du ravitaillement.',
      'Find allied bases on the map, visit their cities and send supplies.',
    )}</p>
    ${announcement ? panel(`${tiny(t('Annonce du monde', 'World news'))}<p>${esc(announcement)}</p>`) : ''}
    <div class="vr-grid gd-pages">${pages.map(([page, key, fr, en]) => strategic(page, key, t(fr, en))).join('')}</div>
    ${supplies(phone)}
    <p>${t('Chaque nouveau niveau record du QG rapporte ', 'Each new HQ level record earns ')}${merit}</p>
    ${admin ? button('dominion', 'Administration', { id: 'admin', look: 'vr-wide' }) : ''}
  `;
}
