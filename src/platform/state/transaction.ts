/** What a transaction needs of a store that changes inside it. */
export interface Participant {
  /** Gives a call that tells the watchers about the state as it is now. */
  announcement(): () => void;
}

/** One level per open transaction: the stores changed there, each with its way back. */
const levels: Map<Participant, () => void>[] = [];
const announcements: (() => void)[] = [];
let announcing = false;

/**
 * Runs `work` as one change: it reads its own writes, but each store that it changes emits once,
 * when the outermost transaction ends. If `work` throws, its changes are taken back.
 */
export function transaction<T>(work: () => T): T {
  const level = new Map<Participant, () => void>();
  levels.push(level);
  try {
    return work();
  } catch (error) {
    for (const undo of level.values()) undo();
    throw error;
  } finally {
    levels.pop();
    for (const [store, undo] of level) enlist(store, undo);
    announce();
  }
}

/** For stores: reports a change, which is announced at once unless a transaction is open. */
export function reportChange(store: Participant, undo: () => void): void {
  enlist(store, undo);
  announce();
}

function enlist(store: Participant, undo: () => void): void {
  const level = levels.at(-1);
  if (!level) announcements.push(store.announcement());
  else if (!level.has(store)) level.set(store, undo);
}

// A watcher's own update waits in line, so that every watcher sees the states in the same order.
function announce(): void {
  if (announcing || levels.length) return;
  announcing = true;
  try {
    for (let next = announcements.shift(); next; next = announcements.shift()) next();
  } finally {
    announcing = false;
  }
}
