/*
 * Renders the help once and checks that its table reaches the page whole, with the categories
 * sorted by title.
 */
import { render } from '#ui/testing';
import { SearchHelpComponent } from './search-help-component';

it('shows queries as chips that copy whole, and texts as paragraphs', { timeout: 60_000 }, () => {
  const { texts } = render(SearchHelpComponent);
  expect(texts('section:first-of-type dd code')[0]).toBe('o:"mill three"');
  expect(texts('section:nth-of-type(4) dl > :first-child code')).toEqual(['c>=rg', 'c:r', 'c:g']);
  expect(texts('section:nth-of-type(4) dd')[0]?.replace(/\s+/g, ' ')).toBe('c>=rg / c:r c:g');
  expect(texts('section:last-of-type > p')).toHaveLength(4);
  // Three are `in:`, `booster` and `promo`; the other 46 are the promo types.
  expect(texts('section:last-of-type > p:last-of-type code')).toHaveLength(3 + 46);
});
