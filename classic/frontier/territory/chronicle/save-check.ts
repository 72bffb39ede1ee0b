/*
 * Checks a loaded world's chronicle and throws when it does not hold together. `check` handles the
 * list and the order of its books, and `soundBook` goes through one book: first sizes and list
 * types, then single entries, and at last a replay of the frames against the stored owners. A
 * world without a chronicle passes.
 */
import { isWhole } from '../../../../shared/input-checks.ts';
import type { World } from '../../ground/records.ts';
import { BOOK_LIMIT, FRAME_LIMIT, GROUP_LIMIT, LARGEST_BOARD } from './tables.ts';
import { type ChronicleBook, type ChronicleFrame, COLOR, NOBODY, state } from './rules.ts';

/** The chronicle's load check. */
export function check(w: World): void {
  const books = w.chronicle;
  if (books === undefined) return;
  // An exclusive upper bound that moves down with each book, so seasons must strictly fall from
  // the current one, as in 4, 3, 2. `sound` therefore depends on being called in list order.
  let newest = w.season + 1;
  const sound = (book: ChronicleBook) => {
    const ordered = isWhole(book?.season, 1, newest - 1);
    newest = book?.season;
    return ordered && soundBook(book);
  };
  if (!Array.isArray(books) || books.length > BOOK_LIMIT || !books.every(sound)) {
    throw new Error('Invalid world chronicle');
  }
}

function soundBook(book: ChronicleBook): boolean {
  const { size, duration, last, groups, cities, capital, frames, owners } = book;
  if (!isWhole(size, 1, LARGEST_BOARD) || !Number.isFinite(duration) || duration <= 0) return false;
  // A `last` of −1, a book that was never looked at, is refused.
  if (!isWhole(last, 0, Math.ceil(duration) + 1)) return false;
  const area = size ** 2;
  const isTile = (id: unknown) => isWhole(id, 0, area - 1);
  const lists = [groups, cities, frames, owners];
  if (!lists.every((list) => Array.isArray(list)) || groups.length > GROUP_LIMIT) return false;
  const isGroup = (group: unknown) => isWhole(group, 0, groups.length - 1);
  const isOwner = (group: unknown) => group === NOBODY || isGroup(group);

  // Frame times must strictly rise, and `soundFrame` carries the previous one along.
  let before = -1;
  const soundFrame = (frame: ChronicleFrame) => {
    if (!frame || !isWhole(frame.at, before + 1, last)) return false;
    before = frame.at;
    const { diff, scores, homes } = frame;
    return (
      Array.isArray(diff) &&
      diff.length % 2 === 0 &&
      diff.length <= 2 * area &&
      diff.every((value, i) => (i % 2 ? isOwner(value) : isTile(value))) &&
      Array.isArray(homes) &&
      homes.every(isTile) &&
      Array.isArray(scores) &&
      scores.every((row) => Array.isArray(row) && row.length === 2 && isGroup(row[0]) && Number.isSafeInteger(row[1]))
    );
  };
  // The replay comes last because `state` uses the diffs as indexes without checking them. If the
  // frames end with tile 3 in group 0, `owners[3]` must be 0.
  return (
    groups.every(
      (group) => typeof group?.key === 'string' && typeof group.name === 'string' && COLOR.test(group.color),
    ) &&
    cities.every(isTile) &&
    (capital === NOBODY || isTile(capital)) &&
    frames.length > 0 &&
    frames.length <= FRAME_LIMIT &&
    owners.length === area &&
    owners.every(isOwner) &&
    frames.every(soundFrame) &&
    state(book, frames.length).every((owner, id) => owner === owners[id])
  );
}
