import { ErrorHandler, type Type } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { AuthService, TrackingService } from '#core';
import { AppUpdateService, BrowserService, InstallService } from '#shell/services';
import { ModalFactory } from '#platform';
import { AnnouncementPromptService } from './announcements/announcement-prompt-service';
import { AppRateService } from './app-rate-service';
import { StartupInitializer } from './startup-initializer';
import { SupportChatService } from './support-chat-service';

describe('StartupInitializer', () => {
  const href = location.href;

  afterEach(() => {
    history.replaceState(null, '', href);
    vi.useRealTimers();
  });

  it.each([
    ['/?embedded=', true],
    ['/?embedded=false', false],
  ])('at %s starts everything once, whatever fails or hangs (chat: %s)', async (url, hasChat) => {
    vi.useFakeTimers();
    history.replaceState(null, '', url);
    const [started, handleError] = [[] as string[], vi.fn()];
    const service = (provide: Type<unknown>, name: string, outcome?: () => unknown) => {
      const start = () => started.push(name) && outcome?.();
      return { provide, useValue: { init: start, ready: start, load: start, prompt: start } };
    };
    TestBed.configureTestingModule({
      providers: [
        { provide: ErrorHandler, useValue: { handleError } },
        service(AuthService, 'auth', () => Promise.reject(new Error('auth'))),
        service(AppUpdateService, 'updates', () => Promise.reject(new Error('updates'))),
        service(BrowserService, 'browser', () => JSON.parse('{')),
        service(AppRateService, 'rating', () => new Promise(() => undefined)),
        service(TrackingService, 'tracking'),
        service(SupportChatService, 'chat'),
        service(InstallService, 'install'),
        service(ModalFactory, 'modals'),
        service(AnnouncementPromptService, 'announcements'),
      ],
    });
    TestBed.createComponent(StartupInitializer);
    TestBed.createComponent(StartupInitializer);
    await vi.advanceTimersByTimeAsync(0);
    expect(started.join(' ')).toBe(
      `auth updates browser rating tracking ${hasChat ? 'chat ' : ''}install modals announcements`,
    );
    expect(handleError).toHaveBeenCalledTimes(3);
  });
});
