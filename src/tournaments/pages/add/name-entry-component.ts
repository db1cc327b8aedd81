import {
  booleanAttribute,
  Component,
  computed,
  type ElementRef,
  input,
  output,
  signal,
  viewChild,
} from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { addOutline, alertOutline } from 'ionicons/icons';
import { NavFiltersComponent, SearchBarComponent } from '#ui';

/** Takes players' names one after another, and keeps the focus for the next. */
@Component({
  selector: 'app-name-entry',
  imports: [IonIcon, NavFiltersComponent, SearchBarComponent],
  templateUrl: './name-entry-component.html',
  styleUrl: './name-entry-component.css',
})
export class NameEntryComponent {
  /** Asked at the moment of adding: a fast typist is ahead of any input that is drawn. */
  readonly isFree = input.required<(name: string) => boolean>();
  /** As a search bar, for the footer of a sheet. */
  readonly bar = input(false, { transform: booleanAttribute });
  readonly added = output<string>();

  private readonly searchBar = viewChild(SearchBarComponent);
  private readonly field = viewChild<ElementRef<HTMLInputElement>>('field');

  protected readonly placeholder = 'Name (Jace Beleren)';
  protected readonly name = signal('');
  protected readonly isTaken = computed(() => !this.isFree()(this.name()));
  protected readonly isValid = computed(() => !!this.name().trim() && !this.isTaken());
  protected readonly icon = computed(() => (this.isTaken() ? 'alert-outline' : 'add-outline'));

  constructor() {
    addIcons({ addOutline, alertOutline });
  }

  /** Adds the typed name if there is a valid one, and takes the focus either way. */
  submit(event?: Event): void {
    event?.preventDefault();
    if (this.isValid()) {
      const name = this.name().trim();
      this.clear();
      this.added.emit(name);
    }
    this.focus();
  }

  focus(): void {
    void this.searchBar()?.setFocus();
    this.field()?.nativeElement.focus();
  }

  protected onKey(event: KeyboardEvent): void {
    if (event.key === 'Enter' && !event.isComposing) this.submit(event);
  }

  /** The bar hears Enter anywhere on the page, also on a button that is to do something else. */
  protected onBarEnter(): void {
    if (this.searchBar()?.isFocused() && this.name()) this.submit();
  }

  private clear(): void {
    this.name.set('');
    void this.searchBar()?.clear();
    const field = this.field()?.nativeElement;
    if (field) field.value = '';
  }
}
