/** A logger behind a constant flag. Switch the flag on in the code to follow one mechanism. */
export function debugLog(flag: boolean, prefix: string): (...values: unknown[]) => void {
  return flag ? (...values) => console.log(prefix, ...values) : () => undefined;
}
