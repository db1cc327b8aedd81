/** URLs of these schemes run in our own page, or read from it or from the device. */
const INSIDE_SCHEMES = ['javascript:', 'data:', 'blob:', 'file:'];

/** The URL's scheme as the browser reads it: ignoring blanks, control characters and case. */
function schemeOf(url: string): string {
  return new URL(url, location.href).protocol;
}

function refusal(scheme: string): Error {
  return new Error(`Refused to open a "${scheme}" URL.`);
}

export function assertExternalUrl(url: string): void {
  const scheme = schemeOf(url);
  if (INSIDE_SCHEMES.includes(scheme)) throw refusal(scheme);
}

export function assertWebUrl(url: string): void {
  const scheme = schemeOf(url);
  if (scheme !== 'http:' && scheme !== 'https:') throw refusal(scheme);
}
