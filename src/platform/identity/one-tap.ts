import { InjectionToken } from '@angular/core';

export interface OneTapApi {
  initialize(options: { client_id: string; callback(result: { credential: string }): void }): void;
  /** The listener hears of each change in the prompt's state. */
  prompt(listener: (moment: { isDisplayed?(): boolean }) => void): void;
  cancel(): void;
}

interface OneTapGlobals {
  google?: { accounts?: { id?: OneTapApi } };
}

/** Finds the interface that the one-tap sign-in script leaves on the page once it has run. */
export const ONE_TAP = new InjectionToken<() => OneTapApi | undefined>('ONE_TAP', {
  factory: () => () => (globalThis as OneTapGlobals).google?.accounts?.id,
});
