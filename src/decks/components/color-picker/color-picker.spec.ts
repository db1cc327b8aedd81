/*
 * Renders the picker without a real modal: the options come through the injection token, and a
 * mocked `dismiss` records what the picker would hand back to its opener.
 */
import { TestBed } from '@angular/core/testing';
import { render } from '#ui/testing';
import {
  COLOR_PICKER_OPTIONS,
  type ColorPickerOptions,
  ModalColorPickerComponent,
} from './modal-color-picker-component';
import { TAG_COLORS } from './tag-colors';

function open(useValue: ColorPickerOptions) {
  TestBed.configureTestingModule({ providers: [{ provide: COLOR_PICKER_OPTIONS, useValue }] });
  const dismiss = vi.fn();
  const view = render(ModalColorPickerComponent, { modal: { dismiss } });
  const button = (text: string) =>
    view.all('ion-button').find((one) => one.textContent.includes(text));
  return { button, dismiss };
}

describe('the colour picker', () => {
  it('draws only a pair that is not excluded', () => {
    // Only the first pair is left to draw, so the result is certain although the pick is random.
    const { button, dismiss } = open({ excludeRandomColors: TAG_COLORS.slice(1) });
    button('Random')!.click();
    expect(dismiss).toHaveBeenCalledWith({ ...TAG_COLORS[0], random: true });
  });

  it('offers no "Random" without a pair to draw, and returns a foreign pair as it is', () => {
    // This pair is not in the palette, so no swatch is marked, yet "Continue" is enabled because a
    // colour is set.
    const selectedColor = { color: '#000000', bgcolor: '#123456' };
    const { button, dismiss } = open({ excludeRandomColors: TAG_COLORS, selectedColor });
    expect(button('Random')).toBeUndefined();
    button('Continue')!.click();
    expect(dismiss).toHaveBeenCalledWith(selectedColor);
  });
});
