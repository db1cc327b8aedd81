/** A form that doesn't fit into the URL of the back end's form bridge. */
export class FormTooLongError extends Error {
  override readonly name = 'FormTooLongError';

  constructor() {
    super('Maximum request size exceeded.');
  }
}
