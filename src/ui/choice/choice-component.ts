/*
 * Shows the current choice as a button and offers the options in a menu when it is tapped. The
 * parent owns the value: a pick is only emitted through `chosen`, and the button keeps its old
 * text until the parent passes a new `value` in. Button and menu both word an option with
 * `textOf`, so they agree.
 */
import { Component, computed, inject, input, output } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { chevronDown, radioButtonOff, radioButtonOn } from 'ionicons/icons';
import { type Nil, Strings } from '#util';
import { hostElement } from '../events';
import { ActionMenuService } from '../prompts';

/** One of a few values, chosen with a single tap in a sheet. Light enough for a first screen. */
@Component({
  selector: 'qv-choice',
  imports: [IonIcon],
  template: `
    <button
      type="button"
      aria-haspopup="dialog"
      [attr.aria-label]="label() + ': ' + text()"
      [attr.title]="icon() ? text() : null"
      (click)="open($event)"
    >
      @if (icon(); as name) {
        <ion-icon class="alone" aria-hidden="true" [name]="name" />
      } @else {
        <span class="q-cut">{{ text() }}</span>
        <ion-icon aria-hidden="true" name="chevron-down" />
      }
    </button>
  `,
  styleUrl: './choice-component.css',
})
export class ChoiceComponent<T extends string> {
  readonly options = input.required<readonly T[]>();
  readonly value = input<string | Nil>();
  /** The name for screen readers. */
  readonly label = input.required<string>();
  readonly placeholder = input('Select one');
  readonly header = input<string>();
  readonly subHeader = input<string>();
  /** Stands in place of the value where room is short. The caller registers it. */
  readonly icon = input<string | Nil>();
  readonly textOf = input<(option: T) => string>(Strings.capitalizeFirst);
  readonly chosen = output<T>();

  private readonly host = hostElement();
  private readonly menus = inject(ActionMenuService);

  protected readonly text = computed(() => {
    // Null, or a value that is not among the options, gives the placeholder. An option that is an
    // empty string still counts as found, hence the comparison with undefined.
    const current = this.options().find((option) => option === this.value());
    return current === undefined ? this.placeholder() : this.textOf()(current);
  });

  constructor() {
    addIcons({ chevronDown, radioButtonOff, radioButtonOn });
  }

  async open(trigger?: Event): Promise<void> {
    const entries = this.options().map((option) => {
      const isCurrent = option === this.value();
      return {
        text: this.textOf()(option),
        icon: isCurrent ? 'radio-button-on' : 'radio-button-off',
        cssClass: isCurrent ? 'secondary' : undefined,
        htmlAttributes: { 'aria-current': String(isCurrent) },
        // Nothing compares the option with the present value, so picking the current one again
        // emits too.
        handler: () => this.chosen.emit(option),
      };
    });
    // An empty header is kept; just a missing one gives way to the label.
    const header = this.header() ?? this.label();
    await this.menus.show({
      header,
      subHeader: this.subHeader(),
      trigger,
      anchor: this.host,
      entries,
      immediate: true,
    });
  }
}
