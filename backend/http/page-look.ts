/*
 * Supplies the look of the pages that `sendHtmlPage` builds: a logo as inline SVG, and one
 * stylesheet that carries its typeface as base64. The policy of those pages admits fonts from
 * `data:` URLs alone, so a font linked by its address would not load. The stylesheet is put
 * together on the first call and kept in a module variable for later ones.
 */
import { readFileSync } from 'node:fs';
import { createRequire } from 'node:module';

const FONT = '@fontsource-variable/hanken-grotesk/files/hanken-grotesk-latin-wght-normal.woff2';

export const LOGO = `<svg role="img" aria-label="Quivane" viewBox="0 0 17 23"><path fill-rule="evenodd" d="M2.5 0h12A2.5 2.5 0 0 1 17 2.5V23l-8.5-5.6L0 23V2.5A2.5 2.5 0 0 1 2.5 0Zm10.3 3.6C7.6 4 4.2 7.3 4.4 13.1l5.5-5.5-4 5.6c5-.2 7.5-4.2 6.9-9.6Z"/></svg>`;

/**
 * The selectors name bare elements, so a page's `body` needs no classes. Every link therefore
 * looks like a full-width button, even one inside a sentence.
 */
const RULES = `
  :root { min-height: 100%; color-scheme: dark; color: #e6e9f2;
    background: #0c1229 linear-gradient(#0c1229, #121a37 20%, #0c1229 78%);
    font: 430 1rem/1.5 'Hanken Grotesk', system-ui, sans-serif }
  body { margin: 0 }
  main { max-width: 392px; margin: 0 auto; padding: max(48px, 18vh) 24px 48px; text-align: center }
  svg { height: 64px; fill: #8bf0d1 }
  h1 { margin: 24px 0 12px; font-size: 1.75rem; font-weight: 620; line-height: 1.2; overflow-wrap: anywhere }
  p { margin: 0; color: #b1b9cd; text-wrap: balance }
  form { margin-top: 28px; text-align: start }
  label, form p { margin-top: 6px; color: #b1b9cd; font-size: 0.8125rem }
  label { display: block; margin-top: 16px; font-weight: 560 }
  input, button, a { box-sizing: border-box; width: 100%; height: 44px; border: 0; font: inherit; font-size: 1rem }
  input { margin-top: 6px; padding: 0 14px; border-radius: 10px; background: #1b2340; color: #e6e9f2;
    box-shadow: inset 0 0 0 1px #bacaff1c; font-weight: 430; caret-color: #8bf0d1 }
  input[readonly] { background: none; color: #b1b9cd }
  button, a { display: grid; place-items: center; margin-top: 28px; border-radius: 12px; background: #8bf0d1;
    color: #001c1b; font-weight: 600; text-decoration: none; cursor: pointer }
  button:hover, a:hover { background: #b0fee5 }
  :focus-visible { outline: 2px solid #8bf0d1; outline-offset: 2px }
  input:focus-visible { outline-offset: -2px }`;

let style: string | undefined;

/** The night theme with its typeface inside: the pages must work without a build of the application. */
export function pageStyle(): string {
  if (style) return style;
  // Resolved from this module, so the working directory doesn't matter. If the package is absent,
  // this throws at the first page, not at start.
  const font = readFileSync(createRequire(import.meta.url).resolve(FONT), 'base64');
  // The range lets the one variable font serve in-between weights such as 430 and 620.
  const face = `font-family: 'Hanken Grotesk'; font-weight: 100 900; src: url(data:font/woff2;base64,${font})`;
  return (style = `@font-face { ${face} }${RULES}`);
}
