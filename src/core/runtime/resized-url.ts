import { decodeLeniently } from '../urls';

export interface ResizeOptions {
  /** 95 unless given; 0 leaves it to the proxy. */
  quality?: number;
  /** Six hexadecimal digits, without "#". */
  background?: string;
  blur?: number;
  brightness?: number;
  saturation?: number;
  height?: number;
  width?: number;
  /** "cover" unless given. */
  fit?: string;
  /** False keeps a small image from being blown up. */
  enlargement?: boolean;
  interlacing?: boolean;
  /** The image to answer with when the source fails. */
  defaultImage?: string;
}

function originalOf(source: string, proxyBase: string): string {
  let url = source;
  while (url.startsWith(proxyBase)) {
    url = decodeLeniently(url.slice(proxyBase.length).replace(/&.*/s, ''));
  }
  return url.slice(Math.max(0, url.indexOf('http')));
}

const encode = (text: string) => encodeURIComponent(text.toWellFormed());
const pair = (key: string, value?: string | number) =>
  value ? `&${key}=${typeof value === 'string' ? encode(value) : value}` : '';

/** The URL at which the image proxy serves an image. Caches rely on the order of the keys. */
export function resizedUrl(
  proxyBase: string,
  source: string,
  options: ResizeOptions,
  pixelRatio: number,
): string {
  const { quality = 95, fit = 'cover' } = options;
  return [
    proxyBase + encode(originalOf(source, proxyBase)),
    pair('q', quality),
    pair('l', 6),
    pair('bg', options.background),
    pair('blur', options.blur),
    pair('mod', options.brightness),
    pair('sat', options.saturation),
    pair('h', options.height),
    pair('w', options.width),
    pair('fit', fit),
    fit && options.enlargement === false ? '&we' : '',
    options.interlacing ? '&li' : '',
    pair('dpr', pixelRatio),
    pair('default', options.defaultImage),
  ].join('');
}
