/** Drops the smallest units of a long time: "1d 2h 3:04" gives "1d 2h", "1h 2:05" gives "1h 2m". */
export function truncateTime(text: string): string {
  if (text.includes('d')) return text.replace(/ \d+:\d+$/, '');
  return text.includes('h') ? text.replace(/:\d+$/, 'm') : text;
}
