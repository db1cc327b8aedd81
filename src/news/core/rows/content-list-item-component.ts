import { booleanAttribute, Component, computed, input, linkedSignal } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { arrowDown, arrowUp } from 'ionicons/icons';
import { BackgroundImageDirective, ElapsedPipe, rowHeightOf } from '#ui';
import { type Nil, Numbers } from '#util';
import type { Article } from '../content-records';
import { articleImages } from './article-images';
import { articleTexts } from './article-texts';
import { shownScore } from './shown-score';

/** "avatar" is square, "thumbnail" oblong; "combined" is a thumbnail and the dimmed background. */
export type ArticleImageMode = 'background' | 'avatar' | 'thumbnail' | 'combined';

/** The height of an article's row in pixels, separator included. */
export const articleRowHeight = () => rowHeightOf(120);

/** Draws an article. It has the slots "start" and "end", and leaves taps to its parent. */
@Component({
  selector: 'qv-content-list-item',
  imports: [BackgroundImageDirective, ElapsedPipe, IonIcon],
  templateUrl: './content-list-item-component.html',
  styleUrls: ['./row-button.css', './content-list-item-component.css'],
  host: { '[class.separated]': 'showSeparator()', '[style.height.px]': 'height' },
})
export class ContentListItemComponent {
  /** Binding nothing keeps the article that is shown. */
  readonly article = input<Article | Nil>();
  readonly imageMode = input<ArticleImageMode>('combined');
  readonly showChannelName = input(true, { transform: booleanAttribute });
  readonly showSeparator = input(false, { transform: booleanAttribute });
  readonly score = input(0, { transform: (value: unknown) => Numbers.ensureInteger(value) });
  readonly votingEnabled = input(false, { transform: booleanAttribute });
  /** The Ionic colour of the vote block's arrows. */
  readonly color = input('medium');

  private readonly lastArticle = linkedSignal<Article | Nil, Article | undefined>({
    source: this.article,
    computation: (article, previous) => article ?? previous?.value,
  });

  protected readonly height = articleRowHeight();
  protected readonly votes = computed(() => shownScore(this.score()));
  protected readonly row = computed(() => {
    const article = this.lastArticle();
    return article && { article, images: articleImages(article), ...articleTexts(article) };
  });

  constructor() {
    addIcons({ arrowDown, arrowUp });
  }
}
