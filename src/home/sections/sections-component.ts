/*
 * Stacks the sections of the home page in one column and hands each the inputs it takes. It loads
 * nothing itself: apart from the articles, whose feed comes from outside, the sections fetch their
 * own data, so one can fail while the others show. The providers listed here are scoped to this
 * component and the sections within it.
 */
import { booleanAttribute, Component, input } from '@angular/core';
import { type ArticleFeed, ContentItemModule } from '#news/core';
import { TourStepDirective } from '#ui';
import { ArticlesComponent } from './articles-component';
import { EventsComponent } from './events-component';
import { SpoilersComponent } from './spoilers-component';
import { TeasersComponent } from './teasers-component';
import { WinningCardsComponent } from './winning-cards-component';

/** The live content of the home page, which is loaded after the first screen. */
@Component({
  selector: 'app-home-sections',
  imports: [
    ArticlesComponent,
    EventsComponent,
    SpoilersComponent,
    TeasersComponent,
    TourStepDirective,
    WinningCardsComponent,
  ],
  providers: [ContentItemModule],
  template: `
    <app-spoilers tourStep="content_spoilers" [compact]="compact()" />
    <app-teasers [compact]="compact()" />
    <app-major-events tourStep="content_metagame" />
    <app-winning-cards tourStep="content_winning_cards" />
    <app-latest-articles [feed]="feed()" />
  `,
  styles: `
    :host {
      display: grid;
      grid-template-columns: 100%;
      gap: var(--q-5);
    }
  `,
})
export class SectionsComponent {
  /** Whether the column is as narrow as on a phone. */
  readonly compact = input(false, { transform: booleanAttribute });
  /**
   * Only passed through to the articles; this component neither refreshes it nor tells it whether
   * it is in view.
   */
  readonly feed = input.required<ArticleFeed>();
}
