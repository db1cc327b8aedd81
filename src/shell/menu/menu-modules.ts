/*
 * Groups the menu's components into arrays that can be imported whole.
 */
import { LogoComponent } from './logo-component';
import { NavMenuItemComponent } from './nav-menu-item-component';

export const NavMenuModule = [NavMenuItemComponent] as const;
export const LogoModule = [LogoComponent] as const;
