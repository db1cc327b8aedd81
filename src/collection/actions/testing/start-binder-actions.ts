import { TestBed } from '@angular/core/testing';
import { type CardListCard, listify } from '#cards/core';
import { buildCard } from '#cards/core/testing';
import type { Binder } from '#collection/core';
import { startCollection } from '#collection/core/testing';
import { TestDevice } from '#platform/testing';
import { FakeOverlays } from '#ui/testing';
import { BinderActionsService } from '../menus';

/** The cards on the device. `buildEntry` makes entries of them, by the same names. */
export const [BEAR, SHOCK, PLAIN] = [
  buildCard({ name: 'Bear' }),
  buildCard({ name: 'Shock' }),
  buildCard({ name: 'Plain', finishes: ['nonfoil'] }),
];
export const OLD_BEAR: CardListCard = { ...BEAR, id: 'old-bear', finishes: ['nonfoil'] };

/** The real services of a signed-in user with these binders, on a fake clock. */
export async function startBinderActions(...remote: Binder[]) {
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  const overlays = new FakeOverlays();
  const { collection, decks } = await startCollection({
    remote,
    cards: [BEAR, SHOCK, PLAIN, OLD_BEAR],
    providers: [overlays.provider, new TestDevice().providers],
  });
  const settle = () => vi.advanceTimersByTimeAsync(800);
  const stored = (id = 'binder') => collection.query.getEntity(id) as Binder;
  /** Presses a button of the topmost overlay, and waits for what follows. */
  const press = async (kind: 'actionSheet' | 'alert' | 'toast', label: string) => {
    await settle();
    await (await overlays.top(kind)).press(label);
    await settle();
  };
  return {
    actions: TestBed.inject(BinderActionsService),
    collection,
    decks,
    overlays,
    settle,
    stored,
    press,
    choose: (label: string) => press('actionSheet', label),
    undo: () => press('toast', 'Undo'),
    toast: async () => (await settle(), await overlays.top('toast')).message,
    entries: (id?: string) => listify(stored(id).cards),
  };
}
