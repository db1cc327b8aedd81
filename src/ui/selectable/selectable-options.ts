/*
 * Declares what a page can configure on a select box: its data, the look of its dialog, searching,
 * buttons and templates. It has no behaviour of its own; the component that extends it derives its
 * state from these signals, and the dialog and its rows reach them through that component. Most
 * options can change at any time, but those for the dialog's frame are read when it is created.
 */
import { booleanAttribute, contentChild, Directive, input, TemplateRef } from '@angular/core';
import type { AnimationBuilder } from '@ionic/core/components';
import { FormControlBase } from '../forms';
import * as marks from './selectable-templates';

type Side = 'start' | 'end';

/** The inputs of a select box. */
@Directive()
export abstract class SelectableOptions<T> extends FormControlBase<unknown> {
  /**
   * Null or nothing counts as an empty list. Each new list also ends a pending search and a
   * pending load.
   */
  readonly items = input<readonly T[] | null>();
  /** The selection, for a select box outside a form. */
  readonly value = input<unknown>();
  /** The field by which items are compared. Without it they are compared by identity. */
  readonly itemValueField = input<string>();
  /**
   * Falls back to the value field, and for plain texts to the item itself.
   */
  readonly itemTextField = input<string>();
  /**
   * Without it all items form one group with an empty title.
   */
  readonly groupValueField = input<string>();
  /** The field of an item that names its group; by default the one it is grouped by. */
  readonly groupTextField = input<string>();
  /**
   * Matched by key. A disabled item cannot be tapped and is skipped when all are selected, but it
   * stays chosen if the value contains it.
   */
  readonly disabledItems = input<readonly T[] | null>();
  /**
   * With this transform the bare attribute counts as true and the text 'false' as false.
   */
  readonly isMultiple = input(false, { transform: booleanAttribute });
  /**
   * The value then holds keys, such as 'nin' for `{ code: 'nin' }`, and `onChange` still delivers
   * the items.
   */
  readonly shouldStoreItemValue = input(false, { transform: booleanAttribute });
  /**
   * Works together with the disabled state of the form: either one keeps the dialog from opening.
   */
  readonly enabled = input(true, { transform: booleanAttribute });
  readonly placeholder = input('');
  /**
   * When off, the field counts as showing its placeholder even while something is chosen.
   */
  readonly isValueDisplayEnabled = input(true, { transform: booleanAttribute });

  /**
   * Taken over when the dialog is created, like the class and the animations below; a change
   * counts from the next opening.
   */
  readonly shouldBackdropClose = input(true, { transform: booleanAttribute });
  readonly modalCssClass = input('');
  readonly modalEnterAnimation = input<AnimationBuilder>();
  readonly modalLeaveAnimation = input<AnimationBuilder>();
  readonly headerColor = input<string>();
  readonly closeButtonText = input('');
  readonly closeButtonSlot = input<Side>('start');
  readonly isSelectAllButtonEnabled = input(false, { transform: booleanAttribute });
  readonly selectAllButtonText = input('Select all');
  readonly selectAllButtonSlot = input<Side>('end');

  readonly canSearch = input(false, { transform: booleanAttribute });
  readonly searchPlaceholder = input('Search');
  readonly searchDebounce = input(150);
  /**
   * Gets the trimmed text and a copy of the items. It is not asked for a blank text, nor when the
   * page searches by itself, and returning nothing falls back to the built-in match.
   */
  readonly searchFilterFn = input<(text: string, items: T[]) => readonly T[]>();
  /** The page searches: it follows `onSearch` and answers with new `items` or `endSearch()`. */
  readonly isOnSearchEnabled = input(false, { transform: booleanAttribute });
  readonly shouldFocusSearchbar = input(false, { transform: booleanAttribute });
  readonly searchFailText = input('No items found.');

  /** The width of an item, in twelfths. */
  readonly grid = input<number | string | null>();
  readonly groupColor = input<string>();
  readonly itemClass = input<string | string[]>('');
  readonly itemIconSlot = input<Side>('start');
  readonly hasVirtualScroll = input(false, { transform: booleanAttribute });
  readonly virtualScrollApproxItemHeight = input<number | null>();
  /** Has no effect: the virtual list shows no headers. */
  readonly virtualScrollHeaderFn = input<unknown>();
  /** The page follows `onInfiniteScroll` and answers with new `items` or `endInfiniteScroll()`. */
  readonly hasInfiniteScroll = input(false, { transform: booleanAttribute });
  readonly hasScrollHint = input(true, { transform: booleanAttribute });

  /**
   * Concerns the offer to clear; calling `clear()` works without it.
   */
  readonly canClear = input(false, { transform: booleanAttribute });
  readonly clearButtonText = input('Clear');
  /**
   * Clearing then writes the empty selection and closes. Otherwise a single choice is written at
   * once while the dialog stays, and a multiple one waits for the confirmation.
   */
  readonly shouldCloseOnClear = input(false, { transform: booleanAttribute });
  /**
   * Without it a tap in single mode writes and closes at once. In multiple mode a tap never writes
   * by itself.
   */
  readonly hasConfirmButton = input(false, { transform: booleanAttribute });
  readonly isConfirmButtonEnabled = input(true, { transform: booleanAttribute });
  readonly confirmButtonText = input('OK');
  readonly canAddItem = input(false, { transform: booleanAttribute });
  readonly addButtonText = input('Add');
  readonly canSaveItem = input(false, { transform: booleanAttribute });
  readonly canDeleteItem = input(false, { transform: booleanAttribute });

  /**
   * The directive only marks the template, so the query reads the `TemplateRef` on the same
   * element. Like those below, it is undefined when the page supplies no such template.
   */
  readonly valueTemplate = contentChild(marks.SelectableValueTemplateDirective, {
    read: TemplateRef,
  });
  readonly itemTemplate = contentChild(marks.SelectableItemTemplateDirective, {
    read: TemplateRef,
  });
  readonly itemEndTemplate = contentChild(marks.SelectableItemEndTemplateDirective, {
    read: TemplateRef,
  });
  readonly itemIconTemplate = contentChild(marks.SelectableItemIconTemplateDirective, {
    read: TemplateRef,
  });
  readonly titleTemplate = contentChild(marks.SelectableTitleTemplateDirective, {
    read: TemplateRef,
  });
  readonly placeholderTemplate = contentChild(marks.SelectablePlaceholderTemplateDirective, {
    read: TemplateRef,
  });
  /**
   * A page may put its entry form in here and leave out the template for adding.
   */
  readonly listTemplate = contentChild(marks.SelectableListTemplateDirective, {
    read: TemplateRef,
  });
  readonly messageTemplate = contentChild(marks.SelectableMessageTemplateDirective, {
    read: TemplateRef,
  });
  readonly groupTemplate = contentChild(marks.SelectableGroupTemplateDirective, {
    read: TemplateRef,
  });
  readonly groupEndTemplate = contentChild(marks.SelectableGroupEndTemplateDirective, {
    read: TemplateRef,
  });
  readonly closeButtonTemplate = contentChild(marks.SelectableCloseButtonTemplateDirective, {
    read: TemplateRef,
  });
  readonly selectAllButtonTemplate = contentChild(
    marks.SelectableSelectAllButtonTemplateDirective,
    { read: TemplateRef },
  );
  readonly toolbarButtonsTemplate = contentChild(marks.SelectableToolbarButtonsTemplateDirective, {
    read: TemplateRef,
  });
  readonly searchFailTemplate = contentChild(marks.SelectableSearchFailTemplateDirective, {
    read: TemplateRef,
  });
  /**
   * Without it the entry panel stays hidden, even after `showAddItemTemplate()`, while the add and
   * save events still fire.
   */
  readonly addItemTemplate = contentChild(marks.SelectableAddItemTemplateDirective, {
    read: TemplateRef,
  });
  readonly footerTemplate = contentChild(marks.SelectableFooterTemplateDirective, {
    read: TemplateRef,
  });
  readonly headerTemplate = contentChild(marks.SelectableHeaderTemplateDirective, {
    read: TemplateRef,
  });
}
