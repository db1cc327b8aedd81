/** One tag of the tag filter of decks or of binders. */
export interface TagPref {
  /** Trimmed and in lower case. */
  name: string;
  /** How many items carry it; -1 for the switch that requires all selected tags. */
  count: number;
  /** Whether it is selected as a filter. */
  enabled: boolean;
  color: string;
  bgcolor: string;
  /** When it was last used or changed. */
  updated?: Date | string;
  /** When the whole list was last switched, which leaves the tags in the order of their use. */
  switched?: string;
}
