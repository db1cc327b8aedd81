/*
 * Applies a diff that a device sends to the stored copy of a binder, and saves the result only
 * when both sides agree on it. The stored copy is read for its owner, patched under a time limit,
 * checked for its entries, and hashed. The hash must equal the one in the request, and each
 * refusal is thrown before the save.
 */
import { type Binder, binderChecksum, type BinderPatchRequest } from '#collection/core/pure';
import { BinderPatch } from '#decks/core/pure';
import type { OwnedDocuments } from '../documents/owned-documents';
import { withinTime } from '../documents/within-time';
import { HttpError } from '../http/http-error';
import { checkEntries } from './check-entries';

const FIELDS = ['name', 'description', 'tags', 'type', 'featuredCard', 'inventoryEnabled'] as const;

/** Several times what the longest patches of devices take. */
const PATCH_MS = 2000;

/** Saves the patched binder only if it is the one that the device has. Else nothing changes. */
export async function patchBinder(
  binders: OwnedDocuments<Binder>,
  { userId, id }: { userId: string; id: string },
  request: BinderPatchRequest,
): Promise<Binder> {
  if (request.id !== id) throw new HttpError(400, 'The patch has another id than its address.');
  const stored = binders.readOwn(id, userId);
  if (!stored) throw new HttpError(404, 'There is no such binder.');

  // The 413 and 400 of checkEntries keep their status. Any other failure, such as a diff that
  // can't be applied, becomes a 409.
  const { patched, checksum } = await apply(stored, request).catch((error: unknown) => {
    if (error instanceof HttpError) throw error;
    throw new HttpError(409, 'The patch does not fit the stored binder.');
  });
  // Hashing is awaited, so another request may have saved this binder meanwhile. From this second
  // read to the save nothing is awaited, so no other request gets in between.
  const isStillCurrent = binders.readOwn(id, userId)?.version === stored.version;
  if (checksum !== request.checksum || !isStillCurrent) {
    throw new HttpError(409, 'The patched binder has another checksum.');
  }
  return binders.save(userId, patched);
}

/**
 * Being async turns what the patching or the check throws into a rejection, which the caller's
 * catch relies on.
 */
async function apply(stored: Binder, { diff }: BinderPatchRequest) {
  const patched = withinTime(PATCH_MS, () =>
    BinderPatch.patch(stored, [{ diff }], 0, 1, { patchDetails: FIELDS }),
  );
  checkEntries(patched);
  return { patched, checksum: await binderChecksum(patched) };
}
