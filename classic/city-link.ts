/**
 * The city's link inside the main front. It asks the host again and again, one question at a time, and each may carry one
 * order; an order whose answer never came is sent again under the same id.
 */
import { isWithin } from '../shared/milliseconds.ts';
import { isStopping } from '../shared/stopping.ts';
import { varrowReceiver, type PhoneSnapshot, type Receive } from './frames.ts';

/** One thing to tell the host. */
export type Item = { command: Command; requestId: string } | { claim: string } | { start: true };
export type Command = { type: string };

/** A whole question; without an item it only asks how things are. */
export type CityRequest = {
  player: number;
  generation: number;
  /** Names this page load. */
  stream: string;
  /** The last frame that was understood, or 0. */
  frame: number;
} & Partial<{ command: Command; requestId: string; claim: string; start: true }>;

/** What the link needs of its page. */
export interface CityPage {
  player: number;
  generation: number;
  /** Somebody looks at the city; otherwise only orders are sent. */
  watched(): boolean;
  /** The status line; an empty text takes it away. */
  say(text: string): void;
  /** Shows or hides the panel for imported cities. */
  askForClaim(asked: boolean): void;
  show(snapshot: PhoneSnapshot): void;
  /** The main front should ask for news of its own. */
  refresh(): void;
  completed(kind: 'build' | 'research'): void;
  /** No question is under way. */
  rested(): void;
}

export interface CityLink {
  send(item: Item): void;
  /** Asks now, or stops asking, as the page is watched. */
  look(): void;
  readonly busy: boolean;
  /** An order has no answer yet. */
  readonly waits: boolean;
  /** The last snapshot that had a city. */
  readonly last: PhoneSnapshot | undefined;
}

type Answer = PhoneSnapshot & { varrowFrame?: { seq: number } };

/** Time until the next question: while it fights, while armies march, and else, ms. */
const BATTLE = 150;
const MARCH = 650;
const CALM = 1500;
/** After a broken line, while a city is prepared, and after a frame that did not fit. */
const BROKEN = 2500;
const PREPARING = 120;
const AGAIN = 50;
/** An answer that takes longer never comes, ms. */
const PATIENCE = 20_000;
/** One that only asks what has changed is answered at once, and is small. */
const POLL_PATIENCE = 8000;
/** A refusal stays in the status line this long, ms. */
const REFUSAL = 3500;

export function openCityLink(page: CityPage): CityLink {
  const stream = randomId();
  const queue: Item[] = [];
  let frame = 0;
  let receive: Receive | undefined;
  let busy = false;
  /** What the question under way carries. */
  let sent: Item | undefined;
  let refusedAt = 0;
  let last: PhoneSnapshot | undefined;
  let timer: ReturnType<typeof setTimeout> | undefined;

  function schedule(delay: number): void {
    clearTimeout(timer);
    if (queue.length || page.watched()) timer = setTimeout(() => void ask(), delay);
  }

  const forget = () => {
    receive = undefined;
    frame = 0;
  };

  async function ask(): Promise<void> {
    if (busy) return;
    busy = true;
    const item = (sent = queue[0]);
    let delay = CALM;
    try {
      const { player, generation } = page;
      const question: CityRequest = { player, generation, stream, frame, ...item };
      const response = await fetch('/api/city', {
        method: 'POST',
        headers: { 'Content-Type': 'application/json' },
        body: JSON.stringify(question),
        signal: AbortSignal.timeout(item || !frame ? PATIENCE : POLL_PATIENCE),
      });
      const answer: Answer = await response.json();
      if (isStopping(response, answer)) throw new Error('The server stops');
      // Whatever the answer says, it ends the item.
      if (item) queue.shift();
      delay = take(answer, response.ok, !!item);
    } catch {
      delay = BROKEN;
      forget();
      if (item && !('command' in item) && queue[0] === item) queue.shift();
      if (last) page.show({ ...last, offline: true });
      page.say('Connexion interrompue. Nouvelle tentative…');
    } finally {
      busy = false;
      sent = undefined;
      page.rested();
      schedule(queue.length && delay !== BROKEN ? 0 : delay);
    }
  }

  /** Reads an answer and says when to ask next. One without a city counts as a broken line. */
  function take(answer: Answer, ok: boolean, ordered: boolean): number {
    const seq = answer.varrowFrame?.seq;
    let snapshot: PhoneSnapshot | undefined = answer;
    if (seq) {
      if (seq === 1 || !receive) receive = varrowReceiver(forget);
      snapshot = receive(answer);
      if (!receive || !snapshot) return AGAIN;
      frame = seq;
    } else forget();

    if (!ok || snapshot.error) {
      page.say(snapshot.error || 'Action refusée');
      refusedAt = Date.now();
      if (!ordered) page.refresh();
      return CALM;
    }
    page.askForClaim(!!snapshot.claimRequired);
    if (snapshot.claimRequired) {
      page.say('');
      return CALM;
    }
    if (!snapshot.me) {
      if (!snapshot.waiting || !snapshot.recovering) throw new Error('No city');
      page.say('Préparation de ta cité…');
      return PREPARING;
    }
    accept(snapshot, ordered);
    return pace(snapshot);
  }

  function accept(snapshot: PhoneSnapshot, ordered: boolean): void {
    const before = last;
    last = snapshot;
    if (before) {
      if (hasRisen(before.me.buildings, snapshot.me.buildings)) page.completed('build');
      if (hasRisen(before.me.research, snapshot.me.research)) page.completed('research');
    }
    if (!isWithin(REFUSAL, refusedAt, Date.now())) page.say(condition(snapshot));
    page.show({ ...snapshot, offline: snapshot.recovering || snapshot.offline });
    if (ordered || !before || (before.recovering && !snapshot.recovering)) page.refresh();
  }

  return {
    send(item) {
      // Steering comes many times a second: only the newest counts, unless it is on its way.
      const newest = queue.at(-1);
      if (newest && newest !== sent && isMove(item) && isMove(newest)) queue.pop();
      queue.push(item);
      schedule(0);
    },
    look: () => schedule(0),
    get busy() {
      return busy;
    },
    get waits() {
      return queue.length > 0;
    },
    get last() {
      return last;
    },
  };
}

function condition({ saveError, recovering }: PhoneSnapshot): string {
  if (saveError) return 'Sauvegarde serveur indisponible';
  return recovering ? 'Mise à jour de la cité…' : '';
}

const isMove = (item: Item): boolean => 'command' in item && item.command.type === 'move';

const hasRisen = (before: Record<string, number>, now: Record<string, number>): boolean =>
  Object.keys(now).some((id) => now[id]! > (before[id] ?? 0));

function pace({ battles, storm, marches, recovering, me }: PhoneSnapshot): number {
  const match = me?.breach?.live ?? me?.arena?.live ?? me?.spire?.run?.live ?? me?.freight?.fight;
  if (battles.length || storm?.phase === 'play' || match) return BATTLE;
  return marches.length || recovering ? MARCH : CALM;
}

/** 32 hexadecimal digits from the strong source. */
export const randomId = (): string =>
  Array.from(crypto.getRandomValues(new Uint8Array(16)), (byte) => byte.toString(16).padStart(2, '0')).join('');
