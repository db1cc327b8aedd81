import { Component, computed, input } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonItem } from '@ionic/angular/ion-item';
import { IonLabel } from '@ionic/angular/ion-label';
import { addIcons } from 'ionicons';
import { close } from 'ionicons/icons';
import { ChoiceComponent, DebouncedClickDirective } from '#ui';
import type { FilterWidget } from './filter-widget';

/** What all widgets share: label, clear button, and the line of the combinator and the chips. */
@Component({
  selector: 'app-filter-row',
  imports: [ChoiceComponent, DebouncedClickDirective, IonButton, IonIcon, IonItem, IonLabel],
  templateUrl: './filter-row-component.html',
  styleUrl: './filter-row-component.css',
  host: { '[class.divided]': 'options().divider !== false' },
})
export class FilterRowComponent {
  readonly widget = input.required<FilterWidget>();
  /** A note in place of the widget's own second line. */
  readonly note = input<string | null>(null);

  protected readonly options = computed(() => this.widget().options());

  constructor() {
    addIcons({ close });
  }
}
