import {
  booleanAttribute,
  Component,
  computed,
  type ElementRef,
  inject,
  input,
  numberAttribute,
  type OnChanges,
  output,
  signal,
  type SimpleChanges,
  viewChild,
} from '@angular/core';
import { outputFromObservable, takeUntilDestroyed, toObservable } from '@angular/core/rxjs-interop';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { close, refresh, search } from 'ionicons/icons';
import { BehaviorSubject, distinctUntilChanged, map, skip } from 'rxjs';
import { PlatformService } from '#core';
import { DomEvents } from '#util';
import { AutofocusDirective } from '../directives';
import { DocumentEvents, hostElement, ScopedTimer } from '../events';
import { KeyboardHandOff } from './keyboard-hand-off';
import { SearchFocus } from './search-focus';

/** The one search and filter field: it reports its text after a pause and answers to Ctrl+F. */
@Component({
  selector: 'qv-search-bar',
  imports: [AutofocusDirective, IonIcon],
  templateUrl: './search-bar-component.html',
  styleUrl: './search-bar-component.css',
  host: {
    role: 'search',
    '[class.searchbar--has-focus]': 'focusEffect() && focus.focused()',
    '[attr.autofocus]': 'null',
    '[hidden]': 'hidden()',
  },
})
export class SearchBarComponent implements OnChanges {
  /** The hardware-keyboard mode of installed web apps on iOS, shared by all bars. */
  static KEYBOARD_FOCUS_ENABLED = true;

  private readonly platform = inject(PlatformService);
  private readonly inDesktopBrowser = this.platform.isDesktop() && !this.platform.isNative();

  /** Sets the text and reports it. What the user has typed is read from `value`. */
  readonly boundValue = input<string | null | undefined>(null, { alias: 'value' });
  readonly placeholder = input<string | null>();
  readonly debounce = input(this.inDesktopBrowser ? 300 : 500, { transform: numberAttribute });
  /** False reports the text only on Enter and on leaving the field. */
  readonly autosubmit = input(true, { transform: booleanAttribute });
  readonly blurOnEnter = input(true, { transform: booleanAttribute });
  readonly focusOnHotkey = input(true, { transform: booleanAttribute });
  readonly selectOnFocus = input(true, { transform: booleanAttribute });
  readonly focusEffect = input(true, { transform: booleanAttribute });
  readonly autofocus = input(this.inDesktopBrowser, { transform: booleanAttribute });
  readonly autocomplete = input<string | null>();
  readonly autocorrect = input<string | null>();
  readonly spellcheck = input(false, { transform: booleanAttribute });
  readonly type = input('search');
  readonly inputmode = input('search');
  readonly enterkeyhint = input<string | null>();
  readonly color = input<string | null>();
  readonly disabled = input(false, { transform: booleanAttribute });
  readonly hidden = input(false, { transform: booleanAttribute });
  readonly invalid = input(false, { transform: booleanAttribute });
  readonly clearIcon = input<string | null>();
  readonly searchIcon = input<string | null>();
  readonly cancelButtonIcon = input<string | null>();
  /** When the start button acts; otherwise only the search icon stands in its place. */
  readonly showCancelButton = input<'always' | 'focus' | 'never' | boolean>('always');

  private readonly reported = new BehaviorSubject<string | null>(null);
  readonly value$ = this.reported.pipe(distinctUntilChanged());

  readonly valueChanged = outputFromObservable(
    this.value$.pipe(
      skip(1),
      map((text) => text ?? ''),
    ),
  );
  readonly submitted = output<string>();
  readonly focused = output<SearchBarComponent>();
  readonly coverClicked = output<SearchBarComponent>();
  readonly valueCleared = output<SearchBarComponent>();
  readonly valueReset = output<SearchBarComponent>();
  /** Emits the text that the last keystroke inserted. For the whole text use `valueChanged`. */
  readonly inputChanged = output<string | null>();

  private readonly host = hostElement();
  private readonly keyboard = inject(KeyboardHandOff);
  private readonly field = viewChild<ElementRef<HTMLInputElement>>('field');
  private readonly typingPause = new ScopedTimer();
  protected readonly text = signal('');
  protected readonly focus = new SearchFocus(
    () => this.field()?.nativeElement,
    () => SearchBarComponent.KEYBOARD_FOCUS_ENABLED,
  );
  readonly focused$ = toObservable(this.focus.focused);

  protected readonly hasStartButton = computed(() => {
    const setting = this.showCancelButton();
    return setting === 'focus' ? this.focus.focused() : !!setting && setting !== 'never';
  });
  protected readonly startIcon = computed(() => {
    const idle = this.searchIcon() || 'search';
    if (!this.hasStartButton()) return idle;
    return this.cancelButtonIcon() || (this.text() ? 'refresh' : idle);
  });

  constructor() {
    addIcons({ close, refresh, search });
    inject(DocumentEvents)
      .keysFor(this.host)
      .pipe(takeUntilDestroyed())
      .subscribe((event) => this.onKey(event));
    if (this.keyboard.needed) this.keyboard.showButton(() => this.toggleKeyboard());
  }

  /** The text that was last reported. */
  get value(): string | null {
    return this.reported.value;
  }

  ngOnChanges(changes: SimpleChanges): void {
    const bound = this.boundValue() ?? null;
    // A page that binds our own report back must not undo what has been typed since.
    if (changes['boundValue'] && bound !== this.value) this.write(bound);
  }

  getValue(): string | null {
    return this.value;
  }

  hasValue(): boolean {
    return !!this.value;
  }

  isFocused(): boolean {
    return this.focus.isFocused();
  }

  isBlurred(): boolean {
    return this.focus.isBlurred();
  }

  setFocus(event?: Event | null): Promise<void> {
    event?.stopPropagation();
    return this.focus.focus();
  }

  async clearFocus(event?: Event | null): Promise<true> {
    event?.stopPropagation();
    await this.focus.leave();
    return true;
  }

  /** Gives the focus back to a bar that had it a moment ago, or that takes it by itself. */
  async restoreFocus(event?: Event | null): Promise<true> {
    event?.stopPropagation();
    if (this.isFocused() || this.autofocus()) await this.setFocus();
    return true;
  }

  async clear(event?: Event | null, options: { focus?: boolean | 'restore' } = {}): Promise<void> {
    this.write('');
    if (options.focus === 'restore') await this.restoreFocus(event);
    else if (options.focus) await this.setFocus(event);
  }

  /** Empties the bar. With `focus` it only takes the focus. */
  async reset(focus?: boolean, event?: Event | null): Promise<void> {
    if (focus) return this.setFocus(event);
    this.write('');
    this.valueReset.emit(this);
  }

  toggleKeyboard(event?: Event): void {
    if (!this.keyboard.needed) return;
    event?.preventDefault();
    this.keyboard.removeButton();
    SearchBarComponent.KEYBOARD_FOCUS_ENABLED = !SearchBarComponent.KEYBOARD_FOCUS_ENABLED;
    this.focus.markRoot(SearchBarComponent.KEYBOARD_FOCUS_ENABLED && this.focus.focused());
  }

  protected onInput(event: Event, text: string): void {
    this.focus.stay();
    this.text.set(text);
    this.typingPause.start(this.debounce(), () => {
      this.inputChanged.emit((event as InputEvent).data ?? null);
      if (this.autosubmit()) this.takeText();
    });
  }

  protected onCommit(): void {
    if (!this.autosubmit()) this.takeText();
  }

  protected async onFocus(field: HTMLInputElement): Promise<void> {
    if (!this.focus.onFocus(field)) return;
    const text = field.value;
    this.focused.emit(this);
    await this.focus.settled();
    // Selecting focuses, and must not lay what was typed meanwhile open to the next key.
    if (this.selectOnFocus() && !this.isBlurred() && field.value === text) field.select();
  }

  protected onBlur(field: HTMLInputElement): void {
    if (!this.focus.onBlur() || !this.selectOnFocus()) return;
    if (field.selectionEnd !== null) field.selectionStart = field.selectionEnd;
  }

  protected onStartButton(event: Event): void {
    this.coverClicked.emit(this);
    void (this.text() ? this.clear(event, { focus: 'restore' }) : this.setFocus(event));
  }

  protected onClearButton(event: Event): void {
    DomEvents.stopPropagation(event);
    this.write('');
    this.valueCleared.emit(this);
    void this.clearFocus();
  }

  /** With a text the key only leaves the field. Without one it closes the dialog around it. */
  protected onEscape(event: Event): void {
    if (!this.text() || !this.focus.hasKeys() || (event as KeyboardEvent).isComposing) return;
    DomEvents.stopPropagation(event);
    void this.clearFocus();
  }

  private onKey(event: KeyboardEvent): void {
    if (event.isComposing || this.disabled() || this.host.checkVisibility?.() === false) return;
    const command = event.ctrlKey || event.metaKey;
    if (event.key === 'Enter') {
      if (this.isFocused()) this.takeText();
      if (this.blurOnEnter() || !this.text()) void this.clearFocus(event);
      this.submitted.emit(this.text());
    } else if (event.key === 'Escape' && this.focus.hasKeys()) {
      DomEvents.stopPropagation(event);
      void this.clearFocus();
    } else if (event.code === 'KeyF' && command && !event.shiftKey && this.focusOnHotkey()) {
      DomEvents.stopPropagation(event);
      void this.setFocus();
    } else if (event.code === 'KeyK' && event.metaKey && event.shiftKey) {
      // The mode is shared, so only the first bar that hears the key switches it.
      if (!event.defaultPrevented) this.toggleKeyboard(event);
    }
  }

  private takeText(): void {
    if (this.text() !== (this.value ?? '')) this.reported.next(this.text());
  }

  private write(value: string | null): void {
    this.typingPause.cancel();
    this.text.set(value ?? '');
    // The binding misses a text that is typed and withdrawn between two drawings.
    const field = this.field()?.nativeElement;
    if (field) field.value = this.text();
    this.reported.next(value);
  }
}
