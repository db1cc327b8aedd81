/*
 * Builds the titles and HTML bodies of the sample article and channel pages, escaping text and
 * URLs in the two small helpers.
 */
import type { Article, ContentFeed } from '#news/core/pure';
import { escapeHtml, type HtmlPage } from '../http/html-page';

const paragraph = (text: string | undefined) => (text ? `<p>${escapeHtml(text)}</p><br>` : '');
const link = (url: string, text: string) => `<a href="${escapeHtml(url)}">${escapeHtml(text)}</a>`;

/** The page at an article's URL, or with `isVideo` at that of its video. */
export function articlePage(
  { title, description, author, feed, links = [] }: Article,
  deckNames: ReadonlyMap<string, string>,
  isVideo: boolean,
): HtmlPage {
  // An internal channel is the author of its own articles, so the Set keeps its name from showing
  // twice. The filter drops an empty author or a missing feed.
  const source = [...new Set([author, feed?.name])].filter(Boolean).join(' · ');
  const hasPlayer = isVideo || feed?.type === 'podcast';
  // Each link must be a key of `deckNames`, as its label is looked up there.
  const body = [
    paragraph(source),
    paragraph(description),
    paragraph(
      hasPlayer ? 'This is a sample: there is nothing to play.' : 'This is a sample article.',
    ),
    ...links.map((url) => link(url, `View deck: ${deckNames.get(url)}`)),
  ];
  return { title, body: body.join('') };
}

/** The page that stands in for a channel's site. */
export function channelPage({ name, description }: ContentFeed): HtmlPage {
  const body = [
    paragraph(description),
    paragraph('This is a sample channel.'),
    link('/news', 'Read the news'),
  ];
  return { title: name, body: body.join('') };
}
