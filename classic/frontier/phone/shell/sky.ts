/** Where the device keeps whether the city's light follows the campaign's hours. */
const KEY = 'ostravel.varrow.citySky';

export function storedLight(): boolean {
  try {
    return localStorage.getItem(KEY) !== 'off';
  } catch {
    return true;
  }
}

export function storeLight(seasonal: boolean): void {
  try {
    localStorage.setItem(KEY, seasonal ? 'auto' : 'off');
  } catch {
    // The choice then lasts as long as the page.
  }
}
