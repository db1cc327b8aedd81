/*
 * Renders a bar with two buttons in a host that drives `forceStuck` and collects the reports, then
 * checks under fake timers what is drawn and when a change is reported.
 */
import { Component, signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { provideTestCore, provideTestPlatform } from '#core/testing';
import { render } from '../testing';
import { NavFiltersModule } from './nav-filters-module';

@Component({
  imports: [NavFiltersModule],
  template: `
    <qv-nav-filters [forceStuck]="forced()" (stickyChanged)="reports.push($event)">
      <qv-nav-filters-button icon="close" label="Hidden" />
      <qv-nav-filters-button icon="close" label="Kept" [condensed]="false" />
    </qv-nav-filters>
  `,
})
class Host {
  readonly forced = signal(true);
  readonly reports: boolean[] = [];
}

describe('NavFiltersComponent', () => {
  beforeEach(() => void vi.useFakeTimers());
  afterEach(() => {
    vi.useRealTimers();
    vi.restoreAllMocks();
  });

  it('condenses its buttons, and on iOS is slower to come loose than to stick', () => {
    TestBed.configureTestingModule({ providers: [provideTestCore(), provideTestPlatform('ios')] });
    const { host, draw, texts } = render(Host);
    // Both buttons have an icon and the bar condenses by default, so just the one that opts out
    // keeps its text.
    expect(texts('ion-button > span')).toEqual(['Kept']);
    vi.advanceTimersByTime(10);
    host.forced.set(false);
    draw();
    // Coming loose takes 100 ms here: after 99 the list still holds the first report alone.
    vi.advanceTimersByTime(99);
    expect(host.reports).toEqual([true]);
    vi.advanceTimersByTime(1);
    expect(host.reports).toEqual([true, false]);
  });
});
