/*
 * Drives the tags input through a real form control and DOM events, from the cleaning of its first
 * value to typing, removing and disabling. These tests start from `setUp`, whose host sorts,
 * allows four tags of six characters and refuses text with an exclamation mark. The last test uses
 * the colour deck alone.
 */
import { Component, viewChild } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { FormControl, ReactiveFormsModule } from '@angular/forms';
import { provideTestCore } from '#core/testing';
import { pressKey, render, typeInto } from '../testing';
import { TagColorDeck } from './tag-color-deck';
import { TagsInputComponent } from './tags-input-component';

function setUp(initial: string[]) {
  @Component({
    imports: [ReactiveFormsModule, TagsInputComponent],
    template: `<qv-tags-input
      sort
      maxTags="4"
      maxTagLength="6"
      [formControl]="control"
      [verifyMethod]="verify"
    />`,
  })
  class Host {
    readonly tags = viewChild.required(TagsInputComponent);
    readonly control = new FormControl(initial);
    readonly verify = (text: string) => !text.includes('!');
  }
  TestBed.configureTestingModule({ providers: [provideTestCore()] });
  const view = render(Host);
  return { ...view, ...view.host, field: view.find<HTMLInputElement>('input') };
}

describe('TagsInputComponent', () => {
  // The second list loses its empty tag and is sorted with capitals first, so the form has to hear
  // of it.
  it.each([
    [['a', 'b'], ['a', 'b'], false],
    [['b', '', 'Z'], ['Z', 'b'], true],
  ])('opened with %j, changes the form only if it had to clean', (initial, value, dirty) => {
    expect(setUp(initial).control).toMatchObject({ value, dirty, touched: false });
  });

  // In the fifth row `no!` and the second `a` are refused, and the later of them stays in the
  // field; `d` finds four tags and is dropped.
  it.each([
    ['red,blue,', ['blue', 'old', 'red'], ''],
    ['red, blu', ['old', 'red'], 'blu'],
    ['old,', ['old'], 'old'],
    [',', ['old'], ''],
    ['a,no!,a,b,c,d,', ['a', 'b', 'c', 'old'], 'a'],
    ['planeswalker,', ['old', 'planes'], ''],
  ])('takes "%s" part by part', (text, value, left) => {
    const { control, field } = setUp(['old']);
    typeInto(field, text);
    expect([control.value, field.value]).toEqual([value, left]);
  });

  it('adds the cut text on Enter, and drops one that is refused', () => {
    const { control, field, tags } = setUp([]);
    typeInto(field, 'planeswalker');
    pressKey(field, 'Enter');
    typeInto(field, 'no!');
    expect(tags().valid).toBe(false);
    pressKey(field, 'Enter');
    expect([control.value, field.value, tags().valid]).toEqual([['planes'], '', true]);
  });

  it('removes a tag by a tap, and by Backspace only in a field that was already empty', () => {
    const { control, field, find } = setUp(['a', 'b', 'c']);
    // Emptying the field leaves `x` as the previous text, so the first Backspace only clears that
    // and the second takes `c`.
    typeInto(field, 'x');
    typeInto(field, '');
    pressKey(field, 'Backspace');
    expect(control.value).toHaveLength(3);
    pressKey(field, 'Backspace');
    find('button').click();
    expect(control.value).toEqual(['b']);
  });

  it('can be neither typed in nor emptied while its form disables it', () => {
    const { control, field, texts } = setUp(['a']);
    control.disable();
    // `texts` draws first, which brings the disabled state to the field before it is read.
    expect([texts('button'), field.disabled]).toEqual([[], true]);
  });

  it('deals every colour once before any repeats', () => {
    const deck = new TagColorDeck();
    // Eleven is the number of named colours; the draw after them needs a newly shuffled deck.
    expect(new Set(Array.from({ length: 11 }, () => deck.draw())).size).toBe(11);
    expect(deck.draw()).toBeTruthy();
  });
});
