/*
 * Draws a labelled row around a `qv-choice` and passes what is picked there on through `chosen`.
 * The row holds no copy of the value: both outputs only report, and the parent has to pass a new
 * `value` back. The clear button stops its own click, because the row's handler would otherwise
 * open the choice as well.
 */
import { Component, input, output } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { closeOutline } from 'ionicons/icons';
import { ChoiceComponent } from '#ui';
import { type Nil, Strings } from '#util';

/** A row of an entry's details form that offers a few values. A tap anywhere on it opens them. */
@Component({
  selector: 'qv-entry-choice',
  imports: [ChoiceComponent, IonButton, IonIcon],
  template: `
    <!-- eslint-disable-next-line @angular-eslint/template/click-events-have-key-events, @angular-eslint/template/interactive-supports-focus -- The choice in it is a button. -->
    <div class="entry-row" (click)="choice.open($event)">
      <span>
        {{ label() }}
        @if (sublabel()) {
          <small>{{ sublabel() }}</small>
        }
      </span>
      <qv-choice
        #choice
        [label]="ariaLabel()"
        [placeholder]="placeholder() ?? ariaLabel()"
        [header]="header()"
        [subHeader]="subHeader()"
        [options]="options()"
        [textOf]="textOf()"
        [value]="value()"
        (chosen)="chosen.emit($event)"
      />
      @if (clearable() && value()) {
        <ion-button
          fill="clear"
          size="small"
          [attr.aria-label]="'Clear ' + label().toLowerCase()"
          (click)="$event.stopPropagation(); cleared.emit()"
        >
          <ion-icon slot="icon-only" name="close-outline" aria-hidden="true" />
        </ion-button>
      }
    </div>
  `,
  host: { class: 'q-entry-rows' },
  styles: '.entry-row { cursor: pointer } ion-button { margin: 0 }',
})
export class EntryChoiceComponent<T extends string> {
  readonly label = input.required<string>();
  readonly sublabel = input<string>();
  readonly ariaLabel = input.required<string>();
  /** Defaults to `ariaLabel`. */
  readonly placeholder = input<string>();
  readonly header = input.required<string>();
  readonly subHeader = input<string>();
  readonly options = input.required<readonly T[]>();
  /**
   * Typed as a plain string, not as `T`, so a stored value that is not among the options can be
   * passed too. An empty one counts as unset for the clear button.
   */
  readonly value = input<string | Nil>();
  readonly textOf = input<(option: T) => string>(Strings.capitalize);
  /**
   * Not enough by itself: the button appears only while there is also a value to clear.
   */
  readonly clearable = input(false);
  readonly chosen = output<T>();
  readonly cleared = output();

  constructor() {
    // Registers the icon under its kebab-case name as well, which is the one the template uses.
    addIcons({ closeOutline });
  }
}
