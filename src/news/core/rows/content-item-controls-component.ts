/*
 * Draws up to three buttons for one article and hands each click to the parent as an event that
 * carries the article. Nothing is played, shared or opened here, so the parent decides what
 * follows a click. The play button depends on the article's data; the other two are there for
 * every article.
 */
import { Component, computed, inject, input, output } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { ellipsisVertical, playOutline, shareOutline, shareSocialOutline } from 'ionicons/icons';
import { PlatformService } from '#core';
import { DebouncedClickDirective } from '#ui';
import type { Article } from '../content-records';

/** The column of buttons beside an article. They are plain buttons, to keep long lists cheap. */
@Component({
  selector: 'qv-content-item-controls',
  imports: [DebouncedClickDirective, IonIcon],
  template: `
    @if (isPlayable()) {
      <button type="button" aria-label="Play" (debouncedClick)="playClicked.emit(article())">
        <ion-icon name="play-outline" aria-hidden="true" />
      </button>
    }
    <button type="button" aria-label="Share" (debouncedClick)="shareClicked.emit(article())">
      <ion-icon aria-hidden="true" [name]="shareIcon" />
    </button>
    <button
      type="button"
      aria-label="More"
      aria-haspopup="dialog"
      (debouncedClick)="moreClicked.emit(article())"
    >
      <ion-icon name="ellipsis-vertical" aria-hidden="true" />
    </button>
  `,
  styleUrl: './row-button.css',
  styles: `
    :host {
      display: flex;
      flex: none;
      flex-direction: column;
      justify-content: center;
      align-self: stretch;
      width: 40px;
    }
  `,
})
export class ContentItemControlsComponent {
  readonly article = input.required<Article>();
  readonly playClicked = output<Article>();
  readonly shareClicked = output<Article>();
  readonly moreClicked = output<Article>();

  /**
   * Chosen once, at creation. Both possible names must stay among the icons registered in the
   * constructor.
   */
  protected readonly shareIcon = inject(PlatformService).is('ios')
    ? 'share-outline'
    : 'share-social-outline';
  protected readonly isPlayable = computed(() => {
    const { video, feed } = this.article();
    // An empty video address counts as none. A podcast's article is playable even without a video.
    return !!video?.url || feed?.type === 'podcast';
  });

  constructor() {
    // Ionicons also finds a camel-case key by its dashed name, so `playOutline` serves
    // "play-outline".
    addIcons({ ellipsisVertical, playOutline, shareOutline, shareSocialOutline });
  }
}
