export type ContentScrollStyleName = 'default' | 'none' | 'overlay';

/** The parts of a content element that a style's script may work on. */
export interface ContentParts {
  content: HTMLElement;
  scroll: HTMLElement;
  root: ShadowRoot;
  isDesktop: boolean;
  /** Aborted when the content element goes. */
  signal: AbortSignal;
}

export interface ContentScrollStyle {
  /** Set on the scroll container. */
  styles: Readonly<Record<string, string>>;
  /** Added to the content's shadow root, for engines that know no `scrollbar-width`. */
  stylesheet: string;
  script?(parts: ContentParts): Promise<void>;
}

const NO_SCROLLBAR: ContentScrollStyle = {
  styles: { 'scrollbar-width': 'none', 'scrollbar-color': 'transparent transparent' },
  stylesheet: '::-webkit-scrollbar { display: none }',
};

export const CONTENT_SCROLL_STYLES: Readonly<Record<ContentScrollStyleName, ContentScrollStyle>> = {
  default: {
    styles: {
      'scrollbar-width': 'thin',
      'scrollbar-color': 'var(--scrollbar-thumb-color, var(--q-line-strong)) transparent',
    },
    stylesheet: `
      ::-webkit-scrollbar { width: 4px; height: 4px }
      ::-webkit-scrollbar-thumb {
        background-color: var(--scrollbar-thumb-color, var(--q-line-strong));
        background-image: var(--scrollbar-thumb-background-image);
      }`,
  },
  none: NO_SCROLLBAR,
  overlay: {
    ...NO_SCROLLBAR,
    script: async (parts) => (await import('./overlay-scrollbars')).addOverlayScrollbars(parts),
  },
};
