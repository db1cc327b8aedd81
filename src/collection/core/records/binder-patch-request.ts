import type { BinderDiff } from '#decks/core/pure';

/** The body of a save that sends only what changed. */
export interface BinderPatchRequest {
  id: string;
  /** The diff that turns the back end's copy into the device's. */
  diff: BinderDiff;
  /** The checksum of the device's copy. The back end refuses a patch that leads to another. */
  checksum: string;
  diffVersion: 1;
}
