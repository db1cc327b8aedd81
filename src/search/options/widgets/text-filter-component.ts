/*
 * Collects texts that the user types and shows them as chips. A text lives in `pending` while it
 * is typed; textValueAdded() moves it into the entry if it is valid and empties the field. The
 * chips skip that stage and change the entry directly. Whether a text excludes is part of the text
 * itself, which is why negate() and isNegated() work on plain strings and no separate flag is
 * kept.
 */
import { AsyncPipe, NgTemplateOutlet } from '@angular/common';
import { Component, computed, signal } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonToggle } from '@ionic/angular/ion-toggle';
import { addIcons } from 'ionicons';
import { radioButtonOff, removeCircle, trashOutline } from 'ionicons/icons';
import {
  AutofocusDirective,
  DelayPipe,
  SelectableComponent,
  SelectableFooterTemplateDirective,
  SelectableListTemplateDirective,
  SelectableToolbarButtonsTemplateDirective,
  TruncatePipe,
} from '#ui';
import {
  isBlankText,
  isNegated,
  isValidText,
  negate,
  valuesOf,
  withoutValue,
  withText,
  withTextToggled,
} from '../filter-entries';
import { FilterChipComponent } from './filter-chip-component';
import { FilterRowComponent } from './filter-row-component';
import { FilterWidget, SEARCHABLE_ABOVE } from './filter-widget';

/** Texts that the user types, each of which a card must have or must lack. */
@Component({
  selector: 'app-text-filter',
  imports: [
    AsyncPipe,
    AutofocusDirective,
    DelayPipe,
    FilterChipComponent,
    FilterRowComponent,
    IonButton,
    IonIcon,
    IonToggle,
    NgTemplateOutlet,
    SelectableComponent,
    SelectableFooterTemplateDirective,
    SelectableListTemplateDirective,
    SelectableToolbarButtonsTemplateDirective,
    TruncatePipe,
  ],
  templateUrl: './text-filter-component.html',
  styleUrls: ['./widget.css', './text-filter-component.css'],
})
export class TextFilterComponent extends FilterWidget {
  protected readonly isNegated = isNegated;
  protected readonly values = computed(() => valuesOf(this.entry()));
  protected readonly isSearchable = computed(() => this.count() > SEARCHABLE_ABOVE);

  /** The text that is being typed. */
  protected readonly pending = signal('');
  /**
   * The validator is undefined for a filter that sets none, such as 'text'; 'collector_number'
   * brings its own.
   */
  protected readonly isValid = computed(() =>
    isValidText(this.pending(), this.options().validator),
  );
  /**
   * Keeps an empty field from being marked as an error before anything is typed.
   */
  protected readonly isWrong = computed(() => !this.isValid() && !isBlankText(this.pending()));

  constructor() {
    super();
    addIcons({ radioButtonOff, removeCircle, trashOutline });
  }

  protected plain(text: string): string {
    return negate(text, false);
  }

  protected textValueAdded(): void {
    // submit() calls this whatever the field holds, so the check has to stand here. A rejected
    // text stays in `pending` and can be corrected.
    if (!this.isValid()) return;
    const { combinatorDefault } = this.options();
    this.write(withText(this.group(), this.pending(), this.entry(), combinatorDefault));
    // Follows the write, which still needs the text.
    this.pending.set('');
  }

  protected submit(event: Event, field: HTMLInputElement): void {
    // Keeps the browser from sending the form and loading a new page.
    event.preventDefault();
    this.textValueAdded();
    // The binding misses a text that is typed and taken between two drawings.
    field.value = this.pending();
  }

  /**
   * Changes the text still being typed, not the filter. The focus goes back to the field so that
   * typing can continue.
   */
  protected textValueNegated(on: boolean, field: HTMLInputElement): void {
    this.pending.update((text) => negate(text.trim(), on));
    field.focus();
  }

  /**
   * The counterpart for a text already in the entry: it takes effect on the search at once.
   */
  protected filterTextValueNegated(text: string): void {
    this.write(withTextToggled(this.group(), text, this.entry()));
  }

  protected removeFilterValue(text: string): void {
    this.write(withoutValue(this.group(), text, this.entry()));
  }
}
