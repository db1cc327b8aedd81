import { InjectionToken } from '@angular/core';
import { BehaviorSubject, ReplaySubject } from 'rxjs';

/** The browser's offer to install the application, or instructions of ours in its place. */
export interface InstallPrompt {
  prompt(): Promise<unknown>;
  /** Only the browser's own offer learns what the user chose. */
  userChoice?: Promise<{ outcome: 'accepted' | 'dismissed' }>;
}

/** What the browser has said about installing, kept for those who ask later. */
export class InstallEvents {
  readonly prompts = new ReplaySubject<InstallPrompt>(1);
  readonly installed = new BehaviorSubject(false);

  constructor(page: EventTarget) {
    page.addEventListener('beforeinstallprompt', (event) => {
      event.preventDefault();
      this.prompts.next(event as Event & InstallPrompt);
    });
    page.addEventListener('appinstalled', () => this.installed.next(true));
  }
}

let captured: InstallEvents | undefined;

/** For the main entry to call first: the browser may make its offer before any service exists. */
export function capturePwaInstallPrompt(): InstallEvents {
  return (captured ??= new InstallEvents(window));
}

export const INSTALL_EVENTS = new InjectionToken<InstallEvents>('INSTALL_EVENTS', {
  factory: capturePwaInstallPrompt,
});
