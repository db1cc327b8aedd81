/*
 * Renders one article as a list item with its controls in the end slot, and forwards taps and
 * control events to `ArticleActionsService`. The row keeps no state beyond its inputs and the
 * screen width, so whatever follows a tap is decided in the service.
 */
import { booleanAttribute, Component, inject, input } from '@angular/core';
import { DebouncedClickDirective, mediaSignal } from '#ui';
import type { Article } from '../content-records';
import { ArticleActionsService } from './article-actions-service';
import { ContentItemControlsComponent } from './content-item-controls-component';
import { ContentListItemComponent } from './content-list-item-component';

/** An article as every list shows it: with its controls, and each tap led to its action. */
@Component({
  selector: 'qv-article-row',
  imports: [ContentItemControlsComponent, ContentListItemComponent, DebouncedClickDirective],
  template: `
    <qv-content-list-item
      [article]="article()"
      [score]="article().score"
      [imageMode]="isWide() ? 'thumbnail' : 'avatar'"
      [showChannelName]="isWide()"
      [showSeparator]="showSeparator()"
      (debouncedClick)="actions.viewArticle(article(), { event: $event })"
    >
      <qv-content-item-controls
        slot="end"
        [article]="article()"
        (playClicked)="actions.viewArticle($event, { play: true })"
        (shareClicked)="actions.share($event)"
        (moreClicked)="actions.showArticleMenu($event)"
      />
    </qv-content-list-item>
  `,
  styles: `
    :host {
      display: block;
    }
  `,
})
export class ArticleRowComponent {
  readonly article = input.required<Article>();
  /**
   * The transform lets a template write the bare attribute `showSeparator` to mean true.
   */
  readonly showSeparator = input(false, { transform: booleanAttribute });

  protected readonly actions = inject(ArticleActionsService);
  /**
   * Wide screens get a thumbnail and the channel's name, narrow ones an avatar without the name.
   * As a signal it switches the layout when the width changes.
   */
  protected readonly isWide = mediaSignal('>sm');
}
