/*
 * Renders its template once and, at each change of the input, puts the value into that view's
 * context as both `$implicit` and `ngVar`.
 */
import {
  Directive,
  inject,
  input,
  type OnChanges,
  TemplateRef,
  ViewContainerRef,
} from '@angular/core';
import { Objects } from '#util';

export interface NgVarContext<T> {
  $implicit: T;
  ngVar: T;
}

/** Names a value for a block of a template. */
@Directive({ selector: '[ngVar]' })
export class NgVarDirective<T> implements OnChanges {
  readonly ngVar = input.required<T>();

  private readonly context: Partial<NgVarContext<T>> = {};
  private readonly view = inject(ViewContainerRef).createEmbeddedView(
    inject(TemplateRef),
    this.context,
  );

  static ngTemplateContextGuard<T>(
    _directive: NgVarDirective<T>,
    _context: unknown,
  ): _context is NgVarContext<T> {
    return true;
  }

  ngOnChanges(): void {
    const value = this.ngVar();
    // Has to compare before the next line overwrites the old value. A deeply equal value is still
    // stored, but doesn't mark the view.
    if (!Objects.areDeeplyEqual(value, this.context.ngVar)) this.view.markForCheck();
    this.context.$implicit = this.context.ngVar = value;
  }
}
