/*
 * Groups the search bar into a readonly list for Angular `imports` arrays.
 */
import { SearchBarComponent } from './search-bar-component';

export const SearchBarModule = [SearchBarComponent] as const;
