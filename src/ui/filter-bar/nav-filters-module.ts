/*
 * Bundles the bar and its button for a component's `imports`.
 */
import { NavFiltersButtonComponent } from './nav-filters-button-component';
import { NavFiltersComponent } from './nav-filters-component';

export const NavFiltersModule = [NavFiltersButtonComponent, NavFiltersComponent] as const;
