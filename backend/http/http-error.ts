/** A refusal: its status and message go to the client. Any other error is answered with 500. */
export class HttpError extends Error {
  constructor(
    readonly statusCode: number,
    message: string,
  ) {
    super(message);
  }
}
