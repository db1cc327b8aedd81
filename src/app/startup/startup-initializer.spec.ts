/*
 * Creates the start-up component twice with stubbed services and checks that each service starts
 * once and in order, even when some fail or never finish. It then moves a fake clock to the moment
 * when the notification permission is requested. The two rows differ in the URL, which decides on
 * the chat, and in the number of logins, which decides on the delay.
 */
import { ErrorHandler, type Type } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { CardActionsService } from '#cards/components';
import { AuthService, PlatformService, TrackingService } from '#core';
import { NotificationService } from '#notifications';
import { AppUpdateService, BrowserService, InstallService } from '#shell/services';
import { ModalFactory } from '#platform';
import { OverlayFactory } from '#ui';
import { AnnouncementPromptService } from './announcements/announcement-prompt-service';
import { AppRateService } from './app-rate-service';
import { SignInWarning } from './sign-in-warning';
import { SizeWarning } from './size-warning';
import { StartupInitializer } from './startup-initializer';
import { StorageProtection } from './storage-protection';
import { StorageWarning } from './storage-warning';
import { SupportChatService } from './support-chat-service';

describe('StartupInitializer', () => {
  const href = location.href;

  afterEach(() => {
    history.replaceState(null, '', href);
    vi.useRealTimers();
  });

  // The text 'false' still counts as embedded, so the second row has no chat. Three logins are not
  // more than three and wait 30 seconds, while four wait only 5.
  it.each([
    ['/?embedded=', true, 3, 30_000],
    ['/?embedded=false', false, 4, 5000],
  ])(
    'at %s starts everything once, whatever fails or hangs (chat: %s)',
    async (url, hasChat, logins, permissionDelay) => {
      vi.useFakeTimers();
      history.replaceState(null, '', url);
      const [started, handleError] = [[] as string[], vi.fn()];
      const requestPermission = vi.fn();
      const service = (provide: Type<unknown>, name: string, outcome?: () => unknown) => {
        // The push returns the new length, which is never zero, so the outcome runs after the name
        // has been noted.
        const start = () => started.push(name) && outcome?.();
        // One stub carries all the method names by which the component starts its services, so the
        // same helper serves each of them.
        const starts = { init: start, ready: start, load: start, prompt: start, start };
        return { provide, useValue: { ...starts, requestPermission, getUser: () => ({ logins }) } };
      };
      TestBed.configureTestingModule({
        providers: [
          { provide: ErrorHandler, useValue: { handleError } },
          service(AuthService, 'auth', () => Promise.reject(new Error('auth'))),
          service(StorageWarning, 'storage'),
          service(SignInWarning, 'sign-in'),
          service(SizeWarning, 'size'),
          service(AppUpdateService, 'updates', () => Promise.reject(new Error('updates'))),
          service(BrowserService, 'browser', () => JSON.parse('{')),
          service(AppRateService, 'rating', () => new Promise(() => undefined)),
          service(TrackingService, 'tracking'),
          service(SupportChatService, 'chat'),
          service(InstallService, 'install'),
          service(NotificationService, 'notifications'),
          { provide: PlatformService, useValue: { isInstalled: () => false } },
          service(ModalFactory, 'modals'),
          service(OverlayFactory, 'overlays'),
          service(CardActionsService, 'menus'),
          service(StorageProtection, 'protection'),
          service(AnnouncementPromptService, 'announcements'),
        ],
      });
      TestBed.createComponent(StartupInitializer);
      // The second component finds hasStarted already set in the shared run object and returns
      // early, so no name appears twice below.
      TestBed.createComponent(StartupInitializer);
      await vi.advanceTimersByTimeAsync(0);
      // Sign-in comes first because the component waits for it, and its failure does not stop the
      // rest. The rating never settles, yet the steps after it run, since the loop does not await
      // them.
      expect(started.join(' ')).toBe(
        `auth storage sign-in size updates browser rating tracking ${hasChat ? 'chat ' : ''}install notifications modals overlays menus protection announcements`,
      );
      // One report each for the rejected sign-in, the rejected updates and the browser stub, which
      // throws instead of rejecting.
      expect(handleError).toHaveBeenCalledTimes(3);

      // One millisecond short of the delay, so this and the next step pin the exact moment.
      await vi.advanceTimersByTimeAsync(permissionDelay - 1);
      expect(requestPermission).not.toHaveBeenCalled();
      await vi.advanceTimersByTimeAsync(1);
      expect(requestPermission).toHaveBeenCalledOnce();
    },
  );
});
