import type { CardLike, Finish } from '#cards/core/pure';

/** The finish that an entry names, in its details or by the legacy flag. */
export function ownFinishOf({ details, foil, name }: CardLike): Finish | undefined {
  // On a card record, `foil` only says that the printing exists in foil.
  return details?.finish ?? (foil && !name ? 'foil' : undefined);
}
