/*
 * Wraps the footer in an array for a component's `imports`.
 */
import { NavFooterComponent } from './nav-footer-component';

export const NavFooterModule = [NavFooterComponent] as const;
