/*
 * Bundles the folder's directives and pipes in one constant list, which a component can name whole
 * in its imports.
 */
import { BackButtonElementDirective } from './back-button-element-directive';
import { ContentElementDirective } from './content-element-directive';
import { ContentScrollPipe } from './content-scroll-pipe';
import { RangeValuePipe } from './range-value-pipe';

export const IonicExtensionsModule = [
  BackButtonElementDirective,
  ContentElementDirective,
  ContentScrollPipe,
  RangeValuePipe,
] as const;
