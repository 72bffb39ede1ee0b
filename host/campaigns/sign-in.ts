/** A classic city's private code is its only key: 256 random bits, so a plain digest of it may stand in the store. */
import { createHash } from 'node:crypto';
import { neighbourhood } from '../address.ts';
import { allowances } from '../allowance.ts';
import type { Log } from '../store/database.ts';
import type { Seat, Store } from '../store/store.ts';

/** The first message of a connection. */
interface Profile {
  name: string;
  /** 64 lowercase hexadecimal digits. */
  key: string;
  /** The page made the code itself. It goes on saying so, so this means "may be new". */
  create: boolean;
  /** The campaign that the page's address names: friends who open the same one meet there. Counts for a new seat only. */
  campaign?: string;
}

export type Answer =
  | {
      seat: Seat;
      name: string;
      /** Of a new seat: gives it up, so that the next try finds another campaign. */
      giveUp?: () => void;
    }
  /** A refusal for good, or null: too many tries from this address, and a later one may pass. */
  | { seat: null; refusal: string | null };

const UNKNOWN =
  'Ce code privé n’ouvre aucune cité. Vérifie-le, ou génère un nouveau code. / This private code opens no city. Check it, or generate a new one.';
const INVALID = 'Profil invalide. Reviens à la page de connexion. / Invalid profile. Go back to the sign-in page.';

const NO_PLACE =
  'Cette campagne est complète ou ne s’ouvre pas. Quitte-la : ton code t’en ouvre une autre. / This campaign is full or does not open. Leave it: your code opens another one.';
const FULL =
  'Le serveur ne peut enregistrer aucune nouvelle cité en ce moment. Réessaie plus tard. / The server cannot store a new city at the moment. Try again later.';

/** A school or a phone network shares one address, so many honest players must fit in. */
const MISTAKES = { most: 60, perSecond: 0.5 };
const NEW_CITIES = { most: 100, perSecond: 0.1 };

function readProfile(raw: unknown): Profile | null {
  if (typeof raw !== 'object' || raw === null) return null;
  const { name, key, create, campaign } = raw as Partial<Record<keyof Profile, unknown>>;
  if (typeof name !== 'string' || typeof key !== 'string' || !/^[0-9a-f]{64}$/.test(key)) return null;
  if (campaign !== undefined && typeof campaign !== 'string') return null;
  return { name, key, create: create === true, campaign };
}

export function signIn(store: Store, log: Log): (raw: unknown, address: string) => Answer {
  const mistakes = allowances(MISTAKES);
  const newCities = allowances(NEW_CITIES);
  /** A right code always opens: nobody guesses 256 bits, and others may share the address of whoever tries. */
  const mistaken = (address: string, refusal: string): Answer => ({
    seat: null,
    refusal: mistakes(address).spend() ? refusal : null,
  });
  return (raw, address) => {
    const profile = readProfile(raw);
    if (!profile) return mistaken(address, INVALID);
    const digest = createHash('sha256').update(profile.key).digest();
    const known = store.seatOf(digest);
    if (known) return { seat: known, name: profile.name };
    if (!profile.create) return mistaken(address, UNKNOWN);
    if (!newCities(neighbourhood(address)).spend()) return { seat: null, refusal: null };
    let seat: Seat | null;
    try {
      seat = store.addSeat(digest, profile.campaign);
    } catch (error) {
      log.error({ error: String(error) }, 'no new city can be stored');
      return { seat: null, refusal: FULL };
    }
    if (!seat) return { seat: null, refusal: NO_PLACE };
    const { id } = seat;
    const giveUp = () => {
      try {
        store.removeSeat(id);
      } catch (error) {
        log.error({ seat: id, error: String(error) }, 'seat of a campaign that does not load not taken back');
      }
    };
    return { seat, name: profile.name, giveUp };
  };
}
