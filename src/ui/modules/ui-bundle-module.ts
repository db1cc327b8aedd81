import { MediaModule } from '../media';
import { ToolkitExtensionsModule } from '../toolkit';
import { SharedUiModule } from './shared-ui-module';

export const UiBundleModule = [SharedUiModule, ToolkitExtensionsModule, MediaModule] as const;
