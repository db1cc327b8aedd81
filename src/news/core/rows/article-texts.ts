import { SafestringPipe } from '#ui';
import type { Article } from '../content-records';

const NO_DESCRIPTION =
  'No description of this content was provided. It might be an adventure - proceed with a wary eye on to the battlefield.';
const URL_TO_LINE_END = /(?:http|ftp|ssh)s?:\/\/.*/g;

export interface ArticleTexts {
  title: string;
  /** The author and ": "; empty when that would only repeat the channel's name. */
  byline: string;
  description: string;
}

/** What is shown of an article's texts, without markup. */
export function articleTexts(article: Article): ArticleTexts {
  const title = plain(article.title);
  const author = plain(article.author);
  const isNamed = author && author.toLowerCase() !== article.feed?.name?.toLowerCase();
  return { title, byline: isNamed ? `${author}: ` : '', description: summary(article, title) };
}

function summary({ description, feed }: Article, title: string): string {
  if (!description) return plain(feed?.description) || NO_DESCRIPTION;
  // Markup goes first: cutting the line at the URL of a link would leave half a tag behind.
  const text = plain(description);
  const rest = text.startsWith(title) ? text.slice(title.length).trimStart() : text;
  return rest.replace(URL_TO_LINE_END, '');
}

function plain(text: string | undefined): string {
  return new SafestringPipe().transform(text, { stripHtml: true });
}
