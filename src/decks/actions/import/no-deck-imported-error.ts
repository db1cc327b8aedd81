/** The import modal was closed after a try that found no card. The user has been told. */
export class NoDeckImportedError extends Error {
  override readonly name = 'NoDeckImportedError';

  constructor() {
    super('No deck was imported.');
  }
}

/** A failure handler for callers of `importDecklist` that have nothing to add to its alert. */
export function ignoreFailedImport(error: unknown): undefined {
  if (!(error instanceof NoDeckImportedError)) throw error;
}
