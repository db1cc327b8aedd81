/*
 * Groups the frame's components into arrays for a component's `imports`; `as const` keeps their
 * exact members known to the compiler.
 */
import { TemplateDetailComponent } from './detail-template';
import { NavHeaderComponent, NavHeaderIconComponent } from './header';
import { MasterDetailComponent } from './master-detail';

export const MasterDetailModule = [MasterDetailComponent] as const;
export const NavHeaderModule = [NavHeaderComponent, NavHeaderIconComponent] as const;
export const TemplateDetailModule = [TemplateDetailComponent] as const;
