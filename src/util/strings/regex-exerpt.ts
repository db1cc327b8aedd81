/** One match with the text around it, for highlighting. */
export interface RegexExerpt<Location = string | undefined> {
  /** Names the field that was searched. */
  location: Location;
  exerpt: string;
  index: number;
  length: number;
  prefix: string;
  prefixFull: string;
  prefixTruncated: boolean;
  suffix: string;
  suffixFull: string;
  suffixTruncated: boolean;
  /** The whole text. */
  value: string;
}

export interface ExerptOptions<Location = string | undefined> {
  /** How many characters are kept on each side of a match. */
  window?: number;
  limit?: number;
  location?: Location;
}
