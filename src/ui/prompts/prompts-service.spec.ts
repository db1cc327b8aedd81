/*
 * Tests the prompts through fake overlays: each case presses buttons or dismisses a dialog itself
 * and checks what the calling code gets back. Fresh overlays and a fresh stream of router events
 * are made before each test and reach the services through the TestBed. A question stays pending
 * until its overlay is answered, so a test starts the call first, then fetches the top overlay and
 * acts on it. Cases that depend on delays switch to fake timers beforehand, and the shared cleanup
 * closes what is left and brings the real ones back.
 */
import { TestBed } from '@angular/core/testing';
import { NavigationEnd, Router } from '@angular/router';
import { Subject } from 'rxjs';
import { AuthService, User } from '#core';
import { provideTestCore, signIn, testUser } from '#core/testing';
import { FakeOverlays } from '../testing';
import {
  ActionCancelledError,
  ActionMenuService,
  type PromptOptions,
  PromptsService,
  RefresherHelper,
  UndoToastService,
} from '.';

describe('prompts', () => {
  let overlays: FakeOverlays;
  let prompts: PromptsService;
  let events: Subject<NavigationEnd>;

  beforeEach(() => {
    overlays = new FakeOverlays();
    events = new Subject();
    TestBed.configureTestingModule({
      providers: [
        provideTestCore(),
        overlays.provider,
        { provide: Router, useValue: { events, url: '/decks' } },
      ],
    });
    prompts = TestBed.inject(PromptsService);
  });
  afterEach(async () => {
    for (const overlay of overlays.created) await overlay.dismiss();
    vi.useRealTimers();
  });

  /** Answers the dialog of a call and gives the call's outcome. */
  async function answer(call: Promise<unknown>, label: string, value?: string) {
    // Both endings become plain values, and the handlers are attached before the press, so a
    // failure is not left unhandled while the dialog is awaited.
    const outcome = call.then(
      (result) => ({ result }),
      (error: unknown) => ({ error }),
    );
    await (await overlays.top('alert')).press(label, { value });
    return outcome;
  }
  const cancelled = { error: expect.any(ActionCancelledError) };

  // Each row holds the options, then the expected header, button labels and backdropDismiss. In
  // the last row the empty list makes the choice cancellable although cancelVisible is false, but
  // still replaces the default "Yes", so "Cancel" stands alone; the same false turns
  // backdropDismiss back to true.
  it.each<[PromptOptions, string, string[], boolean]>([
    [{}, 'Continue?', ['Cancel', 'Yes'], true],
    [
      { buttons: [{ text: 'A' }, { text: 'B' }], backdropDismiss: false },
      'Choose an option',
      ['A', 'B'],
      false,
    ],
    [{ buttons: [{ text: 'A' }], cancelLabel: 'No' }, 'Continue?', ['No', 'A'], true],
    [{ buttons: [], cancelVisible: false, backdropDismiss: false }, 'Continue?', ['Cancel'], true],
  ])('lays out the choice %j', async (options, header, labels, backdropDismiss) => {
    // No button is pressed here, so the cleanup's dismissal cancels the choice, and that failure
    // needs a taker.
    prompts.promptChoice(options).catch(PromptsService.consumeCancel());
    expect(await overlays.top('alert')).toMatchObject({
      labels,
      options: { header, backdropDismiss },
    });
  });

  it.each([undefined, 'backdrop', 'gesture'])(
    'counts a closing by %s as cancelling',
    async (role) => {
      // The choice waits for the end of the dismissal, the notice for its start. Neither gets data
      // with values, so both count as cancelled whatever the role is.
      for (const ask of [() => prompts.verifyProceed(), () => prompts.notifyMessageAlert({})]) {
        const outcome = ask().catch((error: unknown) => ({ error }));
        await (await overlays.top('alert')).dismiss(undefined, role);
        expect(await outcome).toEqual(cancelled);
      }
    },
  );

  it('proceeds on a button without a role, and lets a cancel handler take the failure', async () => {
    const cancelHandler = vi.fn();
    // toEqual skips undefined properties, so {} matches an outcome whose result is undefined.
    expect(await answer(prompts.promptChoice({ buttons: [{ text: 'A' }] }), 'A')).toEqual({});
    expect(await answer(prompts.verifyProceed({ cancelHandler }), 'Cancel')).toEqual({});
    expect(cancelHandler).toHaveBeenCalledOnce();
  });

  it('takes entries, refusing blank ones unless they are allowed', async () => {
    expect(await answer(prompts.promptValue(), 'Submit', 'Elves')).toEqual({ result: 'Elves' });
    // Only the strict comparison tells a failure without an error value from a success without a
    // result.
    expect(await answer(prompts.promptValue(), 'Submit', '  ')).toStrictEqual({ error: undefined });
    expect(await answer(prompts.promptValue({ allowBlank: true }), 'Submit', '')).toEqual({
      result: '',
    });
    // Nothing is typed, so the answer is the field's preset number, turned into a string.
    expect(await answer(prompts.promptValue({ input: { value: 4 } }), 'Submit')).toEqual({
      result: '4',
    });
    expect(await answer(prompts.promptValue(), 'Cancel', 'Elves')).toEqual(cancelled);
    expect(await answer(prompts.verifyValue('Elves'), 'Confirm', 'elves')).toEqual({
      result: false,
    });
  });

  it("passes on the provider's verdict on a password", async () => {
    // Without a signed-in user there is no address, and the call fails before it opens a dialog.
    await expect(prompts.verifyPassword()).rejects.toThrow('no e-mail sign-in');
    await signIn();
    const refusal = new Error('wrong');
    const auth = TestBed.inject(AuthService);
    const verify = vi.spyOn(auth.getProvider('local'), 'verify');
    const renamed = new User(testUser({ local: { email: 'changed@elsewhere.test' } }));
    // The first renewal yields no user, so the address known at the start is used; the second
    // yields a changed address, which must be the one that is checked.
    vi.spyOn(auth, 'renew').mockResolvedValueOnce(null).mockResolvedValueOnce(renamed);
    verify.mockRejectedValueOnce(refusal).mockResolvedValueOnce(true);
    expect(await answer(prompts.verifyPassword(), 'Confirm', 'bad')).toEqual({ error: refusal });
    expect(await answer(prompts.verifyPassword(), 'Confirm', 'good')).toEqual({});
    expect(verify.mock.calls).toEqual([
      ['ada@example.test', 'bad'],
      ['changed@elsewhere.test', 'good'],
    ]);
  });

  it('shows only the last of several toasts, with one close button', async () => {
    const buttons = [{ icon: 'close-circle' }];
    // Both calls are under way at once, and the later one must win.
    await Promise.all(['a', 'b'].map((message) => prompts.notifyMessage({ message })));
    expect(overlays.showing('toast')).toMatchObject([{ message: 'b', labels: ['close-outline'] }]);
    // An icon whose name contains "close" counts as the caller's own close button, so the
    // automatic one is left out.
    await prompts.notifyMessage({ message: 'c', buttons });
    expect(overlays.showing('toast')).toMatchObject([{ labels: ['close-circle'] }]);
  });

  it('ends the wait overlay and the refresher when their work fails', async () => {
    const complete = vi.fn();
    // The work is a function, so it runs only once the wait overlay is up; its failure then has to
    // pass through the dismissal and reach the refresher.
    const work = prompts.doInSpinner(() => Promise.reject(new Error('offline')));
    const pull = new CustomEvent('ionRefresh', { detail: { complete } });
    await expect(RefresherHelper.handle(pull, work)).rejects.toThrow('offline');
    expect(overlays.created).toMatchObject([{ kind: 'loading', open: false }]);
    expect(complete).toHaveBeenCalledOnce();
  });

  it('builds a menu from the entries that apply, and acts once it has closed', async () => {
    vi.useFakeTimers();
    const log: string[] = [];
    await TestBed.inject(ActionMenuService).show({
      track: (event) => log.push(event),
      showEvent: 'show',
      entries: [
        { text: 'Delete', when: undefined },
        {
          text: 'Clone',
          event: 'clone',
          // The entry logs before it fails, and its cancellation must end quietly: Vitest reports
          // an unhandled rejection as an error.
          handler: () => (log.push('ran'), Promise.reject(new ActionCancelledError())),
        },
      ],
    });
    const sheet = await overlays.top('actionSheet');
    // A condition that is present but undefined drops "Delete", while "Clone", which has none,
    // stays.
    expect(sheet.labels).toEqual(['Clone', 'Cancel']);
    await sheet.press('Clone');
    // Handlers wait 250 ms for the sheet to close, so at 249 neither the event nor the action may
    // have happened.
    await vi.advanceTimersByTimeAsync(249);
    expect(log).toEqual(['show']);
    await vi.advanceTimersByTimeAsync(1);
    expect(log).toEqual(['show', 'clone', 'ran']);
  });

  describe('the undo toast', () => {
    beforeEach(() => void vi.useFakeTimers());

    // The log takes both the undoing and the dismissal, so it also shows their order.
    async function offer() {
      const log: unknown[] = [];
      void TestBed.inject(UndoToastService).displayUndo('Deleted', () => log.push('undone'), {
        onDidDismiss: (choice) => log.push(choice),
      });
      await vi.advanceTimersByTimeAsync(500);
      return { log, toast: await overlays.top('toast') };
    }

    it('undoes once, however often its button is hit, and only the newest action', async () => {
      const first = await offer();
      const { log, toast } = await offer();
      await Promise.all([toast.press('Undo'), toast.press('Undo')]);
      await vi.advanceTimersByTimeAsync(1);
      // The second offer replaced the first toast, which reports that nothing was undone and never
      // runs its action.
      expect(first.log).toEqual([{ undo: false }]);
      expect(log).toEqual(['undone', { undo: true }]);
    });

    it('closes half a second after a navigation that led somewhere', async () => {
      const { log, toast } = await offer();
      // This navigation ends on the address the router already has, so it must not start the
      // countdown, even after a full second.
      events.next(new NavigationEnd(1, '/decks', '/decks'));
      await vi.advanceTimersByTimeAsync(1000);
      events.next(new NavigationEnd(2, '/', '/'));
      await vi.advanceTimersByTimeAsync(499);
      // At 499 ms after the real navigation the toast still stands; 5 ms later it has closed
      // without undoing.
      expect(toast.open).toBe(true);
      await vi.advanceTimersByTimeAsync(5);
      expect(log).toEqual([{ undo: false }]);
    });
  });
});
