/*
 * Binds a debounced search bar to the filter text of the shared versions service, beside the
 * select for the games mode. The component stores nothing itself: setting the filter changes the
 * query that the service derives from it, and so restarts its list.
 */
import { Component, inject } from '@angular/core';
import { NavFiltersComponent, SearchBarComponent } from '#ui';
import { SelectGamesModeComponent } from '../widgets/select-games-mode-component';
import { CardVersions } from './card-versions';

@Component({
  selector: 'qv-version-filters',
  imports: [NavFiltersComponent, SearchBarComponent, SelectGamesModeComponent],
  template: `
    <qv-nav-filters background="false" lines="false">
      <qv-search-bar
        placeholder="Filter versions"
        autofocus="false"
        focusOnHotkey="false"
        debounce="500"
        [value]="versions.filter()"
        (valueChanged)="versions.filter.set($event)"
      />
      <qv-select-games-mode slot="end" />
    </qv-nav-filters>
  `,
  styleUrl: '../filter-bar.css',
})
export class VersionFiltersComponent {
  protected readonly versions = inject(CardVersions);
}
