/*
 * Tests the opening of the viewer and the viewer itself in two separate suites. The first drives
 * CardViewerService with a ModalFactory whose `create` hands back a FakeOverlay and notes the
 * inputs it finds in the injector, so no viewer is rendered. The second renders
 * ModalCardImageViewerComponent directly, with a bare EventTarget as its modal, and moves it along
 * by dispatching DOM events and letting `settle` run its timers down. Both share one two-faced
 * card and the route expected from it.
 */
import { TestBed } from '@angular/core/testing';
import { IonModalToken } from '@ionic/angular/ion-modal-token';
import type { Injector } from '@angular/core';
import { of, throwError } from 'rxjs';
import { NamedOutletService, RequestProgress } from '#navigation';
import { CardPopulater, CardSearchClient } from '#cards/core';
import { buildCard, buildFace, provideStoredCards } from '#cards/core/testing';
import { ModalFactory } from '#platform';
import { FakeOverlay, render } from '#ui/testing';
import { menuBench } from '../testing/menu-bench';
import { CARD_VIEWER_INPUTS, type CardViewerInputs } from './card-viewer-options';
import { CardViewerService } from './card-viewer-service';
import { ModalCardImageViewerComponent } from './modal-card-image-viewer-component';

const card = buildCard({
  name: 'Day // Night',
  card_faces: [
    buildFace({ image_uris: { large: '/day' } }),
    buildFace({ image_uris: { normal: '/night' } }),
  ],
});
/**
 * The set code and collector number come from the defaults of `buildCard`, as the card above sets
 * just its name and faces.
 */
const ROUTE = ['cards', 'details', 'tst', '1', 'Day // Night'];

describe('CardViewerService', () => {
  async function start() {
    const opened: { inputs: CardViewerInputs; modal: FakeOverlay }[] = [];
    const create = async ({ injector }: { injector: Injector }) => {
      const modal = new FakeOverlay('alert', {});
      // Reading the token from the injector checks that the inputs reach the component by way of
      // dependency injection.
      opened.push({ inputs: injector.get(CARD_VIEWER_INPUTS), modal });
      return modal;
    };
    const bench = await menuBench(
      [],
      [provideStoredCards([card]), { provide: ModalFactory, useValue: { create } }],
    );
    const navigate = vi
      .spyOn(TestBed.inject(NamedOutletService), 'navigate')
      .mockResolvedValue(true);
    return { ...bench, opened, navigate, viewer: TestBed.inject(CardViewerService) };
  }

  // The last column is the number of events tracked on the way: none for a full card, one where
  // the record had to be completed first.
  it.each([
    ['nothing', card, 0],
    ['its id', { id: card.id }, 1],
    ['its oracle id', { oracle_id: card.oracle_id }, 1],
    ['a search for its name', { name: card.name }, 1],
  ])('opens the details of a card completed by %s', async (_, given, tracked) => {
    const { viewer, navigate, events } = await start();
    // The search answers with the stored card, so a completed record leads to the same ROUTE in
    // all four rows.
    vi.spyOn(TestBed.inject(CardSearchClient), 'getCardSingle').mockReturnValue(of({ doc: card }));
    await viewer.viewDetails(given);
    expect(navigate).toHaveBeenCalledWith(ROUTE);
    expect(events()).toHaveLength(tracked);
  });

  it('refuses what it cannot identify, and opens nothing for a face without an image', async () => {
    const { viewer } = await start();
    vi.spyOn(console, 'error').mockReturnValue();
    // With the lookup failing, an id alone can't be turned into a card.
    vi.spyOn(TestBed.inject(CardPopulater), 'get').mockReturnValue(throwError(() => new Error()));
    await expect(viewer.viewDetails({ id: 'x' })).rejects.toThrow('Must provide card to view.');
    await expect(viewer.viewFullImage({ card_faces: card.card_faces })).rejects.toThrow(
      'Invalid card provided to viewer',
    );
    expect(await viewer.viewFullImage(card, { face: 2 })).toBeUndefined();
  });

  it('opens one viewer for a double tap, and another once that has closed', async () => {
    const { viewer, opened, settle } = await start();
    const onDidDismiss = vi.fn();
    const options = { face: 1, showDetails: false, onDidDismiss };
    // Both calls start before either is awaited, so the second arrives while the first is still
    // opening.
    const [first, second] = await Promise.all([
      viewer.viewFullImage(card, options),
      viewer.viewFullImage(card),
    ]);
    expect(second).toBe(first);
    // The inputs are those of the first call. Its face 1 arrives as 0: callers count faces from
    // one, the component from zero.
    expect(opened.map(({ inputs }) => inputs)).toEqual([{ card, face: 0, showDetails: false }]);
    await first?.dismiss();
    await settle();
    expect(onDidDismiss).toHaveBeenCalledOnce();
    expect(await viewer.viewFullImage(card)).not.toBe(first);
  });
});

describe('the viewer', () => {
  async function open(inputs: Partial<CardViewerInputs> = {}) {
    // The component needs no more of its modal than an event to listen for and a `dismiss` to
    // call.
    const modal = Object.assign(new EventTarget(), { dismiss: vi.fn() });
    const bench = await menuBench(
      [],
      [
        { provide: CardPopulater, useValue: { get: () => of(null) } },
        { provide: IonModalToken, useValue: modal },
        { provide: CARD_VIEWER_INPUTS, useValue: { card, ...inputs } },
      ],
    );
    const view = render(ModalCardImageViewerComponent);
    modal.dispatchEvent(new Event('ionModalDidPresent'));
    // Matches ENTRY_MS, so each test begins with header and footer shown and the idle timer just
    // started.
    await bench.settle(300);
    // The events bubble, so those fired at the image also reach the host. A plain Event has no
    // `pointerType`, so its "pointermove" doesn't count as touch.
    const fire = (type: string) =>
      view.find('.picture img').dispatchEvent(new Event(type, { bubbles: true }));
    const faded = () => ['.header', '.footer'].map((part) => view.find(part).matches('.idle'));
    return { ...bench, ...view, modal, fire, faded };
  }

  it('fades when left alone, and stays faded after a tap until the next one', async () => {
    const { fire, faded, settle } = await open({ headerIdle: false });
    fire('load');
    // 4900 and then 100 add up to the default of 5000 ms, which shows that the fade comes neither
    // early nor late.
    await settle(4900);
    expect(faded()).toEqual([false, false]);
    await settle(100);
    expect(faded()).toEqual([false, true]);
    const footerAfter = (type: string) => (fire(type), faded()[1]);
    const steps = ['pointermove', 'click', 'pointermove', 'click'];
    // The first move shows the footer, the click hides it by force, the second move is ignored
    // because of that, and the last click lifts it.
    expect(steps.map(footerAfter)).toEqual([false, true, true, false]);
  });

  it('closes on a tap beside the card only once loading is over and it is allowed', async () => {
    const { root, host, fire, modal, settle, texts } = await open();
    const tapBeside = async () => {
      root.click();
      // The modal is dismissed after the fade-out timer, so counting the calls right after the
      // click would come too early.
      await settle();
      return modal.dismiss.mock.calls.length;
    };
    expect(await tapBeside()).toBe(0);
    fire('error');
    expect(texts('.front .failed')).toEqual(['Could not load image.']);
    host.backdropDismiss.set(false);
    expect(await tapBeside()).toBe(0);
    // A failed image ends the progress as a loaded one does.
    expect(TestBed.inject(RequestProgress).isBusy()).toBe(false);
    host.backdropDismiss.set(true);
    expect(await tapBeside()).toBe(1);
  });

  it('closes without a "dismiss" event when the window is resized', async () => {
    const { modal, settle, events } = await open();
    window.dispatchEvent(new Event('resize'));
    await settle();
    expect(modal.dismiss).toHaveBeenCalledOnce();
    // The resize itself is tracked, so that event is filtered out before checking that nothing
    // else was.
    expect(events().filter((event) => !event.startsWith('resized'))).toEqual([]);
  });

  it('lets its caller finish before it closes and opens the details', async () => {
    const caller = Promise.withResolvers<void>();
    const { host, modal, settle } = await open({ onViewDetails: () => caller.promise });
    const navigate = vi
      .spyOn(TestBed.inject(NamedOutletService), 'navigate')
      .mockResolvedValue(true);
    void host.viewDetails();
    await settle();
    expect(navigate).not.toHaveBeenCalled();
    caller.resolve();
    await settle();
    expect(navigate).toHaveBeenCalledWith(ROUTE);
    expect(modal.dismiss).toHaveBeenCalledOnce();
  });
});
