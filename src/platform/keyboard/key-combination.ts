const KEY_NAMES: Record<string, string> = {
  up: 'arrowup',
  down: 'arrowdown',
  left: 'arrowleft',
  right: 'arrowright',
  esc: 'escape',
  del: 'delete',
  space: ' ',
  plus: '+',
};

/** The signs on keys that are letters in larger alphabets. */
const SIGNS: Partial<Record<string, string>> = {
  BracketLeft: '[',
  BracketRight: ']',
  Comma: ',',
  Period: '.',
};

export function isMac(): boolean {
  return /Mac OS/.test(navigator.userAgent);
}

/** The keys of a combination such as "cmd + shift + f", modifiers first. */
export function keysOf(combination: string): string[] {
  return combination.toLowerCase().split(/\s*\+\s*(?=.)/);
}

/** The key's sign or name. For a letter of another script it is what a Latin keyboard has there. */
function keyOf({ key, code }: KeyboardEvent): string | undefined {
  const latin = /^Key([A-Z])$/.exec(code)?.[1] ?? SIGNS[code];
  // Autofill sends key events without a key.
  return (latin && /^[^\0-\x7f]$/.test(key) ? latin : key)?.toLowerCase();
}

/** Whether a key press is the combination. "cmd" is the command key on a Mac, else control. */
export function matchesCombination(event: KeyboardEvent, combination: string, mac: boolean) {
  const modifiers = keysOf(combination);
  const name = modifiers.pop() ?? '';
  const key = KEY_NAMES[name] ?? name;
  const command = modifiers.includes('cmd');
  // Which signs and digits need shift depends on the keyboard's layout.
  const anyShift = /^[^a-z ]$/.test(key) && !modifiers.includes('shift');
  return (
    keyOf(event) === key &&
    event.metaKey === (modifiers.includes('meta') || (command && mac)) &&
    event.ctrlKey === (modifiers.includes('ctrl') || (command && !mac)) &&
    event.altKey === modifiers.includes('alt') &&
    (anyShift || event.shiftKey === modifiers.includes('shift'))
  );
}
