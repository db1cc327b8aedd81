/*
 * Joins the shared, Ionic and media imports into one nested list.
 */
import { MediaModule } from '../media';
import { IonicExtensionsModule } from '../ionic';
import { SharedUiModule } from './shared-ui-module';

export const UiBundleModule = [SharedUiModule, IonicExtensionsModule, MediaModule] as const;
