export interface Shortcut {
  /** A combination such as "cmd + s" or "up", or several that do the same. */
  key: string | readonly string[];
  /** The group under which the help lists it; without a label it is not listed. */
  label?: string;
  description?: string;
  preventDefault?: boolean;
  /** Also acts while the user types in a field. */
  allowInInputs?: boolean;
  command(event: KeyboardEvent): unknown;
}

export function combinationsOf({ key }: Shortcut): readonly string[] {
  return typeof key === 'string' ? [key] : key;
}
