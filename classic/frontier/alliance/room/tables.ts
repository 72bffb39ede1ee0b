/** Posts kept per room, rows per page, code points per text. */
export const ROOM_LIMIT = 48;
export const PAGE_SIZE = 8;
export const NOTE_LIMIT = 160;
/** UTF-16 units a text may have before it is cleaned. */
export const RAW_NOTE_LIMIT = 320;
export const ROOMS = 10;
export const MEMBERS = 8;

/** Plans share the room with the calls, but nobody answers them and they order nothing. */
export const plans = ['hold', 'advance', 'meet'] as const;
export const kinds = ['note', 'guard', 'rally', 'capture', 'aid', 'city', ...plans] as const;
/** Calls that the alliance's computer members answer. */
export const calls = ['guard', 'rally', 'capture', 'aid', 'city'] as const;
export const actions = ['pin', 'remove', 'mute', 'unmute', 'close', 'join', 'retry'] as const;
export const replies = ['helped', 'guard', 'rally', 'capture', 'busy', 'human', 'queued', 'city'] as const;

/** Times in seconds of play. */
export const POST_LIFE = 300;
export const POST_PAUSE = 2;
export const PLEDGE_PAUSE = 1;
export const THINK = 2;
export const RETRY = 20;
export const QUEUE = 1;
export const MUTE = 300;
export const SUBSCRIPTION = 90;

export const isPlan = (kind: string): boolean => (plans as readonly string[]).includes(kind);
