import { agrees } from '../shared/drawing/question.ts';
import { keep, recall } from '../shared/drawing/tab-storage.ts';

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

const t = (fr: string, en: string) => (lang.value === 'en' ? en : fr);

/** The page's own texts: French as they stand in it, English beside them. */
const texts = Array.from(document.querySelectorAll<HTMLElement>('[data-en]'), (line) => ({
  line,
  fr: line.textContent,
  en: line.dataset.en!,
}));

function speak(): void {
  document.documentElement.lang = lang.value;
  document.title = t('Tarrowen · Campagne classique', 'Tarrowen · Classic campaign');
  for (const { line, fr, en } of texts) line.textContent = t(fr, en);
  key.title = t('64 caractères hexadécimaux', '64 hexadecimal characters');
  message.textContent = '';
  nameToggle();
}

function readProfile(): Partial<Profile> {
  try {
    return JSON.parse(recall('classicProfile') ?? '{}') ?? {};
  } catch {
    return {};
  }
}

function nameToggle(): void {
  toggle.textContent =
    key.type === 'text' ? t('Masquer le code', 'Hide the code') : t('Afficher le code', 'Show the code');
}

function reveal(visible: boolean): void {
  key.type = visible ? 'text' : 'password';
  nameToggle();
  if (visible) key.select();
}

// Safari empties the code right after it has shown a page that the player comes back to.
addEventListener('pageshow', () => setTimeout(() => (key.value ||= readProfile().key ?? '')));

speak();
lang.onchange = speak;
toggle.onclick = () => reveal(key.type === 'password');

element('generate').onclick = () => {
  const question = t(
    'As-tu conservé le code actuel pour retrouver cette cité ?',
    'Have you kept the current code, so that you can return to its city?',
  );
  if (key.value && !confirm(question)) return;
  const bytes = crypto.getRandomValues(new Uint8Array(32));
  generated = Array.from(bytes, (byte) => byte.toString(16).padStart(2, '0')).join('');
  key.value = generated;
  reveal(true);
};

const takeover = (owner: string, name: string) =>
  t(
    `Cette cité appartient à ${owner}. Y entrer comme ${name}\u00a0?`,
    `This city belongs to ${owner}. Enter it under the name of ${name}?`,
  );

element<HTMLFormElement>('entrance').onsubmit = async (event) => {
  event.preventDefault();
  const name = nick.value.trim();
  if (!name || /[<>]/.test(name)) {
    message.textContent = t('Choisis un pseudo valide.', 'Choose a valid nickname.');
    nick.focus();
    return;
  }
  const code = key.value.toLowerCase();
  const last = readProfile();
  // Perhaps somebody else sits here now, and would take over the city of whoever played before.
  if (last.name && last.name !== name && last.key === code && !(await agrees(takeover(last.name, name)))) return;
  const profile: Profile = { name, key: code, create: code === generated };
  keep('classicProfile', JSON.stringify(profile));
  keep('classicLang', lang.value);
  // An address that friends have sent names their campaign.
  location.href = `player.html${location.hash}`;
};
