/** The player's city as a screen of the main front, which shows this page in a frame. */
import { openCityLink, randomId, type CityLink, type Command } from './city-link.ts';
import { frontier, type Loader } from './loader.ts';
import { heedAim } from '../shared/drawing/aim.ts';
import { heedDoubleTaps } from '../shared/drawing/double-tap.ts';
import { heedEmptyStyles } from '../shared/drawing/empty-styles.ts';
import { agrees } from '../shared/drawing/question.ts';
import type { PageCall } from './frontier/phone/kit/phone.ts';

declare global {
  /** Asked by the main front before it loads itself again: an order of the city is still on its way. */
  var varrowCityWaits: (() => boolean) | undefined;
}

const element = (id: string) => document.getElementById(id)!;
const parameters = new URLSearchParams(location.search);
const player = Number(parameters.get('player'));
const { documentElement: page } = document;

function start(): void {
  heedAim(({ dataset }) => JSON.stringify(dataset));
  heedDoubleTaps();
  heedEmptyStyles();
  page.lang = parameters.get('lang') === 'en' ? 'en' : 'fr';
  const city = element('city');
  const claim = element('claim');
  const form = claim.querySelector('form')!;
  let visible = true;
  let phone: Loader | undefined;

  const tell = (message: object) => parent.postMessage(message, location.origin);

  /** What the phone sends: some of it is for the main front. */
  function send(command: Command): void {
    const call = command as PageCall;
    if (call.type === 'dominion') {
      return tell({ type: 'panel', tab: call.tab, objective: !!call.objective, target: call.target });
    }
    if (call.type === 'leavePhone') return tell({ type: 'panel', tab: 'profile' });
    const pass = () => link.send({ command, requestId: randomId() });
    if (call.type !== 'supply') return pass();
    // As in the main front's shop, no gold is spent unasked.
    void agrees(supplyQuestion(link)).then((yes) => yes && pass());
  }

  const link = openCityLink({
    player,
    generation: Number(parameters.get('generation')),
    watched: () => visible && !document.hidden && !!claim.hidden,
    say: (text) => (element('linkStatus').textContent = text),
    askForClaim: (asked) => (claim.hidden = !asked),
    show(snapshot) {
      phone ??= frontier(city, send);
      phone.update(snapshot);
      askForReports();
    },
    refresh: () => tell({ type: 'refresh' }),
    completed: (kind) => tell({ type: 'completed', kind }),
    rested: () => enable(true),
  });

  globalThis.varrowCityWaits = () => link.waits;

  /** The flag stands until the phone could show them: it may still be loading, or in a battle. */
  function askForReports(): void {
    if ('openReports' in city.dataset) city.dispatchEvent(new Event('openReports'));
  }

  function enable(enabled: boolean): void {
    for (const button of claim.querySelectorAll('button')) button.disabled = !enabled;
  }

  form.addEventListener('submit', (event) => {
    event.preventDefault();
    if (link.busy) return;
    const field = form.elements.namedItem('claim') as HTMLInputElement;
    enable(false);
    link.send({ claim: field.value.trim().toLowerCase() });
    field.value = '';
  });
  element('start').addEventListener('click', () => {
    if (link.busy) return;
    if (!confirm('Créer une cité neuve ? Tu ne pourras plus associer une ancienne cité à ce personnage.')) return;
    enable(false);
    link.send({ start: true });
  });

  /** The world around the city, for the phone to show. */
  function takeContext(context: { visible?: unknown; calm?: unknown }): void {
    const before = visible;
    visible = !!context.visible;
    const text = JSON.stringify(context);
    if (text !== page.dataset.context) {
      page.dataset.context = text;
      city.dispatchEvent(new Event('worldContext'));
    }
    page.classList.toggle('calm', context.calm === true);
    if (!visible || !before) link.look();
    // A frame that nobody sees goes on drawing; the phone rests like on a frozen page.
    if (visible !== before) document.dispatchEvent(new Event(visible ? 'resume' : 'freeze'));
  }

  addEventListener('message', ({ data, origin, source }) => {
    if (origin !== location.origin || source !== parent) return;
    if (data?.type === 'context') takeContext(data);
    if (data?.type === 'cityReports') {
      city.dataset.openReports = '';
      askForReports();
    }
  });
  document.addEventListener('visibilitychange', link.look);
  link.look();
}

function supplyQuestion({ last }: CityLink): string {
  return `Dépenser ${last?.supplyCost} or pour recevoir jusqu’à ${last?.supplyAmount} de nourriture et autant de métal dans cette cité ?`;
}

if (parent === window || !Number.isSafeInteger(player) || player < 1) location.replace('/');
else start();
