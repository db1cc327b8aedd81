/*
 * Puts a common prefix before each message and passes it to the console, asking the options anew
 * at every write, so a changed switch counts from the next message on.
 */
import { inject, Service } from '@angular/core';
import { TourOptionsService } from './tour-options-service';

/** Writes to the console while the tour's options ask for logs. */
@Service()
export class TourLogger {
  private readonly options = inject(TourOptionsService);

  debug(message: string, extra: unknown = ''): void {
    this.write('log', message, extra);
  }

  info(message: string, extra: unknown = ''): void {
    // Shares the `log` channel with `debug`, so the console shows both at the same level.
    this.write('log', message, extra);
  }

  warn(message: string, extra: unknown = ''): void {
    this.write('warn', message, extra);
  }

  error(message: string, extra: unknown = ''): void {
    this.write('error', message, extra);
  }

  private write(channel: 'log' | 'warn' | 'error', message: string, extra: unknown): void {
    if (this.options.areLogsEnabled()) console[channel](`qv-common-tour: ${message}`, extra);
  }
}
