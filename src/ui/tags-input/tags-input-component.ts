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
import { BehaviorSubject } from 'rxjs';
import { PlatformService } from '#core';
import { DomEvents, Objects } from '#util';
import { FormControlBase, provideFormControl } from '../forms';
import { TagChipComponent } from './tag-chip-component';

type WrittenTags = readonly (string | null | undefined)[] | null | undefined;

/** Any text switches these on, so an attribute without a value does too. */
function presence(value: unknown): boolean {
  return typeof value === 'string' || !!value;
}

/** A form field that edits a list of short tags. */
@Component({
  selector: 'qv-tags-input',
  imports: [TagChipComponent],
  templateUrl: './tags-input-component.html',
  styleUrl: './tags-input-component.css',
  providers: [provideFormControl(TagsInputComponent)],
  host: { '[class.focused]': 'focused()', '(click)': 'onClick($event)' },
})
export class TagsInputComponent extends FormControlBase<string[]> implements OnChanges {
  readonly boundValue = input<WrittenTags>([], { alias: 'value' });
  readonly color = input<string | null>();
  readonly mode = input(inject(PlatformService).getMode());
  readonly placeholder = input('+Tag');
  readonly type = input('text');
  /** Typing this one character ends a tag. */
  readonly separatorStr = input<string | null>(',');
  readonly maxTags = input(-1, { transform: (count: unknown) => numberAttribute(count, -1) });
  readonly maxTagLength = input(0, { transform: (count: unknown) => numberAttribute(count, 0) });
  /** Refuse duplicates on Enter and `addTag` too; the separator never adds one. */
  readonly once = input(false, { transform: presence });
  readonly sort = input(false, { transform: presence });
  readonly full = input(false, { transform: booleanAttribute });
  readonly hideRemove = input(false, { transform: booleanAttribute });
  readonly canEnterAdd = input(true, { transform: booleanAttribute });
  readonly canBackspaceRemove = input(true, { transform: booleanAttribute });
  readonly verifyMethod = input<((text: string) => unknown) | null>();
  readonly sanitizeMethod = input<((tag: string) => string) | null>();

  readonly tagAdded = output<string>();
  readonly tagRemoved = output<string>();
  readonly tagsChanged = output<string[]>();
  readonly ionFocus = output<string[]>();
  readonly ionBlur = output<string[]>();

  private readonly validity = new BehaviorSubject(true);
  /** Whether the text being typed could become a tag. */
  readonly valid$ = this.validity.asObservable();

  private readonly field = viewChild<ElementRef<HTMLInputElement>>('field');
  private readonly tags = signal<readonly string[]>([]);
  private buffer = '';
  /** The text before the last change, which keeps a Backspace from also taking a tag. */
  private previousBuffer = '';
  /** Cleaning changed a written list before there was a form to tell. */
  private cleanedUnreported = false;

  protected readonly focused = signal(false);
  protected readonly invalid = signal(false);
  /** Keyed by text and occurrence, so that a chip keeps its random colour as others come and go. */
  protected readonly chips = computed(() =>
    this.tags().map((tag, index, tags) => {
      const occurrence = tags.slice(0, index).filter((other) => other === tag).length;
      return { tag, key: `${occurrence}:${tag}` };
    }),
  );

  get value(): string[] {
    return [...this.tags()];
  }

  get valid(): boolean {
    return this.validity.value;
  }

  ngOnChanges(changes: SimpleChanges): void {
    if (changes['boundValue']) this.writeValue(this.boundValue());
    else if (changes['sort'] && this.sort()) this.tags.update((tags) => [...tags].sort());
  }

  /** Opening a form must not mark it changed, so it hears of a written list only if that was cleaned. */
  writeValue(tags: WrittenTags): void {
    this.tags.set(this.clean(tags));
    this.cleanedUnreported = !Objects.areDeeplyEqual(this.tags(), tags ?? []);
    if (this.cleanedUnreported) this.reportChange(this.value);
  }

  override registerOnChange(listener: (tags: string[]) => void): void {
    super.registerOnChange(listener);
    if (this.cleanedUnreported) listener(this.value);
    this.cleanedUnreported = false;
  }

  setValue(tags: WrittenTags): void {
    this.writeValue(tags);
  }

  isFull(): boolean {
    return this.full() || this.atLimit();
  }

  addTag(text: string): void {
    if (!this.canEnterAdd()) return;
    if (this.verify(text) && !(this.once() && this.has(text))) this.add(text);
    this.setText('');
  }

  /** -1 removes the last tag. */
  removeTag(index: number): void {
    const tags = this.value;
    const [removed] = index >= -1 ? tags.splice(index, 1) : [];
    if (removed === undefined) return;
    this.change(tags);
    this.tagRemoved.emit(removed);
    this.tagsChanged.emit(this.value);
  }

  focus(): void {
    if (this.focused() || this.isDisabled()) return;
    this.focused.set(true);
    this.field()?.nativeElement.focus();
    this.ionFocus.emit(this.value);
  }

  blur(): void {
    if (!this.focused()) return;
    this.focused.set(false);
    this.field()?.nativeElement.blur();
    this.ionBlur.emit(this.value);
  }

  protected onClick(event: Event): void {
    event.stopPropagation();
    this.focus();
  }

  protected onInput(text: string): void {
    const before = this.buffer;
    const separator = this.separatorStr();
    // More than one part is finished only when a list is pasted.
    const finished = separator?.length === 1 ? text.split(separator) : [text];
    const rest = this.cut(finished.pop() ?? '');
    let refused = '';
    for (const candidate of finished.map((part) => this.cut(part).trim())) {
      if (this.verify(candidate) && !this.has(candidate)) this.add(candidate);
      else refused = candidate || refused;
    }
    this.setText(finished.length ? rest.trimStart() || refused : rest);
    if (!finished.length) this.previousBuffer = before;
  }

  protected onEnter(event: Event): void {
    if (!this.canEnterAdd() || (event as KeyboardEvent).isComposing) return;
    DomEvents.stopPropagation(event);
    const text = this.buffer.trim();
    if (!(this.once() && this.has(text))) this.addTag(text);
  }

  protected onBackspace(event: Event): void {
    event.preventDefault();
    if (this.buffer) return;
    if (this.canBackspaceRemove() && !this.previousBuffer) this.removeTag(-1);
    this.previousBuffer = '';
  }

  private setText(text: string): void {
    this.buffer = text;
    this.previousBuffer = '';
    const field = this.field()?.nativeElement;
    if (field && field.value !== text) field.value = text;
    this.invalid.set(!!text.trim() && (this.tags().includes(text) || !this.verify(text)));
    this.validity.next(!this.invalid());
  }

  private cut(text: string): string {
    const limit = this.maxTagLength();
    return limit > 0 && text.trim().length > limit ? text.trim().slice(0, limit) : text;
  }

  private verify(text: string): boolean {
    return !!text.trim() && !!(this.verifyMethod() ?? Boolean)(text);
  }

  /** Compares the text as it would be stored, or cleaning could turn it into a duplicate. */
  private has(text: string): boolean {
    return this.clean([text.trim()]).some((tag) => this.tags().includes(tag));
  }

  private atLimit(): boolean {
    return this.maxTags() !== -1 && this.tags().length >= this.maxTags();
  }

  private add(text: string): void {
    if (this.atLimit()) return;
    this.change([...this.tags(), text.trim()]);
    this.tagAdded.emit(text);
    this.tagsChanged.emit(this.value);
  }

  private change(tags: readonly string[]): void {
    this.tags.set(this.clean(tags));
    this.reportChange(this.value);
    this.reportTouch();
  }

  private clean(written: WrittenTags): string[] {
    const sanitize = this.sanitizeMethod();
    const tags = (written ?? []).flatMap((tag) => (tag && (sanitize ? sanitize(tag) : tag)) || []);
    return this.sort() ? tags.sort() : tags;
  }
}
