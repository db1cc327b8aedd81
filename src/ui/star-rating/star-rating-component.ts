/*
 * Keeps one current rating that follows the `rating` input, form writes and the user's picks, and
 * derives the stars and the note from it. Hovering lays a preview over the stars without touching
 * the rating. Form writes and picks share one path that ignores a locked field and equal values.
 * Picks and changes of the input report to the form, while form writes do not echo back.
 */
import {
  booleanAttribute,
  Component,
  computed,
  input,
  linkedSignal,
  type OnChanges,
  output,
  signal,
  type SimpleChanges,
} from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { star } from 'ionicons/icons';
import { Numbers } from '#util';
import { FormControlBase, provideFormControl } from '../forms';

const STARS = [1, 2, 3, 4, 5];

/** Shows and picks a rating of one to five stars, and how it differs from an earlier one. */
@Component({
  selector: 'qv-star-rating',
  imports: [IonIcon],
  templateUrl: './star-rating-component.html',
  styleUrl: './star-rating-component.css',
  providers: [provideFormControl(StarRatingComponent)],
  host: {
    '[attr.role]': 'readonly() ? "img" : "group"',
    '[attr.aria-label]': '"Rating: " + current() + " of 5" + note()',
    '[class.readonly]': 'readonly()',
    '[class.small]': 'size() === "small"',
    '(pointerleave)': 'onLeave()',
    '(focusout)': 'reportTouch()',
  },
})
export class StarRatingComponent extends FormControlBase<number> implements OnChanges {
  readonly rating = input(0, { transform: (stars: unknown) => Numbers.ensureFloat(stars, 0) });
  /** An earlier rating to compare with; -1 for none. */
  readonly original = input(-1, {
    transform: (stars: unknown) => Numbers.ensureInteger(stars, -1),
  });
  readonly diff = input(false, { transform: booleanAttribute });
  readonly readonly = input(false, { transform: booleanAttribute });
  /** Picking the current rating again clears it. */
  readonly resettable = input(false, { transform: booleanAttribute });
  readonly side = input<'start' | 'end'>('start');
  readonly size = input<'small' | 'large'>();
  /** Draw only the filled stars. */
  readonly trim = input(false, { transform: booleanAttribute });

  readonly hover = output<number>();
  readonly leave = output<number>();
  readonly ratingChanged = output<number>();

  /**
   * 0 means no preview, which is free because stars count from 1.
   */
  private readonly hovered = signal(0);
  /**
   * A pick or form write overrides the input until the input next changes.
   */
  protected readonly current = linkedSignal(() => this.rating());
  protected readonly locked = computed(() => this.readonly() || this.isDisabled());

  protected readonly stars = computed(() => {
    const [rating, original] = [this.current(), this.original()];
    // The preview wins over the rating for the fill, but the comparison ignores it. With an
    // original of 3, a rating of 4 marks stars 4 and 5, and a rating of 1 marks 2 and 3.
    return STARS.map((number) => ({
      number,
      filled: number <= (this.hovered() || rating),
      changed:
        original >= 0 &&
        (rating > original ? number > original : number > rating && number <= original),
    })).filter(({ filled }) => filled || !this.trim());
  });

  protected readonly note = computed(() => {
    const difference = this.current() - this.original();
    if (!this.diff() || this.original() < 0 || !difference) return '';
    return ` (${difference > 0 ? '+' : ''}${difference}) `;
  });

  constructor() {
    super();
    addIcons({ star });
  }

  ngOnChanges(changes: SimpleChanges): void {
    // A host that binds only a form control never has this entry, so opening its form reports
    // nothing.
    if (changes['rating']) this.report();
  }

  writeValue(rating: number | null | undefined): void {
    this.update(rating ?? 0);
  }

  protected pick(number: number): void {
    const resets = this.resettable() && number === this.current();
    // The pointer may still be on the star, and its preview would keep the stars filled after the
    // clear.
    if (resets) this.hovered.set(0);
    this.update(resets ? 0 : number);
    this.report();
  }

  protected onEnter(number: number): void {
    if (!this.locked()) this.hovered.set(number);
    this.hover.emit(number);
  }

  protected onLeave(): void {
    // Emitted before the preview is cleared, so listeners get the last previewed star, or 0 if
    // there was none.
    this.leave.emit(this.hovered());
    this.hovered.set(0);
  }

  private update(rating: number): void {
    if (this.locked() || rating === this.current()) return;
    this.current.set(rating);
    this.ratingChanged.emit(rating);
  }

  private report(): void {
    this.reportChange(this.current());
    this.reportTouch();
  }
}
