/** Plays the campaigns that it is handed, each one whole and by itself. */
import { setExpansion } from '../../classic/frontier/territory/expansion/rules.ts';
import type { Rivalry } from '../settings.ts';
import { pack, unpack } from '../store/packing.ts';
import {
  advance,
  ask,
  copy,
  deal,
  decide,
  enter,
  isDue,
  leave,
  nextTurn,
  order,
  publish,
  receive,
  stored,
  wake,
  type Campaign,
} from './campaign.ts';
import type { FromThread, ToThread } from './thread-messages.ts';

const WENT_BACK = {
  fr: 'La dernière sauvegarde est illisible. La campagne reprend à la précédente.',
  en: 'The latest save cannot be read. The campaign goes on from the one before.',
};

/** A turn that is this late comes before any answer, ms. */
const LATE = 100;

/** `say` answers the main thread, and `now` is a clock in milliseconds that only runs forward. */
export function playCampaigns(say: (message: FromThread) => void, now: () => number, rivalry: Rivalry = {}) {
  const campaigns = new Map<string, Campaign>();
  /** The campaign of each connection. */
  const places = new Map<number, Campaign>();
  /** What was said to cities that stand still. */
  const unheard = new Map<Campaign, Exclude<ToThread, { type: 'wake' }>[]>();
  /** When the last turn was asked for. */
  let turned = now();

  function hear(message: ToThread): void {
    if (message.type === 'wake') return wakeUp(message);
    const campaign = 'campaign' in message ? campaigns.get(message.campaign) : places.get(message.visitor);
    // A fallen campaign may still be spoken to.
    if (!campaign) return;
    if (message.type === 'enter') places.set(message.visitor, campaign);
    const waiting = message.type !== 'decide' && unheard.get(campaign);
    if (waiting) waiting.push(message);
    else guarded(campaign, () => obey(campaign, message));
  }

  /** Goes on from the newest copy that loads. */
  function wakeUp({ campaign: id, copies, seed, city, wentBack }: ToThread & { type: 'wake' }): void {
    let error = '';
    for (const packed of copies.length ? copies : [null]) {
      try {
        const campaign = wake(id, packed && unpack(packed), seed, now(), Date.now(), city);
        campaigns.set(id, campaign);
        if (!city) choosePace(campaign);
        if (error || wentBack) campaign.notice = WENT_BACK;
        if (!error) return;
        return say({ type: 'faulty', campaign: id, error });
      } catch (failure) {
        error ||= describe(failure);
      }
    }
    say({ type: 'fallen', campaign: id, error, loading: true });
  }

  function choosePace({ world }: Campaign): void {
    if (rivalry.mode) world.rivalMode = rivalry.mode;
    if (rivalry.expansion) setExpansion(world, rivalry.expansion);
  }

  function obey(campaign: Campaign, message: Exclude<ToThread, { type: 'wake' }>): void {
    switch (message.type) {
      case 'enter': {
        const { visitor: id, seat, name, paced } = message;
        if (enter(campaign, { id, seat, paced }, name, now())) break;
        places.delete(id);
        return say({ type: 'full', visitor: id });
      }
      case 'order': {
        const visitor = visitorOf(campaign, message.visitor);
        order(campaign, visitor.seat, message.raw, now(), message.id);
        if (!visitor.paced) ask(campaign, visitor, !!message.whole);
        break;
      }
      case 'ask':
        ask(campaign, visitorOf(campaign, message.visitor), message.whole);
        break;
      case 'rest':
        visitorOf(campaign, message.visitor).resting = message.on;
        break;
      case 'leave':
        places.delete(message.visitor);
        return leave(campaign, message.visitor);
      case 'receive':
        return receive(campaign, message.delivery, now());
      case 'deal':
        return answer(campaign, message);
      case 'decide':
        decide(campaign, message.done);
        return catchUp(campaign);
      case 'sleep':
        store(campaign, true);
        campaigns.delete(campaign.id);
        return;
      case 'stored':
        return stored(campaign, message.ok, now());
    }
    // When there is more to hear than to play, the next turn brings the answer: else no clock would run. The same when
    // the campaign's own turn is late, for that one stores first what the answer tells.
    if (now() - turned < LATE && now() - nextTurn(campaign) < LATE) show(campaign);
  }

  /** Does what an order of the main front wants. Until that order is decided nobody else is heard. */
  function answer(campaign: Campaign, { visitor, wish, delivery }: ToThread & { type: 'deal' }): void {
    const made = deal(campaign, wish, delivery, now(), Date.now());
    if ('refused' in made) return say({ type: 'dealt', visitor, dealt: made });
    unheard.set(campaign, []);
    const { text, ...dealt } = made;
    say({ type: 'dealt', visitor, dealt: { ...dealt, world: pack(text) } });
  }

  /** Hears what was said meanwhile; one of it may be the next deal. */
  function catchUp(campaign: Campaign): void {
    const messages = unheard.get(campaign) ?? [];
    unheard.delete(campaign);
    while (messages.length && campaigns.has(campaign.id)) {
      obey(campaign, messages.shift()!);
      const waiting = unheard.get(campaign);
      if (waiting) return void waiting.push(...messages);
    }
  }

  const visitorOf = (campaign: Campaign, visitor: number) => campaign.visitors.find(({ id }) => id === visitor)!;

  const show = (campaign: Campaign) =>
    publish(campaign, now(), (visitor, frame, asked) => say({ type: 'frame', visitor, frame, asked }));

  function store(campaign: Campaign, last: boolean, wait = 0): void {
    const made = copy(campaign, now(), Date.now(), last, wait);
    if (made) say({ type: 'copy', campaign: campaign.id, ...made, last });
  }

  /** An error in the rules leaves a world half changed: it is given up, and the next one to come finds the stored copy. */
  function guarded(campaign: Campaign, work: () => void): void {
    try {
      work();
    } catch (error) {
      campaigns.delete(campaign.id);
      unheard.delete(campaign);
      for (const { id } of campaign.visitors) places.delete(id);
      say({ type: 'fallen', campaign: campaign.id, error: describe(error), loading: false });
    }
  }

  const describe = (error: unknown) => (error instanceof Error && error.stack) || String(error);

  /**
   * Gives a turn to the campaign that has to be stored, or else to the most patient one; or answers how long all of them
   * can wait, in milliseconds.
   */
  function takeTurn(): number {
    turned = now();
    let next: Campaign | undefined;
    let due: Campaign | undefined;
    for (const campaign of campaigns.values()) {
      if (!next || nextTurn(campaign) < nextTurn(next)) next = campaign;
      if (isDue(campaign, turned) && (!due || campaign.saveBy < due.saveBy)) due = campaign;
    }
    const late = next ? turned - nextTurn(next) : -Infinity;
    if (late < 0 && !due) return -late;
    play(due ?? next!, Math.max(0, late));
    return 0;
  }

  /** The next turn will be as late as this one. What cannot wait for it is stored before anybody is told of it. */
  function play(campaign: Campaign, late: number): void {
    guarded(campaign, () => {
      const wait = nextTurn(campaign) - campaign.advanced + late;
      advance(campaign, now(), Date.now());
      store(campaign, false, wait);
      show(campaign);
    });
  }

  return { hear, takeTurn };
}
