/** Writing a post: what it can be about, and when it may leave. */
import { inEnglish, spelled } from '../../../../shared/typography.ts';
import { alliance, coords, friendly, player, until } from '../../phone/kit/board.ts';
import { button, panel, tiny } from '../../phone/kit/markup.ts';
import { control } from '../../phone/kit/orders.ts';
import type { Phone } from '../../phone/kit/phone.ts';
import { esc, t } from '../../phone/kit/text.ts';
import { isSending } from './panel.ts';
import type { PostKind } from './rules.ts';
import { isPlan, NOTE_LIMIT, plans, POST_LIFE } from './tables.ts';
import { kindLabel, kindName } from './words-screens.ts';

/**
 * One choice in the composer. The key tells it apart from the others and is what the phone
 * remembers; kind, tile and ref go into the order that send builds, and text is the finished
 * button label.
 */
interface Option {
  key: string;
  kind: PostKind;
  /**
   * Null only for a note written without a chosen sector.
   */
  tile: number | null;
  /**
   * Names the war, rally or aid task the call is about. Kinds that need no such link leave it out.
   */
  ref?: string;
  text: string;
}

/** Milliseconds for which a post waits for its answer. */
const PATIENCE = 3500;

/** How many characters a reader would count. */
const length = (text: string): number => Array.from(text).length;

/** The sector belongs to the alliance already. */
export const isTaken = (phone: Phone, tile: number): boolean =>
  friendly(phone, player(phone, phone.v.tiles[tile]?.owner));

function taskName(key: string): string {
  if (key === 'heal') return t('Soins', 'Healing');
  // Any key other than heal and study is labelled construction, so a new sort of aid would need
  // its own case here.
  return key === 'study' ? t('Recherche', 'Research') : t('Chantier', 'Construction');
}

/** What the post may be: only what concerns the chosen sector, when there is one. */
export function options(phone: Phone): Option[] {
  const { m, v } = phone;
  const { tile } = phone.chosen.room;
  // The kind serves as the key, which works because each plain kind is offered at most once.
  const plain = (kind: PostKind, at: number | null): Option => ({ key: kind, kind, tile: at, text: kindLabel(kind) });
  // Several wars or rallies can be listed together, so the caller passes a key made from a letter
  // and the id. War 7 and rally 7 become w7 and r7 and cannot be confused.
  const placed = (kind: PostKind, key: string, ref: string, at: number): Option => ({
    key,
    kind,
    tile: at,
    ref,
    text: `${kindName(kind)} · ${coords(phone, at)}`,
  });
  // With no sector chosen everything passes; with one, only what lies on that sector.
  const here = (at: number) => tile === null || tile === at;
  const home = here(m.home);
  // The note is offered in any case, so the list is never empty. Plans and capture need a chosen
  // sector, and an aid task drops out once it has received its limit of help.
  return [
    plain('note', tile),
    ...(tile === null ? [] : plans)
      .filter((kind) => kind !== 'advance' || !isTaken(phone, tile!))
      .map((kind) => plain(kind, tile)),
    ...(home ? [plain('guard', m.home)] : []),
    ...(tile !== null && m.targets.includes(tile) ? [plain('capture', tile)] : []),
    ...v.cities.wars
      .filter(({ attack, defense, tile: at }) => here(at) && [attack, defense].includes(m.alliance!))
      .map((war) => placed('city', `w${war.id}`, war.id, war.tile)),
    ...v.rallies
      .filter((rally) => rally.group && rally.phase === 'forming' && rally.alliance === m.alliance && here(rally.tile))
      .map((rally) => placed('rally', `r${rally.id}`, rally.id, rally.tile)),
    ...(home ? m.aid.own : [])
      .filter(({ received, limit }) => received < limit)
      .map(({ key, end }): Option => ({
        key: `j${key}`,
        kind: 'aid',
        tile: m.home,
        ref: key,
        text: `${taskName(key)} · ${until(phone, end)}`,
      })),
  ];
}

/**
 * Only the key is remembered and the option is looked up afresh. A rally that has left or a task
 * that has ended therefore gives undefined, which disables Send and brings up the expiry message.
 */
const chosen = (phone: Phone): Option | undefined => options(phone).find(({ key }) => key === phone.chosen.room.option);

/** Seconds of play until the seat may write again; empty when it may. */
export function spacing({ m, v }: Phone): boolean {
  // The room is read without a check, so call this only for a seat that has one.
  return m.room!.next > v.time;
}

function sendButton(phone: Phone, option: Option | undefined): string {
  const { draft } = phone.chosen.room;
  const sending = isSending(phone);
  const { muted, next } = phone.m.room!;
  const count = length(draft);
  // Words are required only for a note without a sector; a marker or a call says enough by itself.
  const empty = option?.kind === 'note' && option.tile === null && !draft.trim();
  const disabled = !option || count > NOTE_LIMIT || muted > 0 || spacing(phone) || sending || empty;
  // Empty parts are filtered out before joining, so no stray separators appear. The sector is
  // tested by type because 0 is a valid number that a truth test would drop.
  const text = [
    sending ? t('Envoi…', 'Sending…') : t('Envoyer', 'Send'),
    typeof option?.tile === 'number' ? coords(phone, option.tile) : '',
    spacing(phone) ? until(phone, next) : '',
  ];
  return control(phone, 'crSend', `${text.filter(Boolean).join(' · ')}\u3000<small>${count}/${NOTE_LIMIT}</small>`, {
    disabled,
  });
}

export function composer(phone: Phone): string {
  const { tile, draft, option: key } = phone.chosen.room;
  const { muted } = phone.m.room!;
  const option = chosen(phone);
  const prompt = t('Écris à ton alliance…', 'Write to your alliance…');
  // A function rather than a value, because coords may run only when a sector is chosen; the
  // markup calls it under that condition.
  const clear = () =>
    button('crClear', `${coords(phone, tile!)} · ${t('Retirer le repère', 'Remove marker')} ×`, { look: 'vr-wide' });
  // A choice that has expired falls back to the note, and so to the general help text.
  const help = isPlan(option?.kind ?? 'note')
    ? t(
        `Repère privé pendant ${POST_LIFE / 60} min. Remplace ton repère du même type et ses réponses. Aucune armée ne part automatiquement.`,
        `Private marker for ${POST_LIFE / 60} min. Replaces your previous marker of this type and its replies. No automatic dispatch.`,
      )
    : t(
        `Partage un repère depuis la carte. Les appels durent ${spelled(POST_LIFE / 60)} minutes au maximum. Les alliés IA peuvent répondre aux appels et engager leurs propres unités.`,
        `Share a marker from the map. Calls last up to ${inEnglish(POST_LIFE / 60)} minutes. AI allies may answer calls and commit their own units.`,
      );
  // The draft is escaped because it is written into the value attribute, where a quotation mark
  // would end the field early.
  return `<div class="cr-compose">${panel(`
    ${tiny(`${esc(alliance(phone, phone.m.alliance)?.name)} · ${t('Local et privé', 'Local and private')}`)}
    <input data-room-draft maxlength="${NOTE_LIMIT}" autocomplete="off" enterkeyhint="send" placeholder="${prompt}" aria-label="${prompt}" value="${esc(draft)}">
    <div class="vr-filters">${options(phone)
      .map((entry) => button('crKind', entry.text, { id: entry.key, pressed: entry.key === key }))
      .join('')}</div>
    ${tile === null ? '' : clear()}
    ${muted ? `<p class="vr-low">${t('Envoi suspendu', 'Muted')} · ${until(phone, muted)}</p>` : ''}
    ${option ? '' : `<p class="vr-low">${t('Cet appel a expiré. Choisis une autre action.', 'This call has expired. Pick another action.')}</p>`}
    ${sendButton(phone, option)}
    ${tiny(help)}
  `)}</div>`;
}

export function send(phone: Phone): void {
  const choice = phone.chosen.room;
  const option = chosen(phone);
  const { room, alliance: side } = phone.m;
  // Everything is looked up again at the moment of sending. An expired option, a missing room or
  // alliance, or a post still waiting for its answer stops it here.
  if (!option || !room || !side || isSending(phone)) return;
  const { kind, tile, ref = '' } = option;
  const text = choice.draft;
  // Set before the order leaves, so the waiting state is in place when phone.send runs. It keeps
  // the text and the previous post id, and its deadline uses performance.now, which is real time
  // and not the game's clock.
  choice.sending = { text, before: room.postId, until: performance.now() + PATIENCE };
  phone.send({ type: 'roomPost', alliance: side, season: phone.v.season, kind, tile, ref, text });
}
