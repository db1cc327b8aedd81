import { inject, InjectionToken } from '@angular/core';
import { Environment, FirebaseAppService } from '#core';

export interface MessagingClient {
  getToken(options: {
    serviceWorkerRegistration: ServiceWorkerRegistration;
    vapidKey: string;
  }): Promise<string>;
  deleteToken(): Promise<unknown>;
}

export interface MessagingLibrary {
  isSupported(): Promise<boolean>;
  createClient(): Promise<MessagingClient>;
}

/** Firebase's messaging. A build without its four settings never loads it. */
export const MESSAGING_LIBRARY = new InjectionToken<MessagingLibrary>('MESSAGING_LIBRARY', {
  factory: () => {
    const firebase = inject(FirebaseAppService);
    const { apiKey, appId, messagingSenderId, projectId } = Environment.firebase;
    const isSetUp = !!(apiKey && appId && messagingSenderId && projectId);
    return {
      isSupported: async () => isSetUp && (await import('firebase/messaging')).isSupported(),
      async createClient() {
        const library = await import('firebase/messaging');
        const messaging = library.getMessaging(await firebase.getApp());
        /* eslint-disable @typescript-eslint/no-deprecated -- Their successors give installation ids, but the back end sends to tokens. */
        return {
          getToken: (options) => library.getToken(messaging, options),
          deleteToken: () => library.deleteToken(messaging),
        };
        /* eslint-enable @typescript-eslint/no-deprecated */
      },
    };
  },
});
