/*
 * Tests the deck picker at two levels: the picker inside the modal component, created without
 * rendering, and the service when its modal cannot be made. The first level gets its options
 * through LIST_PICKER_OPTIONS, the same token that the opener provides.
 */
import { TestBed } from '@angular/core/testing';
import { of } from 'rxjs';
import { buildDeck, startDecks } from '#decks/core/testing';
import { ModalFactory } from '#platform';
import type { DeckPickerOptions } from './deck-picker-options';
import { DeckPickerService } from './deck-picker-service';
import { LIST_PICKER_OPTIONS } from './list-picker-options';
import { ModalDeckPickerComponent } from './modal-deck-picker-component';

/**
 * Neither sorted by name nor uniform in case, so that sorting and matching "legacy" to "Legacy"
 * show in the results.
 */
const DECKS = [
  buildDeck({ id: 'c', name: 'Cats', format: 'Legacy' }),
  buildDeck({ id: 'a', name: 'Angels', format: 'modern' }),
  buildDeck({ id: 'b', name: 'Bears', format: 'commander' }),
];

async function open(options: DeckPickerOptions) {
  // The options come last, so that a test can replace the decks.
  const useValue = { population$: of(DECKS), ...options };
  await startDecks({ providers: [{ provide: LIST_PICKER_OPTIONS, useValue }] });
  return TestBed.runInInjectionContext(() => new ModalDeckPickerComponent())['picker'];
}

describe('the deck picker', () => {
  it('lists only the allowed formats, and names them', async () => {
    const picker = await open({ restrictToFormats: ['standard', null, 'modern', 'legacy'] });
    expect(picker.visible().map(({ name }) => name)).toEqual(['Angels', 'Cats']);
    expect(picker.restrictionText).toBe('Standard, modern, or legacy');
    expect(picker.kinds()).not.toContain('All');
  });

  it('moves from a copy of the selected deck, and stops at the end', async () => {
    // The copy has the same id but is another object. Bears is second of three by name, so one
    // step reaches Cats and the next has nowhere to go.
    const picker = await open({ selectedDeck: { ...DECKS[2]! } });
    expect([picker.shiftIndex(1), picker.shiftIndex(1)]).toEqual([true, false]);
    expect(await picker.getResult()).toMatchObject({
      selected: { id: 'c' },
      zone: 'main',
      quantity: null,
      finish: null,
    });
  });

  it('keeps the only deck selected', async () => {
    const picker = await open({ population$: of(DECKS.slice(0, 1)), selectedDeck: DECKS[0] });
    picker.toggle(DECKS[0]!, 0);
    expect(picker.selected()).toBe(DECKS[0]);
  });

  it('is open from the call on, and free again if its modal cannot be made', async () => {
    const create = () => Promise.reject(new Error('offline'));
    await startDecks({ providers: [{ provide: ModalFactory, useValue: { create } }] });
    const service = TestBed.inject(DeckPickerService);
    // Not awaited, so that the second call comes while this one is still pending.
    const first = service.chooseDeck();
    await expect(service.chooseDeck()).rejects.toThrow('Deck picker modal already active.');
    await expect(first).rejects.toThrow('offline');
    // Failing with "offline" again, not with "already active", shows that the opener was released.
    await expect(service.chooseDeck()).rejects.toThrow('offline');
  });
});
