/*
 * Lets a page mark each `ng-template` with the display mode that it draws. The card grid queries
 * these directives as content children and renders the `template` of the one that fits its mode,
 * or the default one if a known mode has none.
 */
import { Directive, inject, input, TemplateRef } from '@angular/core';
import type { VirtualItemContext } from '#ui';
import type { Nil } from '#util';

export interface CardGridItemContext<C> extends VirtualItemContext<C> {
  cards: readonly C[];
}

/** Only tells the compiler the type of the cards: `<ng-template [listTemplate]="cards()" let-card>`. */
type TypeHint<C> = readonly C[] | '' | Nil;

@Directive()
export abstract class GridTemplate<C> {
  /**
   * Injection fails on a plain element, since a `TemplateRef` exists just for an `ng-template`.
   */
  readonly template = inject<TemplateRef<CardGridItemContext<C>>>(TemplateRef);

  /**
   * Gives `let-card` the type that the bound hint inferred for `C`. Nothing is checked at run
   * time.
   */
  static ngTemplateContextGuard<C>(
    _directive: GridTemplate<C>,
    _context: unknown,
  ): _context is CardGridItemContext<C> {
    return true;
  }
}

@Directive({ selector: '[defaultTemplate]' })
export class DefaultTemplateDirective<C> extends GridTemplate<C> {
  readonly defaultTemplate = input<TypeHint<C>>();
}

@Directive({ selector: '[listTemplate]' })
export class ListTemplateDirective<C> extends GridTemplate<C> {
  readonly listTemplate = input<TypeHint<C>>();
}

@Directive({ selector: '[visualTemplate]' })
export class VisualTemplateDirective<C> extends GridTemplate<C> {
  readonly visualTemplate = input<TypeHint<C>>();
}

@Directive({ selector: '[compactTemplate]' })
export class CompactTemplateDirective<C> extends GridTemplate<C> {
  readonly compactTemplate = input<TypeHint<C>>();
}

@Directive({ selector: '[arenaTemplate]' })
export class ArenaTemplateDirective<C> extends GridTemplate<C> {
  readonly arenaTemplate = input<TypeHint<C>>();
}
