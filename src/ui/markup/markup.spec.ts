/*
 * Checks that nested markup and lists stay unescaped, and that 0 is written out.
 */
import { html } from './markup';

it('html escapes every inserted value except other markup', () => {
  const names = ['<a>', `"&'`].map((name) => html`<i>${name}</i>`);
  const markup = html`<b>${names}${null}${false}${0}</b>`;
  expect(String(markup)).toBe('<b><i>&lt;a&gt;</i><i>&quot;&amp;&#39;</i>0</b>');
});
