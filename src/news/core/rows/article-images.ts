import { PlatformService } from '#core';
import type { Article } from '../content-records';

const THUMBNAIL = { height: 98, width: 135, background: '222428' };

export interface ArticleImages {
  background?: string;
  /** The article's image, else its channel's logo. */
  start?: string;
  logo?: string;
}

/** The URLs of a row's images, each at the size in which it is shown. */
export function articleImages({ imageurl, feed }: Article): ArticleImages {
  const resized = PlatformService.getResizedURL;
  const defaultImage = feed?.logourl || undefined;
  const logo = defaultImage && resized(defaultImage, { height: 18, width: 18, fit: 'contain' });
  if (!imageurl) {
    return { logo, start: defaultImage && resized(defaultImage, { ...THUMBNAIL, fit: 'contain' }) };
  }
  return {
    logo,
    start: resized(imageurl, { ...THUMBNAIL, defaultImage }),
    background: resized(imageurl, { height: 600, width: 800, quality: 50, blur: 5, defaultImage }),
  };
}
