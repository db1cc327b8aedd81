import { InjectionToken } from '@angular/core';

/** A size along one side of the window, or a complete media feature expression. */
export type Breakpoint = string | { value: string; param: 'width' | 'height' };

export interface MediaConfig {
  /** Milliseconds between two resize notifications. */
  throttle: number;
  breakpoints: Readonly<Record<string, Breakpoint>>;
}

const SIZES = { zero: 0, xs: 400, sm: 576, md: 768, lg: 992, xl: 1200, xxl: 1600 };

/** Every size names a width ("md") and, after an "h", a height ("hmd"). */
export function defaultMediaConfig(): MediaConfig {
  const breakpoints: Record<string, Breakpoint> = {
    landscape: '(orientation: landscape)',
    portrait: '(orientation: portrait)',
    menubreak: { value: '768px', param: 'width' },
  };
  for (const [name, size] of Object.entries(SIZES)) {
    breakpoints[name] = { value: `${size}px`, param: 'width' };
    breakpoints[`h${name}`] = { value: `${size}px`, param: 'height' };
  }
  return { throttle: 25, breakpoints };
}

export const MEDIA_CONFIG = new InjectionToken<MediaConfig>('MEDIA_CONFIG', {
  factory: defaultMediaConfig,
});
