/** Values of the Cache-Control header. */
export const CacheControl = {
  forGood: 'public, max-age=31536000, immutable',
  askFirst: 'no-cache',
  never: 'no-store',
} as const;
