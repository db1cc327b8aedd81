/*
 * Lists the first few articles of a feed that the parent owns, so nothing is loaded here except
 * when the reader asks for a retry. While the feed has articles they are shown whatever its state.
 * With none, its state picks what the placeholder shows: the failure, the loading bars or the note
 * that there is nothing.
 */
import { Component, computed, input } from '@angular/core';
import { RouterLink } from '@angular/router';
import { IonButton } from '@ionic/angular/ion-button';
import { IonRouterLink } from '@ionic/angular/ion-router-link';
import { type ArticleFeed, ArticleRowComponent } from '#news/core';
import { TourStepDirective } from '#ui';
import { PlaceholderComponent } from './placeholder-component';

/**
 * The style of `.rows` reserves room for the same number of rows, 5 * 120px, so that the page
 * doesn't jump when they arrive. Change both together.
 */
const SHOWN_ARTICLES = 5;

/** The latest articles. Stored ones stay when a refresh fails. */
@Component({
  selector: 'app-latest-articles',
  imports: [
    ArticleRowComponent,
    IonButton,
    IonRouterLink,
    PlaceholderComponent,
    RouterLink,
    TourStepDirective,
  ],
  template: `
    <div class="heading"><h2>News & Discussion</h2></div>
    <div class="rows">
      @for (article of articles(); track article.id) {
        <qv-article-row
          [tourStep]="'content_news_' + $index"
          [article]="article"
          [showSeparator]="!$last"
        />
      } @empty {
        <app-placeholder
          [failed]="feed().state() === 'failed'"
          [empty]="feed().state() !== 'loading'"
          (retry)="feed().refresh()"
        />
      }
    </div>
    <ion-button
      fill="outline"
      tourStep="content_news_more"
      routerLink="/news"
      routerDirection="root"
    >
      Read more articles...
    </ion-button>
  `,
  styleUrl: './section.css',
  styles: `
    .rows {
      display: flex;
      flex-direction: column;
      min-height: calc(5 * 120px);
    }
    ion-button {
      align-self: center;
      min-height: var(--q-control-touch);
      margin-top: var(--q-4);
    }
  `,
})
export class ArticlesComponent {
  readonly feed = input.required<ArticleFeed>();

  protected readonly articles = computed(() => this.feed().ownArticles().slice(0, SHOWN_ARTICLES));
}
