/** A URL as a CSS `url()` that it cannot break out of. */
export function cssUrl(href: string): string {
  const escaped = href.replace(/["\\\n\r\f]/g, (sign) => `\\${sign.charCodeAt(0).toString(16)} `);
  return `url("${escaped}")`;
}
