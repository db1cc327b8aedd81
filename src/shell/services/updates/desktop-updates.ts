/*
 * Turns three named messages of the desktop bridge into shared streams.
 */
import { inject, Service } from '@angular/core';
import { defer, filter, type Observable, shareReplay } from 'rxjs';
import { DesktopBridgeService } from '#core';

/** What the desktop shell says about its own updates. */
@Service()
export class DesktopUpdates {
  private readonly bridge = inject(DesktopBridgeService);

  readonly available$ = this.channel('update-available');
  readonly progress$ = this.channel<{ percent: number }>('update-download-progress');
  readonly downloaded$ = this.channel('update-downloaded');

  private channel<T = unknown>(name: string): Observable<T> {
    // `defer` puts off listening until someone subscribes. Empty messages are dropped. A late
    // subscriber gets the last message at once, but when the last subscriber leaves, the bridge is
    // let go and that message is forgotten.
    return defer(() => this.bridge.on<T>(name)).pipe(
      filter(Boolean),
      shareReplay({ bufferSize: 1, refCount: true }),
    );
  }
}
