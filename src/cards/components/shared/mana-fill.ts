/** The theme's colour for a mana code: "W" gives `var(--q-mana-w)`. Multicolour has no code. */
export function manaFill(code: string | null | undefined): string {
  return `var(--q-mana-${code?.toLowerCase() ?? 'm'})`;
}
