/** "#fc0" gives "255, 204, 0"; what is not three or six hexadecimal digits gives null. */
export function hexToRgb(color: string | null | undefined): string | null {
  const digits = /^#?([\da-f]{3}|[\da-f]{6})$/i.exec(color ?? '')?.[1];
  if (!digits) return null;
  const wide = digits.length === 3 ? digits.replace(/./g, '$&$&') : digits;
  return [0, 2, 4].map((at) => parseInt(wide.slice(at, at + 2), 16)).join(', ');
}
