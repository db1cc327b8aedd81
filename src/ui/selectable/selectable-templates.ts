// Marks for the templates that a page may put into a select box, with the contexts they get.

import { Directive } from '@angular/core';

/** `value`: the chosen item, or the list of them. */
@Directive({ selector: 'ng-template[selectableValueTemplate]' })
export class SelectableValueTemplateDirective {}

/** `item`, `isItemSelected`; the same for the two below. */
@Directive({ selector: 'ng-template[selectableItemTemplate]' })
export class SelectableItemTemplateDirective {}

@Directive({ selector: 'ng-template[selectableItemEndTemplate]' })
export class SelectableItemEndTemplateDirective {}

@Directive({ selector: 'ng-template[selectableItemIconTemplate]' })
export class SelectableItemIconTemplateDirective {}

@Directive({ selector: 'ng-template[selectableTitleTemplate]' })
export class SelectableTitleTemplateDirective {}

@Directive({ selector: 'ng-template[selectablePlaceholderTemplate]' })
export class SelectablePlaceholderTemplateDirective {}

/** `groups`, `items` (of the first group), `selectable`. */
@Directive({ selector: 'ng-template[selectableListTemplate]' })
export class SelectableListTemplateDirective {}

@Directive({ selector: 'ng-template[selectableMessageTemplate]' })
export class SelectableMessageTemplateDirective {}

/** `group`; the same for the one below. */
@Directive({ selector: 'ng-template[selectableGroupTemplate]' })
export class SelectableGroupTemplateDirective {}

@Directive({ selector: 'ng-template[selectableGroupEndTemplate]' })
export class SelectableGroupEndTemplateDirective {}

@Directive({ selector: 'ng-template[selectableCloseButtonTemplate]' })
export class SelectableCloseButtonTemplateDirective {}

@Directive({ selector: 'ng-template[selectableSelectAllButtonTemplate]' })
export class SelectableSelectAllButtonTemplateDirective {}

@Directive({ selector: 'ng-template[selectableToolbarButtonsTemplate]' })
export class SelectableToolbarButtonsTemplateDirective {}

@Directive({ selector: 'ng-template[selectableSearchFailTemplate]' })
export class SelectableSearchFailTemplateDirective {}

/** `item` (the pending one, or null), `isAdd`. */
@Directive({ selector: 'ng-template[selectableAddItemTemplate]' })
export class SelectableAddItemTemplateDirective {}

@Directive({ selector: 'ng-template[selectableFooterTemplate]' })
export class SelectableFooterTemplateDirective {}

@Directive({ selector: 'ng-template[selectableHeaderTemplate]' })
export class SelectableHeaderTemplateDirective {}
