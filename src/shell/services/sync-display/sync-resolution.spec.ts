/*
 * Renders the three conflict components in one host page and checks them through the DOM. `show`
 * describes a deck in conflict unless a test overrides that. The page logs every bound output as a
 * word in `events`, so a test can compare the label of a button with what it emits.
 */
import { Component, input } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { provideTestCore } from '#core/testing';
import { render } from '#ui/testing';
import { Time } from '#util';
import type { SyncContext } from './sync-context';
import { SyncResolutionButtonComponent } from './sync-resolution-button-component';
import { SyncResolutionCenterComponent } from './sync-resolution-center-component';
import { SyncResolutionStatusComponent } from './sync-resolution-status-component';

@Component({
  imports: [
    SyncResolutionButtonComponent,
    SyncResolutionCenterComponent,
    SyncResolutionStatusComponent,
  ],
  template: `
    <qv-sync-resolution-center
      [context]="context()"
      (viewChanges)="events.push('compare')"
      (useOurs)="events.push('ours')"
      (useTheirs)="events.push('theirs')"
    >
      <p slot="warning">One version is lost.</p>
    </qv-sync-resolution-center>
    <qv-sync-resolution-status
      [state]="context().state"
      [equivalent]="context().equivalent"
      (useTheirs)="events.push('theirs')"
    />
    <qv-sync-resolution-button
      [state]="context().state"
      [equivalent]="context().equivalent"
      (save)="events.push('save')"
      (useOurs)="events.push('ours')"
      (useTheirs)="events.push('theirs')"
    />
  `,
})
class Page {
  readonly context = input.required<SyncContext>();
  readonly events: string[] = [];
}

function show(fields: Partial<SyncContext>) {
  TestBed.configureTestingModule({ providers: [provideTestCore()] });
  const context = { state: 'OBSOLETE', type: 'deck', equivalent: false, ...fields };
  return render(Page, { context });
}

it('shows when both versions were saved, and what differs', () => {
  const { texts } = show({
    current: { updated: Time.ago(3 * Time.DAY) },
    head: { updated: Time.ago(2 * Time.HOUR).toISOString() },
    modified: Time.ago(20 * Time.MINUTE),
    changes: { side: 2, name: 1, total: 3, main: 4 },
  });
  // The incoming copy's time fills the second and the fourth cell. The parts come sorted and
  // without `total`, and a count of 1 shows the name alone. Runs of whitespace are collapsed
  // first, so line breaks in the template do not matter.
  expect(texts('tbody td').map((text) => text.replace(/\s+/g, ' '))).toEqual([
    '3 days ago',
    '2 hours ago',
    '20 minutes ago',
    '2 hours ago',
    '• Main (4) • Name • Side (2)',
  ]);
  expect(texts('[slot=warning]')).toHaveLength(1);
});

it('has no times, changes or warning for equal versions of which nothing is known', () => {
  const { texts } = show({ equivalent: true, changes: { total: 0 } });
  // Four times fall back to 'N/A'. A `total` alone leaves no list of changes, and the projected
  // warning is left out because equal versions lose nothing.
  expect(texts('tbody td, [slot=warning]')).toEqual(['N/A', 'N/A', 'N/A', 'N/A']);
});

it.each([
  [
    {},
    ['Compare: compare', 'Keep this: ours', 'Keep incoming: theirs', 'Keep these changes: ours'],
  ],
  [{ equivalent: true }, ['Resolve: theirs', 'Resolve: theirs', 'Resolve: theirs']],
  [{ state: 'DIRTY' }, ['Save: save']],
  [{ state: 'SYNCED', equivalent: true }, []],
] as const)('keeps the version that each button names, for %j', (fields, outcomes) => {
  const { all, host } = show(fields);
  // Disabled buttons are skipped. That is why the `SYNCED` case expects an empty list, although
  // its Save button is rendered.
  const enabled = all('ion-button').filter((one) => !(one as HTMLIonButtonElement).disabled);
  const pressed = enabled.map((button) => {
    button.click();
    // `splice(0)` empties the log after each press, so a button is credited with its own events
    // only. They are read right after the click, so the click has to be passed on at once.
    return `${button.textContent.trim()}: ${host.events.splice(0).join()}`;
  });
  expect(pressed).toEqual(outcomes);
});
