export type MaybeText = string | null | undefined;

/** The result of an edit that hands a missing text back as it came. */
export type Edited<T extends MaybeText> = T extends string ? string : T;

/** Lets an edit of texts accept missing and empty ones, which it returns unchanged. */
export function editText<T extends MaybeText>(text: T, edit: (text: string) => string): Edited<T> {
  return (text ? edit(text) : text) as Edited<T>;
}
