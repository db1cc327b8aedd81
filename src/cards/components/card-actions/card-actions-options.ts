import type { CardImageKey } from '#cards/core';
import type { ActionMenuEntry } from '#ui';

export interface CardTextOptions {
  /** Whether the menu shows a title. Defaults to true. */
  includeTitle?: boolean;
  includeRulings?: boolean;
}

export interface CardImageOptions {
  face?: number;
  /** "large" unless given. */
  size?: CardImageKey;
}

export interface CardMenuOptions {
  /** The calling screen's own entries, which stand before those that every card has. */
  buttons?: readonly ActionMenuEntry[];
  share?: CardTextOptions;
}
