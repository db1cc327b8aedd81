/*
 * Writes the errors it is given to the console.
 */
import type { ErrorHandler } from '@angular/core';

export class ConsoleErrorHandler implements ErrorHandler {
  handleError(error: unknown): void {
    console.error('Uncaught error:', error);
  }
}
