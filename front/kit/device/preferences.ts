/** What belongs to this device and not to the account: sound, calm motion, light art. */
import { preferenceLabels, type Preference } from './tables.ts';

const KEYS = Object.keys(preferenceLabels) as Preference[];

export const chosen: Record<Preference, boolean> = { sound: false, calm: false, light: false };

/** Reads what was chosen and applies it; without storage everything is off. */
export function recallPreferences(): void {
  for (const key of KEYS) {
    try {
      chosen[key] = localStorage.getItem(`varrow.${key}`) === '1';
    } catch {
      chosen[key] = false;
    }
  }
  apply();
}

/** Keeps a choice; where nothing can be stored, it lasts as long as the page. */
export function choose(key: Preference, on: boolean): void {
  chosen[key] = on;
  apply();
  try {
    localStorage.setItem(`varrow.${key}`, on ? '1' : '0');
  } catch {
    // A full or forbidden storage is no reason to refuse the choice.
  }
}

function apply(): void {
  document.documentElement.classList.toggle('calm', chosen.calm);
  document.documentElement.classList.toggle('light-art', chosen.light);
}

/** The card of the profile screen. Its boxes have no names, so nothing of them is sent. */
export const preferences = (): string =>
  `<section class="card"><h2>Sur cet appareil</h2>${KEYS.map(
    (key) =>
      `<label class="check"><input type="checkbox" data-pref="${key}"${chosen[key] ? ' checked' : ''}>${preferenceLabels[key]}</label>`,
  ).join('')}</section>`;
