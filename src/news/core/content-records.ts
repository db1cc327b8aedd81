/** A channel: the source of articles. */
export interface ContentFeed {
  id: string;
  name: string;
  /** The articles of a "podcast" can be played; "internal" is Quivane's own channel. */
  type: string;
  logourl?: string;
  siteurl?: string;
  description?: string;
  /** Lists highlight the articles of a promoted channel. */
  promoted?: boolean;
}

/** A news item. Its texts come from other sites and may contain markup. */
export interface Article {
  id: string;
  title: string;
  url: string;
  description?: string;
  imageurl?: string;
  published: string;
  author?: string;
  /** The URLs found in the article. */
  links?: readonly string[];
  score?: number;
  video?: { url?: string };
  feed?: ContentFeed;
}

/** An item that the home page features until it expires. */
export interface FeaturedContentItem {
  title: string;
  url: string;
  imageurl?: string;
  /** What kind of item it is, such as "article". */
  label: string;
  expires: string;
}
