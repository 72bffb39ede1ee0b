/** The land that a commander has set out for. The device keeps only that; the way there is found anew each time. */
import type { PlayerSnapshot, Territory } from '../../snapshot.ts';
import { upcoming } from '../dispatch/targets.ts';
import type { MapChoices } from '../choices.ts';
import { campaignPath, tooMany } from '../../ground/campaign-route.ts';

/** A world, a player and an alliance have an objective of their own. */
const campaignKey = ({ player, social }: PlayerSnapshot): string =>
  `varrow.campaign.${player.world}.${player.id}.${social.alliance?.id ?? ''}`;

/** Reads the objective, or sets it to `goal`; 0 ends it. */
export function plan(c: MapChoices, s: PlayerSnapshot, goal?: number): void {
  const key = campaignKey(s);
  const wanted = goal === undefined ? read(key, c) : write(key, goal);
  const { alliance, territories } = s.social;
  c.campaignKey = key;
  c.objective = alliance && territories?.[wanted - 1] ? wanted : 0;
  c.path = c.objective ? campaignPath(s, c.objective) : [];
  const next = conquest(c, s);
  c.recommended = next?.available ? next.id : null;
}

/** The land that "Conquérir" leads to: the campaign's next step if the player can take it, or else the best one. */
export function conquest({ path }: MapChoices, s: PlayerSnapshot): Territory | undefined {
  const step = s.social.territories?.[(path?.[0] ?? 0) - 1];
  return step && !tooMany(s.world, step) ? step : upcoming(s);
}

function read(key: string, c: MapChoices): number {
  try {
    return Number(localStorage.getItem(key)) || 0;
  } catch {
    return (c.campaignKey === key && c.objective) || 0;
  }
}

function write(key: string, goal: number): number {
  try {
    if (goal) localStorage.setItem(key, String(goal));
    else localStorage.removeItem(key);
  } catch {
    // Without storage the objective lasts as long as the page.
  }
  return goal;
}
