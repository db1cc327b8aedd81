import { expect, it } from 'vitest';
import { html } from './markup';

it('html escapes every inserted value except other markup', () => {
  const rows = ['<a>', `"&'`].map((name) => html`<li>${name}</li>`);
  expect(
    `${html`<ul>
      ${rows}${null}${false}${0}
    </ul>`}`,
  ).toBe('<ul><li>&lt;a&gt;</li><li>&quot;&amp;&#39;</li>0</ul>');
});
