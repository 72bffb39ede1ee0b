import { keep, recall } from './tab-storage.ts';

/** What the host is sent first. */
interface Profile {
  name: string;
  /** The private code: whoever holds it plays its city. */
  key: string;
  /** The code was made in this tab, so the host may found a city for it. */
  create: boolean;
}

const element = <T extends HTMLElement>(id: string) => document.getElementById(id) as T;
const nick = element<HTMLInputElement>('nick');
const key = element<HTMLInputElement>('key');
const lang = element<HTMLSelectElement>('lang');
const toggle = element('show');
const message = document.querySelector('output')!;

const stored = readProfile();
/** The code that this tab has made; its city may not have been founded yet when the player comes back here. */
let generated = stored.create ? stored.key : undefined;
nick.value = stored.name ?? '';
key.value = stored.key ?? '';
lang.value = recall('classicLang') === 'en' ? 'en' : 'fr';

function readProfile(): Partial<Profile> {
  try {
    return JSON.parse(recall('classicProfile') ?? '{}') ?? {};
  } catch {
    return {};
  }
}

function reveal(visible: boolean): void {
  key.type = visible ? 'text' : 'password';
  toggle.textContent = visible ? 'Masquer le code' : 'Afficher le code';
  if (visible) key.select();
}

toggle.onclick = () => reveal(key.type === 'password');

element('generate').onclick = () => {
  if (key.value && !confirm('As-tu conservé le code actuel pour retrouver cette cité ?')) return;
  const bytes = crypto.getRandomValues(new Uint8Array(32));
  generated = Array.from(bytes, (byte) => byte.toString(16).padStart(2, '0')).join('');
  key.value = generated;
  reveal(true);
};

element<HTMLFormElement>('entrance').onsubmit = (event) => {
  event.preventDefault();
  const name = nick.value.trim();
  if (!name || /[<>]/.test(name)) {
    message.textContent = 'Choisis un pseudo valide.';
    nick.focus();
    return;
  }
  const code = key.value.toLowerCase();
  const profile: Profile = { name, key: code, create: code === generated };
  keep('classicProfile', JSON.stringify(profile));
  keep('classicLang', lang.value);
  location.href = 'player.html';
};
