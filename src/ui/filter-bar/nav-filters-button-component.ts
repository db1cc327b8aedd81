/*
 * Draws one small Ionic button whose label gives way to its icon when the bar around it is
 * condensed. The button's own `condensed` input wins over the bar's, and `showsLabel` settles the
 * outcome for the template. A hidden label lives on as the tooltip, while the accessible name is
 * set in both cases.
 */
import {
  booleanAttribute,
  ChangeDetectorRef,
  Component,
  computed,
  inject,
  input,
} from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { NavFiltersComponent } from './nav-filters-component';

/** A button of the filter bar. The class "active" marks a filter that is applied. */
@Component({
  selector: 'qv-nav-filters-button',
  imports: [IonButton, IonIcon],
  template: `
    <ion-button
      size="small"
      [attr.aria-label]="ariaLabel() ?? label()"
      [attr.title]="showsLabel() ? null : (ariaLabel() ?? label())"
      [color]="color() === 'transparent' ? undefined : color()"
      [disabled]="disabled()"
      [fill]="color() === 'transparent' ? 'clear' : fill()"
    >
      @if (icon(); as name) {
        <i><ion-icon aria-hidden="true" [color]="iconColor()" [name]="name" /></i>
      }
      @if (showsLabel()) {
        <span>{{ label() }}</span>
      }
    </ion-button>
  `,
  styleUrl: './nav-filters-button-component.css',
  host: {
    class: 'qv-nav-filters-button',
    '[class.strikethrough]': 'strikethrough()',
    '[class.disabled]': 'disabled()',
    '[attr.aria-label]': 'null',
  },
})
export class NavFiltersButtonComponent {
  /**
   * The value 'transparent' is not passed to Ionic: it leaves the colour unset and forces the fill
   * to 'clear', whatever `fill` says.
   */
  readonly color = input<string | undefined>();
  /** Unset, the bar decides. */
  readonly condensed = input(undefined, {
    // Null and undefined pass through, since `booleanAttribute` would make them false and the bar
    // would then never be asked.
    transform: (value: unknown) => (value == null ? undefined : booleanAttribute(value)),
  });
  readonly disabled = input(false, { transform: booleanAttribute });
  readonly fill = input<'solid' | 'clear' | 'outline' | 'default'>('solid');
  readonly icon = input<string | null>();
  readonly iconColor = input<string | undefined>();
  readonly label = input<string | null>();
  readonly strikethrough = input(false, { transform: booleanAttribute });
  /** The name for screen readers, where the label is missing or too terse. */
  readonly ariaLabel = input<string | undefined>(undefined, { alias: 'aria-label' });

  /**
   * Optional, so that the button also works outside a bar, where it is not condensed unless its
   * own input says so.
   */
  private readonly bar = inject(NavFiltersComponent, { optional: true });
  private readonly view = inject(ChangeDetectorRef);

  protected readonly showsLabel = computed(() => {
    const condensed = this.condensed() ?? this.bar?.condensed();
    // Without an icon the label stays even when condensed, or the button would be empty.
    return !!this.label() && !(condensed && this.icon());
  });

  update(): void {
    this.view.detectChanges();
  }
}
