/** The failure of every dialog that the user cancels. */
export class ActionCancelledError extends Error {
  override readonly name = 'ActionCancelledError';

  constructor() {
    super('Action cancelled.');
  }
}

/** A failure handler that swallows a cancelled dialog and rethrows anything else. */
export function ignoreCancel(error: unknown): undefined {
  if (!(error instanceof ActionCancelledError)) throw error;
}
