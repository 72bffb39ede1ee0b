/** The player's city inside the main front. Until it can be entered from here, its screen leads to the others. */
import { titles } from './frame/tables.ts';
import { coming, icon } from './markup.ts';
import type { StateSnapshot } from './snapshot.ts';
import type { Held, Send } from './sync.ts';

/** Called with every render; `visible` on the city's own screen. */
export function updateCampaign(s: StateSnapshot, visible: boolean): void {
  let city = document.getElementById('campaign');
  if (!s.player) return city?.remove();
  if (!city) {
    city = document.createElement('section');
    city.id = 'campaign';
    const ways = ['map', 'war', 'alliance', 'chat', 'profile'].map(
      (key) => `<a class="btn" href="#${key}">${icon(key)}${titles[key]}</a>`,
    );
    city.innerHTML = `<div class="fit narrow">${coming('city', 'Ta cité', 'Elle ouvre ses portes avec un prochain chapitre.')}<nav class="ways" aria-label="Jeu">${ways.join('')}<a class="btn" href="/classic/">Campagne classique</a></nav></div>`;
    document.body.append(city);
  }
  city.hidden = !visible;
}

/** Installed once: takes the city's messages. */
export function listenToCity(held: Held, send: Send): void {}

export function openCityReports(): void {
  location.hash = 'city';
}

/** Closes what is open in the city; false when nothing is. */
export const cityBack = (): boolean => false;
