import { Service } from '@angular/core';
import { EntityStore } from '#platform';
import type { Article, FeaturedContentItem } from '../content-records';

export interface ContentUI {
  hasNextPage: boolean;
  nextPage: number;
  /** Whether the home page's introduction is collapsed. */
  tutorialCollapsed: boolean;
}

export interface ContentState {
  ui: ContentUI;
  /** Article ids. Flagged articles were reported by the user and are hidden everywhere. */
  articles: { flagged?: readonly string[]; saved?: readonly string[] };
  featuredContent?: readonly FeaturedContentItem[];
  /** The `searchKey` of the text that the stored articles answer; null before the first list. */
  listText: string | null;
}

const INITIAL_STATE: ContentState = {
  ui: { hasNextPage: false, nextPage: 0, tutorialCollapsed: false },
  articles: {},
  listText: null,
};

/** The one list of articles that the home page and the News page share, in the order it came. */
@Service()
export class ContentStore extends EntityStore<Article, ContentState> {
  constructor() {
    super(INITIAL_STATE, { name: 'content', shared: ['articles'] });
  }

  updateUI(ui: Partial<ContentUI>): void {
    this.update({ ui: { ...this.getValue().ui, ...ui } });
  }
}
