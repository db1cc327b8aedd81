import {
  type EnvironmentProviders,
  inject,
  Injector,
  provideAppInitializer,
  type Provider,
  type Type,
} from '@angular/core';
import { provideServiceWorker } from '@angular/service-worker';
import { from } from 'rxjs';
import { ACCOUNT_ENTRANCE, type AccountEntrance } from '#shell/menu';
import { FEEDBACK_OVERLAY } from '#navigation';
import { AppConstants, Environment } from '#core';
import { AppLinksService, FeedbackService } from '#shell/services';
import { OFFLINE_WORKER } from '#platform';
import { FOOTER_ACTIONS, type FooterActions } from '#ui';
import { LANDING_PAGE_SOURCE } from './default-landing-page-guard';
import { FirstPage } from './first-page';

type DeferredServices = typeof import('./deferred-services');

const hasSupportChat = !!Environment.SUPPORT_CHAT_ID;

/** Gives a function that loads one of the services which wait for the user's first call. */
function injectDeferred() {
  const injector = inject(Injector);
  return async <T>(pick: (services: DeferredServices) => Type<T>): Promise<T> =>
    injector.get(pick(await import('./deferred-services')));
}

function accountEntrance(): AccountEntrance {
  const load = injectDeferred();
  return {
    login: async () => (await load((s) => s.LoginController)).login({ mode: 'login' }),
    signup: async () => (await load((s) => s.SignupWizardService)).goToSignup(),
  };
}

function footerActions(): FooterActions {
  const load = injectDeferred();
  const showNewMessage = async () => (await load((s) => s.SupportChatService)).showNewMessage();
  return {
    showNewMessage: hasSupportChat ? showNewMessage : undefined,
    showVersionAlert: async (extras) =>
      (await load((s) => s.VersionService)).showVersionAlert(extras),
  };
}

/** Connects the host's services with the areas below them, and registers the service worker. */
export const ShellServicesModule: (Provider | EnvironmentProviders)[] = [
  { provide: LANDING_PAGE_SOURCE, useExisting: AppLinksService },
  { provide: FEEDBACK_OVERLAY, useExisting: FeedbackService },
  { provide: ACCOUNT_ENTRANCE, useFactory: accountEntrance },
  { provide: FOOTER_ACTIONS, useFactory: footerActions },
  provideAppInitializer(() => {
    const feedback = inject(FeedbackService);
    // Without the chat no provider will ever come, and the entry would lead nowhere.
    feedback.showIfAllowed = hasSupportChat;
    return feedback.init();
  }),
  provideServiceWorker('offline-worker.js', {
    enabled: Environment.production && !AppConstants.PLATFORM_HYBRID,
    scope: '/',
    // The worker at once fetches its copy of the whole application.
    registrationStrategy: () => from(inject(FirstPage).isCompleteOrSlow),
  }),
  // It has to be listening seconds before the service that offers updates is loaded.
  provideAppInitializer(() => void inject(OFFLINE_WORKER)),
];
