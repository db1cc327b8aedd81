/*
 * Shows the ticked values as one line on a button and edits them in an alert with checkboxes. The
 * parent owns the list: `open` builds the boxes from `value`, and OK emits a whole new list that
 * the parent must pass back in. Until then the button shows the old one.
 */
import { Component, computed, inject, input, output } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { chevronDown } from 'ionicons/icons';
import { Strings } from '#util';
import { hostElement } from '../events';
import { ignoreCancel, PromptsService } from '../prompts';

/** Any number of a few values, ticked in an alert. It looks like `qv-choice`. */
@Component({
  selector: 'qv-multi-choice',
  imports: [IonIcon],
  template: `
    <button
      type="button"
      aria-haspopup="dialog"
      [attr.aria-label]="label() + ': ' + text()"
      (click)="open()"
    >
      <span class="q-cut">{{ text() }}</span>
      <ion-icon aria-hidden="true" name="chevron-down" />
    </button>
  `,
  styleUrl: './choice-component.css',
})
export class MultiChoiceComponent {
  readonly options = input.required<readonly string[]>();
  readonly value = input.required<readonly string[]>();
  /** The name for screen readers, and the header of the alert. */
  readonly label = input.required<string>();
  readonly placeholder = input.required<string>();
  readonly subHeader = input<string>();
  readonly textOf = input<(option: string) => string>(Strings.capitalizeFirst);
  readonly chosen = output<string[]>();

  private readonly host = hostElement();
  private readonly prompts = inject(PromptsService);

  protected readonly text = computed(() => {
    // The order is that of `value`, not of `options`, and a value without an option is still
    // shown. An empty list joins to an empty text, which gives the placeholder.
    const texts = this.value().map((option) => this.textOf()(option));
    return texts.join(', ') || this.placeholder();
  });

  constructor() {
    addIcons({ chevronDown });
  }

  async open(): Promise<void> {
    // A value that is no longer an option gets no checkbox here.
    const inputs = this.options().map((option) => ({
      type: 'checkbox' as const,
      label: this.textOf()(option),
      value: option,
      checked: this.value().includes(option),
    }));
    // Only the OK button emits; a rejected prompt goes to `ignoreCancel` and leaves the value
    // alone.
    await this.prompts
      .promptChoice({
        header: this.label(),
        subHeader: this.subHeader(),
        anchor: this.host,
        inputs,
        cancelVisible: true,
        buttons: [
          { text: 'OK', role: 'default', handler: (values: string[]) => this.chosen.emit(values) },
        ],
      })
      .catch(ignoreCancel);
  }
}
