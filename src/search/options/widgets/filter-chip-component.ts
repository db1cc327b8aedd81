import { booleanAttribute, Component, input, output } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { close } from 'ionicons/icons';
import { DebouncedClickDirective } from '#ui';

/** One value of a filter, which a tap removes. A text also has a sign that excludes it. */
@Component({
  selector: 'app-filter-chip',
  imports: [DebouncedClickDirective, IonIcon],
  template: `
    @if (excludable()) {
      <button
        type="button"
        class="sign"
        [attr.aria-label]="'Exclude ' + name()"
        [attr.aria-pressed]="excluded()"
        (debouncedClick)="toggled.emit()"
      >
        {{ excluded() ? '-' : '+' }}
      </button>
    }
    <button type="button" [attr.aria-label]="'Remove ' + name()" (debouncedClick)="remove($event)">
      <span class="value"><ng-content /></span>
      <ion-icon name="close" aria-hidden="true" />
    </button>
  `,
  styleUrl: './filter-chip-component.css',
  host: { '[class.excluded]': 'excluded()' },
})
export class FilterChipComponent {
  /** The chip's name for screen readers. */
  readonly name = input.required<string>();
  readonly excludable = input(false, { transform: booleanAttribute });
  readonly excluded = input(false);
  readonly toggled = output();
  readonly removed = output();

  constructor() {
    addIcons({ close });
  }

  protected remove(click: MouseEvent): void {
    // The second half of a double tap lands on the neighbour that has moved up.
    if (click.detail < 2) this.removed.emit();
  }
}
