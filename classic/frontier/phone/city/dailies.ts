/*
 * Builds the page of daily gifts: the login gift, links to related screens, the time until the
 * next refresh and a card for each entry in `phone.m.events`. What can be claimed is read from the
 * model, and the buttons send the orders `daily` and `event` through `control`. An embedded city
 * words some events differently, because they are won on the world map.
 */
import type { DailyEvent } from '../../ground/records.ts';
import { EVENTS } from '../../ground/vocabulary.ts';
import * as dig from '../../missions/dig/panel.ts';
import { own } from '../kit/lookups.ts';
import { launch, meter, panel, row, tiny, title } from '../kit/markup.ts';
import { control } from '../kit/orders.ts';
import type { Phone } from '../kit/phone.ts';
import { numeric, tickets } from '../kit/stocks.ts';
import { clock, desc, label, n, type Named, t } from '../kit/text.ts';

/** Events that are won on the main front's own map, when it frames the city. */
const WORLD_EVENTS: Record<string, { title: Named; text: Named }> = {
  wins: {
    title: { fr: 'Sur la route', en: 'On the road' },
    text: {
      fr: 'Remporte des expéditions. Tu peux rejouer une étape.',
      en: 'Win expeditions. Replays count.',
    },
  },
  guard: {
    title: { fr: 'Ravitaillement', en: 'Supplies' },
    text: { fr: 'Récolte sur la carte du monde.', en: 'Harvest on the world map.' },
  },
  elite: {
    title: { fr: 'Une réserve de plus', en: 'Stock up' },
    text: { fr: 'Récolte sur la carte du monde.', en: 'Harvest on the world map.' },
  },
};

function login(phone: Phone): string {
  // `tickets` is renamed to `paid` because the imported function of that name is needed two lines
  // further down.
  const { ready, streak, cores, tickets: paid } = phone.m.daily;
  return panel(`
    ${title(t('Connexion quotidienne', 'Daily login'), `${t('Série', 'Streak')} · ${n(streak)} ${t('j', 'd')}`)}
    ${row(numeric('cores', cores), tickets(paid))}
    ${control(phone, 'daily', ready ? t('Récupérer le cadeau', 'Claim gift') : t('Cadeau reçu', 'Gift claimed'), { disabled: !ready })}
  `);
}

function visits(phone: Phone): string {
  // The embedded city gets a plain link without the number of boxes.
  if (phone.embedded) return launch('pzVisits', 'crate', t('Visiter une cité alliée', 'Visit an allied city'));
  const boxes = n(phone.m.plaza?.boxes.length);
  return launch('pzVisits', 'crate', `${t('Visites et cadeaux alliés', 'Visits and allied gifts')} · ${boxes}`);
}

function launchers(phone: Phone): string {
  // Without a festival the link keeps a general title and the clock is given 0. The local `title`
  // hides the imported helper within this function.
  const { festival } = phone.v;
  const title = festival ? label(festival) : t('Événement en cours', 'Current event');
  return `
    ${launch('msEvent', 'torch', title, clock(festival?.left ?? 0))}
    ${launch('msDaily', 'compass', t('Missions du jour', 'Daily missions'))}
    ${launch('msWeek', 'away', t('Missions de la semaine', 'Weekly missions'))}
  `;
}

function eventCard(phone: Phone, { id, goal, progress, claimed, cores, tickets: paid }: DailyEvent): string {
  const entry = own(EVENTS, id);
  // A world entry takes precedence over the standard title and text; in a city that isn't embedded
  // this stays `undefined` and `EVENTS` supplies both.
  const world = phone.embedded ? own(WORLD_EVENTS, id) : undefined;
  const caption = claimed ? t('Reçu', 'Claimed') : t('Récupérer', 'Claim');
  // Also passed to the button as `about`, since the caption "Claim" is the same on each open card.
  const name = label(world?.title ?? entry);
  // The button opens when the goal is reached and closes again after the claim: 4 of 5 is locked,
  // 5 of 5 is open until `claimed` is set.
  return panel(`
    ${row(`<h3>${name}</h3>`, tickets(paid))}
    <p>${world ? label(world.text) : desc(entry)}</p>
    ${row(numeric('cores', cores), `<b>${n(progress)} / ${n(goal)}</b>`)}
    <div class="good">${meter(progress / goal)}</div>
    ${control(phone, 'event', caption, { id, look: 'vr-wide vr-blue', disabled: claimed || progress < goal, about: name })}
  `);
}

/**
 * The event cards keep the order of the model's list; with an empty list the page ends at the
 * refresh time.
 */
export const dailies = (phone: Phone): string => `
  ${login(phone)}
  ${launch('dgHome', 'dig', dig.progress(phone))}
  ${visits(phone)}
  ${launch('pzFair', 'balloon', t('Fêtes de la ville', 'Town fairs'))}
  ${launchers(phone)}
  ${tiny(`${t('Renouvellement dans ', 'Refresh in ')}${clock(phone.v.dayLeft)}`)}
  ${phone.m.events.map((entry) => eventCard(phone, entry)).join('')}
`;
