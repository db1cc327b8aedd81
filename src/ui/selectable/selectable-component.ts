/*
 * Holds the whole state of a select box, for the field and for its dialog. A value from a form or
 * from the `value` input lands in `stored`; the field shows it through `chosen`, and `draft`
 * starts from it. Taps in the dialog change only the draft, until `write` turns it into the new
 * value, stores it and reports it. When the dialog goes, `closed` sets the draft back to what is
 * stored and clears the search. Items and values are matched by `keyOf` throughout.
 */
import { NgTemplateOutlet } from '@angular/common';
import {
  afterNextRender,
  Component,
  computed,
  inject,
  Injector,
  linkedSignal,
  type OnChanges,
  type OnDestroy,
  output,
  signal,
  type SimpleChanges,
} from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { chevronDown } from 'ionicons/icons';
import { BehaviorSubject } from 'rxjs';
import { PlatformService } from '#core';
import { equal, Strings } from '#util';
import { hostElement } from '../events';
import { provideFormControl } from '../forms';
import { firstLineOf } from './first-line-of';
import { groupItems, itemField } from './selectable-items';
import { SelectableOptions } from './selectable-options';

/**
 * What `onChange` carries. An emptied selection gives null as the value in single mode and an
 * empty list in multiple mode.
 */
export interface SelectableChange<T> {
  /** Values in place of items with `shouldStoreItemValue`. */
  value: T | T[] | null;
  /** The chosen items as a list, whatever the mode. */
  items: T[];
}

/** A field that shows a selection and opens a dialog to change it. The dialog loads on first use. */
@Component({
  selector: 'qv-selectable',
  imports: [IonIcon, NgTemplateOutlet],
  providers: [provideFormControl(SelectableComponent)],
  templateUrl: './selectable-component.html',
  styleUrl: './selectable-component.css',
  host: {
    class: 'selectable',
    '[class]': 'placeClasses()',
    '[class.selectable-is-multiple]': 'isMultiple()',
    '[class.selectable-has-value]': 'chosen().length',
    '[class.selectable-has-placeholder]': 'hasPlaceholder()',
    '[class.selectable-is-enabled]': 'isEnabled()',
    '[class.selectable-can-clear]': 'canClear()',
  },
})
export class SelectableComponent<T> extends SelectableOptions<T> implements OnChanges, OnDestroy {
  private readonly host = hostElement();
  private readonly injector = inject(Injector);
  private readonly mode = inject(PlatformService).getMode();

  readonly itemsChange = output<T[]>();
  readonly onChange = output<SelectableChange<T>>();
  /**
   * Fires for a tap on one item. Ticking many through `toggleItems` does not fire it.
   */
  readonly onSelect = output<{ item: T; isSelected: boolean }>();
  readonly onClear = output<{ items: T[] }>();
  readonly onOpen = output();
  readonly onClose = output();
  readonly onSearch = output<{ text: string }>();
  readonly onSearchSuccess = output<{ text: string }>();
  readonly onSearchFail = output<{ text: string }>();
  readonly onInfiniteScroll = output<{ text: string }>();
  /**
   * Emitted by the dialog, once the pending item is null and the entry panel has been asked for.
   */
  readonly onAddItem = output();
  readonly onSaveItem = output<{ item: T }>();
  readonly onDeleteItem = output<{ item: T }>();

  /**
   * Local additions by `addItem` last until the page binds another list, which replaces them.
   */
  private readonly allItems = linkedSignal(() => this.items() ?? []);
  // A copy of the same value must not undo what the user has ticked meanwhile.
  private readonly stored = linkedSignal(this.value, { equal });
  /**
   * Only null and undefined mean no selection: 0 and an empty text become a list of one.
   */
  private readonly storedList = computed(() => {
    const value = this.stored();
    return (value == null ? [] : Array.isArray(value) ? value : [value]) as T[];
  });
  /** The written selection. An entry that is not among the items stays as it was given. */
  protected readonly chosen = computed(() => this.resolve(this.storedList()));
  /** The items ticked in the dialog, by key. */
  private readonly draft = linkedSignal(() => this.byKey(this.storedList()));
  /**
   * In the order of ticking, since a Map keeps its insertion order.
   */
  readonly selectedItems = computed(() => this.resolve([...this.draft().values()]));
  private readonly itemsByKey = computed(() => this.byKey(this.allItems()));
  /**
   * Matched by key, so a copy of an item disables it too when there is a value field.
   */
  private readonly disabledByKey = computed(() => this.byKey(this.disabledItems() ?? []));

  readonly searchText = signal('');
  readonly filteredGroups = computed(() =>
    groupItems(this.matchingItems(), this.groupValueField(), this.groupTextField()),
  );
  /**
   * Follows the groups, not the input: items of the types core, expansion, core come out as first,
   * third, second.
   */
  readonly filteredItems = computed(() => this.filteredGroups().flatMap(({ items }) => items));
  private readonly selectableItems = computed(() =>
    this.filteredItems().filter((item) => !this.isItemDisabled(item)),
  );
  /**
   * Disabled items do not count, and with nothing to select this is false.
   */
  readonly isAnyItemUnselected = computed(() =>
    this.selectableItems().some((item) => !this.isItemSelected(item)),
  );
  /** Whether the page still owes its answer. New items are one. */
  readonly isSearching = signal(false);
  readonly isLoadingMore = signal(false);

  /**
   * Null stands for a new entry, an item for one being edited. A late subscriber still gets the
   * current one.
   */
  private readonly pendingItem = new BehaviorSubject<T | null>(null);
  readonly itemToAdd$ = this.pendingItem.asObservable();
  private readonly adding = signal(false);
  /** A page that has its entry form in the list template has no panel to show. */
  readonly isAddItemTemplateVisible = computed(() => this.adding() && !!this.addItemTemplate());

  readonly label = signal('');
  readonly isOpened = signal(false);
  /**
   * Set from the start of `open` until `closed`, so it also tells that a dialog is loading or
   * showing.
   */
  private modal?: Promise<HTMLIonModalElement>;
  private destroyed = false;

  protected readonly placeClasses = signal([`selectable-${this.mode}`]);
  protected readonly isEnabled = computed(() => this.enabled() && !this.isDisabled());
  protected readonly hasPlaceholder = computed(
    () => !this.isValueDisplayEnabled() || !this.chosen().length,
  );
  /**
   * With the label 'Set' and two chosen items this gives 'Set: Ninth Door, Starling'. An empty
   * label is left out together with its colon.
   */
  protected readonly description = computed(() => {
    const selection = this.chosen()
      .map((item) => this.formatItem(item))
      .join(', ');
    return [this.label(), selection || this.placeholder() || 'Select'].filter(Boolean).join(': ');
  });

  constructor() {
    super();
    addIcons({ chevronDown });
    // The label is looked up among the host's ancestors, so the host must be in the page first.
    afterNextRender(() => this.readLabel());
  }

  ngOnChanges({ items }: SimpleChanges): void {
    if (!items) return;
    // The inputs are already set here, so `endSearch` judges the new items. Without a pending
    // search no outcome is reported.
    if (this.isSearching()) this.endSearch();
    this.endInfiniteScroll();
  }

  ngOnDestroy(): void {
    // Must come before closing: `closed` and `open` check it, because an output throws when it
    // emits after its component is destroyed.
    this.destroyed = true;
    void this.close();
  }

  writeValue(value: unknown): void {
    // An equal value changes nothing. Any other also resets the draft, which is linked to the
    // stored list.
    this.stored.set(value);
  }

  async open(): Promise<void> {
    if (this.modal || !this.isEnabled()) return;
    // Read again because the label may have changed since the first render, and the dialog takes
    // its name from it.
    this.readLabel();
    this.isOpened.set(true);
    // Assigned before the first await, so a second tap during loading returns at the guard above.
    this.modal = import('./create-selectable-modal').then(({ createSelectableModal }) =>
      createSelectableModal(this, this.injector),
    );
    try {
      const modal = await this.modal;
      // Registered before presenting, so that a dismissal from the backdrop cleans up just like
      // one from `close`.
      void modal.onDidDismiss().then(() => this.closed());
      // Not awaited yet: `onOpen` fires as the dialog starts to appear, not after its animation.
      const presented = modal.present();
      if (!this.destroyed) this.onOpen.emit();
      await presented;
    } catch (error) {
      // Forgets the failed dialog, or the guard would block every later attempt to open.
      this.closed();
      throw error;
    }
  }

  /** Closes the dialog and drops any unconfirmed selection. */
  async close(): Promise<void> {
    // Waits for a dialog that is still being created, and does nothing when there is none. The
    // state is reset by `closed`, after the dismissal.
    await (await this.modal)?.dismiss();
  }

  formatItem(item: T): string {
    return String(itemField(item, this.itemTextField() ?? this.itemValueField()) ?? '');
  }

  /**
   * Gives an item and its stored value the same key: with the field 'code', both `{ code: 'nin' }`
   * and the plain 'nin' yield 'nin'. Without a field the item is its own key.
   */
  keyOf(item: T): unknown {
    return itemField(item, this.itemValueField());
  }

  isItemSelected(item: T): boolean {
    return this.draft().has(this.keyOf(item));
  }

  isItemDisabled(item: T): boolean {
    return this.disabledByKey().has(this.keyOf(item));
  }

  /** Handles a tap on an item. */
  select(item: T): void {
    if (this.isItemDisabled(item)) return;
    // In single mode a tap on the chosen item chooses it again; only `clear` empties the
    // selection.
    const isSelected = !this.isMultiple() || !this.isItemSelected(item);
    if (this.isMultiple()) this.toggleItems(isSelected, [item]);
    else this.draft.set(this.byKey([item]));
    // Before the confirmation, so that `onSelect` precedes `onChange`.
    this.onSelect.emit({ item, isSelected });
    if (!this.isMultiple() && !this.hasConfirmButton()) this.confirm();
  }

  /** Ticks or unticks items: by default all that match the search and are not disabled. */
  toggleItems(selected: boolean, items: readonly T[] = this.selectableItems()): void {
    // A changed copy, since a signal would not notice a change inside the same Map.
    const draft = new Map(this.draft());
    for (const item of items) {
      if (selected) draft.set(this.keyOf(item), item);
      else draft.delete(this.keyOf(item));
    }
    this.draft.set(draft);
  }

  confirm(): void {
    // Must precede the closing, which sets the draft back to the stored value.
    this.write();
    void this.close();
  }

  /**
   * Removes disabled items too. In multiple mode the emptied draft still waits for the
   * confirmation, unless clearing also closes.
   */
  clear(): void {
    const items = this.selectedItems();
    this.draft.set(new Map());
    this.onClear.emit({ items });
    if (this.shouldCloseOnClear()) this.confirm();
    else if (!this.isMultiple()) this.write();
  }

  filterItems(text: string): void {
    // A repeated text would start the same search again. This also keeps `closed` from reporting
    // one when nothing was typed.
    if (text === this.searchText()) return;
    this.searchText.set(text);
    if (this.isOnSearchEnabled()) {
      this.isSearching.set(true);
      this.onSearch.emit({ text });
    } else {
      this.endSearch();
    }
  }

  endSearch(): void {
    this.isSearching.set(false);
    // The list is computed on reading, so it already reflects the current text and items.
    const outcome = this.filteredItems().length ? this.onSearchSuccess : this.onSearchFail;
    outcome.emit({ text: this.searchText() });
  }

  getMoreItems(): void {
    this.isLoadingMore.set(true);
    this.onInfiniteScroll.emit({ text: this.searchText() });
  }

  endInfiniteScroll(): void {
    this.isLoadingMore.set(false);
  }

  showAddItemTemplate(): void {
    this.adding.set(true);
  }

  hideAddItemTemplate(): void {
    this.adding.set(false);
  }

  setItemToAdd(item?: T | null): void {
    this.pendingItem.next(item ?? null);
  }

  /** Puts a new item first, for a page that binds `[(items)]`. */
  addItem(item: T): void {
    this.allItems.update((items) => [item, ...items]);
    this.itemsChange.emit([...this.allItems()]);
  }

  /**
   * A blank text matches all, and so does any text when the page searches, since its items are the
   * result. The page's own filter gets a copy it may sort; if it returns null or undefined, the
   * pattern decides.
   */
  private matchingItems(): readonly T[] {
    const text = this.searchText().trim();
    const items = this.allItems();
    if (!text || this.isOnSearchEnabled()) return items;
    const pattern = Strings.generateFuzzyRegex(text);
    return (
      this.searchFilterFn()?.(text, [...items]) ??
      items.filter((item) => pattern.test(this.formatItem(item)))
    );
  }

  private write(): void {
    const items = this.selectedItems();
    const entries = this.shouldStoreItemValue()
      ? items.map((item) => this.keyOf(item) as T)
      : items;
    const value = this.isMultiple() ? entries : (entries[0] ?? null);
    // Stored before it is reported, so a form that writes the same value back changes nothing.
    this.stored.set(value);
    this.reportChange(value);
    this.onChange.emit({ value, items });
  }

  private closed(): void {
    this.modal = undefined;
    if (this.destroyed) return;
    this.isOpened.set(false);
    // Set by hand: the link resets the draft only when the stored list changes, which dropped
    // ticks do not cause.
    this.draft.set(this.byKey(this.storedList()));
    this.filterItems('');
    this.hideAddItemTemplate();
    this.setItemToAdd(null);
    this.reportTouch();
    this.onClose.emit();
  }

  private readLabel(): void {
    const label = this.host.closest('ion-item')?.querySelector('ion-label');
    this.label.set(firstLineOf(label));
    const position = label?.getAttribute('position') ?? 'default';
    const classes = label ? ['has-label', `label-${position}`] : [];
    // In the mode 'ios' a floating label gives 'selectable-ios', 'selectable-has-label' and
    // 'selectable-label-floating'. Without a label only the first remains.
    this.placeClasses.set([this.mode, ...classes].map((name) => `selectable-${name}`));
  }

  private byKey(items: readonly T[]): Map<unknown, T> {
    // Of two entries with one key, the later is kept, in the place of the earlier.
    return new Map(items.map((item) => [this.keyOf(item), item]));
  }

  private resolve(entries: readonly T[]): T[] {
    // Turns a bare key or an old copy into the current item, and leaves an entry without an item
    // as it is.
    return entries.map((entry) => this.itemsByKey().get(this.keyOf(entry)) ?? entry);
  }
}
