import { compareRefIds, listify } from '#cards/core/pure';
import { type Nil, ObjectDigest } from '#util';
import type { BinderLike } from '../records';

/**
 * The fingerprint of a binder's entries, image, tags and type. The back end computes the same to
 * check a patch, so no detail here can change.
 */
export async function binderChecksum(binder: BinderLike | Nil): Promise<string> {
  if (!binder) return '00000000';
  const content = {
    cards: listify(binder.cards).sort(compareRefIds),
    featuredCard: binder.featuredCard ?? {},
    tags: (binder.tags ?? []).toSorted(),
    type: (binder.type ?? '').trim().toLowerCase(),
  };
  return ObjectDigest.digest(content, { depth: 20 });
}
