import { varrowReceiver, type PhoneSnapshot } from './frames.ts';
import { isOutdated, loadNewer } from '../shared/drawing/newer-pages.ts';
import { recall } from '../shared/drawing/tab-storage.ts';

/** Pause before a lost connection is opened again, ms. */
const PAUSE = 1200;
/** The host speaks at least every 1.5 s. A line that says nothing for this long is dead, ms; the first frame is a long one. */
const SILENCE = 8000;
const FIRST_SILENCE = 25_000;
/** The host closes with this code when no new try can help. */
const REFUSED = 1008;

export type Send = (record: { type: string }) => void;

/** The stored profile, and the campaign that the address names: a new player gets a seat there, beside those who sent it. */
function introduction(): string {
  const profile = recall('classicProfile') ?? '{}';
  const campaign = location.hash.slice(1);
  return campaign ? JSON.stringify({ ...JSON.parse(profile), campaign }) : profile;
}

/**
 * Holds the page's one connection to the campaign host for as long as the page lives. Orders go out only while it is open;
 * a late one would play on a world that the player has not seen.
 */
export function listen(
  update: (snapshot: PhoneSnapshot) => void,
  /** `trying`: the link is down and being opened again. */
  status: (text: string, trying?: boolean) => void,
  /** The page is about to load itself again. */
  leave: () => void,
): Send {
  const english = document.documentElement.lang.startsWith('en');
  const t = (fr: string, en: string) => (english ? en : fr);
  let socket: WebSocket | undefined;
  let timer: ReturnType<typeof setTimeout> | undefined;
  let watch: ReturnType<typeof setTimeout> | undefined;
  /** The page is being left, or rests in the browser's cache. */
  let closed = false;
  /** The host refused the player. */
  let terminal = false;

  const send: Send = (record) => {
    if (socket?.readyState === WebSocket.OPEN) socket.send(JSON.stringify(record));
  };

  const refuse = (text: string) => {
    terminal = true;
    clearTimeout(watch);
    status(text);
  };

  /** A line that died without a word is given up and opened anew. */
  function listenFor(patience: number): void {
    clearTimeout(watch);
    watch = setTimeout(() => {
      const dead = socket;
      socket = undefined;
      dead?.close();
      reopen();
    }, patience);
  }

  function reopen(): void {
    clearTimeout(watch);
    status(t('Reconnexion au monde…', 'Reconnecting to world…'), true);
    timer = setTimeout(open, PAUSE);
  }

  function open(): void {
    if (closed || terminal) return;
    status(t('Connexion au monde…', 'Joining world…'), true);
    const receive = varrowReceiver(() => send({ type: 'resync' }));
    const link = new WebSocket(`${location.protocol === 'https:' ? 'wss' : 'ws'}://${location.host}/classic/socket`);
    socket = link;
    listenFor(FIRST_SILENCE);

    link.onopen = () => link.send(introduction());
    link.onmessage = ({ data }) => {
      if (link !== socket) return;
      listenFor(SILENCE);
      const packet = JSON.parse(data);
      if (packet?.varrowError) {
        refuse(String(packet.varrowError));
        link.close();
        return;
      }
      if (packet?.varrowBuild) {
        // Old code would misread what a new host sends.
        if (isOutdated(packet.varrowBuild)) {
          leave();
          loadNewer(packet.varrowBuild);
        }
        return listenFor(FIRST_SILENCE);
      }
      const snapshot = packet?.varrowFrame && receive(packet);
      if (!snapshot) return;
      status(condition(snapshot));
      update(snapshot);
    };
    link.onclose = ({ code, reason }) => {
      if (link !== socket || closed || terminal) return;
      if (code === REFUSED) return refuse(reason || t('Accès refusé', 'Access denied'));
      reopen();
    };
  }

  function condition({ saveError, recovering }: PhoneSnapshot): string {
    if (saveError) return t('Sauvegarde serveur indisponible', 'Server save unavailable');
    return recovering ? t('Le monde rattrape le temps écoulé…', 'Catching up world time…') : '';
  }

  addEventListener('pagehide', () => {
    closed = true;
    clearTimeout(timer);
    clearTimeout(watch);
    socket?.close();
  });
  addEventListener('pageshow', ({ persisted }) => {
    if (!persisted) return;
    closed = false;
    open();
  });
  document.addEventListener('visibilitychange', () => {
    if (!document.hidden) send({ type: 'resync' });
  });

  open();
  return send;
}
