/**
 * The refusal of a dialog that is open already, as after a double tap on its button. The first tap
 * is being served, so the error handler of releases passes over it.
 */
export class AlreadyOpenError extends Error {
  override readonly name = 'AlreadyOpenError';
}
