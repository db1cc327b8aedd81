/*
 * Lays out a label and a choice in one Ionic item. A click on the item calls `open` on the choice
 * through its template reference. The inputs pass down to the choice, and its pick comes back out
 * through `chosen`. The row stores nothing itself, so the parent has to feed a new pick back
 * through `value`.
 */
import { booleanAttribute, Component, input, output } from '@angular/core';
import { IonItem } from '@ionic/angular/ion-item';
import { IonLabel } from '@ionic/angular/ion-label';
import { type Nil, Strings } from '#util';
import { ChoiceComponent } from '../choice';

/** A row with a `qv-choice` at its end, which a tap anywhere opens. Its content is the label. */
@Component({
  selector: 'qv-choice-row',
  imports: [ChoiceComponent, IonItem, IonLabel],
  template: `
    <ion-item lines="none" [disabled]="disabled()" [inert]="disabled()" (click)="choice.open()">
      <ion-label><ng-content /></ion-label>
      <qv-choice
        #choice
        slot="end"
        [label]="label()"
        [header]="header()"
        [subHeader]="subHeader()"
        [placeholder]="placeholder() ?? label()"
        [options]="options()"
        [value]="value()"
        [textOf]="textOf()"
        (chosen)="chosen.emit($event)"
      />
    </ion-item>
  `,
  styleUrl: './form-rows.css',
  styles: `
    ion-item {
      cursor: pointer;
    }
    qv-choice[slot='end'] {
      flex: none;
      max-width: 50%;
      margin-inline: var(--q-2) calc(-1 * var(--q-2));
    }
  `,
})
export class ChoiceRowComponent<T extends string> {
  readonly options = input.required<readonly T[]>();
  /**
   * Typed more loosely than `T`, so that a value outside `options` can be passed too.
   */
  readonly value = input<string | Nil>();
  /** The name for screen readers. */
  readonly label = input.required<string>();
  readonly placeholder = input<string>();
  readonly header = input<string>();
  readonly subHeader = input<string>();
  readonly textOf = input<(option: T) => string>(Strings.capitalizeFirst);
  /**
   * Sets `inert` on the item as well, which keeps clicks and focus from the choice inside it.
   */
  readonly disabled = input(false, { transform: booleanAttribute });

  readonly chosen = output<T>();
}
