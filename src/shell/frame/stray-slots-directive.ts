import {
  afterEveryRender,
  DestroyRef,
  Directive,
  inject,
  isDevMode,
  TemplateRef,
} from '@angular/core';

/**
 * Wraps a frame's default `<ng-content />`, which is never shown. Angular drops a child whose slot
 * the frame lacks without a word, so in development each such child is reported once.
 */
@Directive({ selector: 'ng-template[qvStraySlots]' })
export class StraySlotsDirective {
  constructor() {
    if (!isDevMode()) return;
    const view = inject(TemplateRef).createEmbeddedView(undefined);
    inject(DestroyRef).onDestroy(() => view.destroy());
    const reported = new WeakSet<Element>();
    afterEveryRender(() => {
      for (const node of view.rootNodes) {
        if (!(node instanceof Element) || !node.slot || reported.has(node)) continue;
        reported.add(node);
        console.error(
          `<${node.localName} slot="${node.slot}"> is not shown: the frame has no such slot, ` +
            'or the element shares an @if or @for block with others.',
        );
      }
    });
  }
}
