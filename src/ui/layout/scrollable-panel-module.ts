/*
 * Lets a component import the scrollable panel through one constant.
 */
import { ScrollablePanelComponent } from './scrollable-panel-component';

export const ScrollablePanelModule = [ScrollablePanelComponent] as const;
