/** A card search kept failing, so the import has no result. The message is meant for the user. */
export class ImportLookupError extends Error {
  override readonly name = 'ImportLookupError';

  constructor(cause: unknown) {
    super(
      'The cards could not be looked up, so nothing was imported. Check your connection and try again.',
      { cause },
    );
  }
}
