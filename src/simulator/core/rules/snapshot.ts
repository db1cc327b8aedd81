import { Objects } from '#util';

const snapshots = /* @__PURE__ */ new WeakSet<object>();

/** Marks a record that nobody changes any more, so that `snapshotOf` needn't copy it. */
export function asSnapshot<T extends object>(record: T): T {
  snapshots.add(record);
  return record;
}

/** A deep copy that is safe to keep. A published state or a reduced deck is one already. */
export function snapshotOf<T extends object>(record: T): T {
  return snapshots.has(record) ? record : asSnapshot(Objects.clone(record));
}
