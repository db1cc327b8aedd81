import { Service } from '@angular/core';
import { defer, fromEvent, map, merge, type Observable, of } from 'rxjs';

@Service()
export class ConnectionMonitor {
  /** Whether the browser is online: now, then at each change. */
  monitor(): Observable<boolean> {
    return merge(
      defer(() => of(navigator.onLine)),
      fromEvent(window, 'offline').pipe(map(() => false)),
      fromEvent(window, 'online').pipe(map(() => true)),
    );
  }
}
