/*
 * Shows a single toggle for the browser that opens articles. The base class supplies both ends:
 * the prefs signal gives the checked state, and savePrefs writes the new one under its dotted
 * path. The row is left out until the preferences have arrived, so the toggle never shows a
 * guessed state.
 */
import { Component } from '@angular/core';
import { ToggleRowComponent } from '#ui';
import { PreferencesFrameComponent } from '../preferences-frame-component';
import { PreferencesPage } from '../preferences-page';

/** Where articles open. */
@Component({
  selector: 'app-preferences-content',
  imports: [PreferencesFrameComponent, ToggleRowComponent],
  template: `
    <app-preferences-frame name="Content settings">
      @if (prefs(); as prefs) {
        <h3 class="divider">Content settings</h3>
        <qv-toggle-row
          [checked]="prefs.filters.content.articlesUseSystemBrowser"
          (toggled)="savePrefs('filters.content.articlesUseSystemBrowser', $event)"
        >
          Open in system browser
          <p>
            Choose between in-app and system browser when viewing news & content (mobile devices
            only.)
          </p>
        </qv-toggle-row>
      }
    </app-preferences-frame>
  `,
  styleUrl: '../preferences-page.css',
})
export class PreferencesContentPage extends PreferencesPage {
  /**
   * savePrefs records this for the toggle, since the template passes no event.
   */
  protected readonly event = 'content-prefs-updated';
}
