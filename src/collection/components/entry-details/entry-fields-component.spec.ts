/*
 * Types texts into the acquired price field of the rendered form and checks the patch that
 * `changed` emits, from an emptied field, which gives null and not 0, to decimal commas and
 * full-width digits.
 */
import { TestBed } from '@angular/core/testing';
import { buildCard, provideStoredCards } from '#cards/core/testing';
import { provideTestCore } from '#core/testing';
import { render } from '#ui/testing';
import { EntryFieldsComponent } from './entry-fields-component';

describe('EntryFieldsComponent', () => {
  it.each([
    ['', null],
    ['0', 0],
    ['0,45', 0.45],
    ['1.234,50', 1234.5],
    ['1 234,50', 1234.5],
    ['$3', 3],
    ['１２．５', 12.5],
  ])('reports the price "%s" as %s', (value, priceAcquired) => {
    TestBed.configureTestingModule({ providers: [provideTestCore(), provideStoredCards()] });
    // The stored price differs from all the expected ones, because an unchanged price would emit
    // nothing.
    const details = { priceAcquired: 2 };
    const { host, root } = render(EntryFieldsComponent, { card: buildCard(), details });
    const changed = vi.fn();
    host.changed.subscribe(changed);
    const field = root.querySelector('[name=priceAcquired]') as HTMLInputElement;
    Object.assign(field, { value }).dispatchEvent(new Event('input'));
    expect(changed).toHaveBeenCalledExactlyOnceWith({ priceAcquired });
  });
});
