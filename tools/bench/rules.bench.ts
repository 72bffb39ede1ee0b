/*
 * Measures the processor time of the game's rules and of the snapshots and frames made from them,
 * then the compressed size of the frames. The first figure steps a board of its own; the rest
 * share a second board, which is stepped only for the sizes at the end. Frames are written from
 * books that carry over from one publication to the next.
 */
import { view, wall } from '../../classic/frontier/engine/snapshots.ts';
import { tick } from '../../classic/frontier/engine/world-step.ts';
import { emptyWall, noteSeat, noteWall, writeFrame } from '../../host/campaigns/frame-writer.ts';
import { fullBoard } from './board.ts';
import { packedSizes } from './compression.ts';
import { median, processorTime, type Figure } from './figure.ts';

/** Rules and wire, on a full board in mid-season with armies on the move. */
export async function* figures(): AsyncGenerator<Figure> {
  // Stepping changes the board in place, so the snapshots below are taken from another one.
  const moving = fullBoard();
  const step = processorTime(() => tick(moving, 0.05), 400);
  yield { name: `one step of 0.05 s, ${fullBoard().marches.length} detachments out`, value: step, unit: 'ms', most: 1 };

  const w = fullBoard();
  const snapshots = () => {
    // What is common to the seats is built once and handed to each view.
    const shared = wall(w);
    for (const { id } of w.players) view(w, id, shared);
  };
  yield {
    name: 'public snapshot and eight seat snapshots',
    value: processorTime(snapshots, 100),
    unit: 'ms',
    most: 12,
  };

  const books = w.players.map(() => new Map());
  const common = emptyWall();
  let publication = 0;
  const texts = () => {
    // Each run is a new publication, and its frames are written against the one before: run 5
    // passes 5 and 4.
    const at = ++publication;
    const snapshot = wall(w);
    noteWall(common, { ...snapshot }, at);
    w.players.forEach(({ id }, i) => {
      noteSeat(books[i]!, view(w, id, snapshot).me!, at);
      writeFrame(common, books[i]!, at, at - 1);
    });
  };
  yield { name: 'the same with the text of eight frames', value: processorTime(texts, 100), unit: 'ms' };

  const shared = emptyWall();
  const own = new Map();
  // The order matters, since the books grow with each pass. The first frame starts from
  // publication 0 and is the whole one; the 39 after it hold what changed in a step of 0.65 s.
  const frames = Array.from({ length: 40 }, (_, i) => {
    const snapshot = wall(w);
    noteWall(shared, { ...snapshot }, i + 1);
    noteSeat(own, view(w, w.players[0]!.id, snapshot).me!, i + 1);
    tick(w, 0.65);
    return writeFrame(shared, own, i + 1, i);
  });
  const [whole, ...deltas] = await packedSizes(frames);
  yield { name: 'whole frame, compressed', value: whole! / 1024, unit: 'KB' };
  yield { name: 'one delta frame while armies march, compressed', value: median(deltas) / 1024, unit: 'KB', most: 3 };
}
