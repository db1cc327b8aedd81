/*
 * Checks when the feedback entry is offered and which provider receives a request. The service is
 * created before each test because its constructor registers the entry with the menu service; a
 * footer read earlier would lack it.
 */
import { TestBed } from '@angular/core/testing';
import { firstValueFrom, type Observable } from 'rxjs';
import { MenuService } from '#shell/menu';
import { AccessService } from '#core';
import { provideTestCore } from '#core/testing';
import { FeedbackService } from './feedback-service';

describe('FeedbackService', () => {
  const provider = (visible = false) => ({ show: vi.fn(), hide: vi.fn(), visible: () => visible });
  let service: FeedbackService;

  beforeEach(() => {
    TestBed.configureTestingModule({ providers: [provideTestCore()] });
    service = TestBed.inject(FeedbackService);
  });

  it('shows its entry while the rule allows it and somebody will answer', async () => {
    const [item] = await firstValueFrom(TestBed.inject(MenuService).menuItemsFooter$);
    // Subscribes anew at each call, so a change of the plain field showIfAllowed is seen too.
    const isShown = () => firstValueFrom(item!.when as Observable<boolean>);
    expect(await isShown()).toBe(true);
    service.showIfAllowed = false;
    expect(await isShown()).toBe(false);
    service.registerFeedbackProvider(provider());
    expect(await isShown()).toBe(true);
    TestBed.inject(AccessService).override(AccessService.actions.general.SEND_FEEDBACK, false);
    expect(await isShown()).toBe(false);
  });

  it('turns to the first provider that is still registered', async () => {
    const [first, second] = [provider(), provider(true)];
    const registration = service.registerFeedbackProvider(first);
    service.registerFeedbackProvider(second);
    // This registration is a duplicate, so undoing it leaves the first in place: "Hello" still
    // goes there, and only the next call reaches the second provider, with {} as the default
    // options.
    service.registerFeedbackProvider(first).unsubscribe();
    await service.show({ message: 'Hello' });
    registration.unsubscribe();
    await service.show();
    expect([first.show.mock.calls, second.show.mock.calls]).toEqual([
      [[{ message: 'Hello' }]],
      [[{}]],
    ]);
    expect(service.visible()).toBe(true);
  });
});
