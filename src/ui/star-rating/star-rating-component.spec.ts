/*
 * Checks the star rating inside a reactive form, where the control writes the value and clicks
 * report back to it. One test follows the form's state through a reset, the other compares ratings
 * set by the form with an original of 3.
 */
import { Component } from '@angular/core';
import { FormControl, ReactiveFormsModule } from '@angular/forms';
import { render } from '../testing';
import { StarRatingComponent } from './star-rating-component';

@Component({
  imports: [ReactiveFormsModule, StarRatingComponent],
  template: '<qv-star-rating resettable diff original="3" [formControl]="control" />',
})
class Host {
  readonly control = new FormControl(3);
}

describe('StarRatingComponent', () => {
  it('leaves its form untouched until a star is picked, and resets on the same star', () => {
    const { host, find, texts } = render(Host);
    // The form's 3 arrives through `writeValue`, which reports nothing, and equals the original,
    // so no note shows.
    expect([host.control.dirty, texts('.filled').length, texts('.note')]).toEqual([false, 3, []]);
    find('[aria-label="3 stars"]').click();
    expect(host.control).toMatchObject({ value: 0, touched: true });
  });

  it.each([
    [4, '(+1)', ['4 stars', '5 stars']],
    [1, '(-2)', ['2 stars', '3 stars']],
  ])('shows how %i differs from the original', (rating, note, changed) => {
    const { host, root, texts } = render(Host);
    host.control.setValue(rating);
    expect(texts('.note')).toEqual([note]);
    expect(
      [...root.querySelectorAll('.changed')].map((star) => star.getAttribute('aria-label')),
    ).toEqual(changed);
  });
});
