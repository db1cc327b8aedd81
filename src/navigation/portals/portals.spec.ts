/*
 * Runs real contents and outlets inside one host component, whose signals switch them on and off,
 * add and remove them, or change a slot. Tests set signals and then call `shown`, which runs
 * change detection and reads the page, so a change has no visible effect before that call.
 */
import { Component, signal, viewChild } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { PortalContentComponent } from './portal-content-component';
import { PortalController } from './portal-controller';
import { PortalOutletComponent } from './portal-outlet-component';

/**
 * The left outlet's slot is written with spaces, which the slot input trims, so it still meets the
 * contents of "menu".
 */
@Component({
  imports: [PortalContentComponent, PortalOutletComponent],
  template: `
    <qv-portal-outlet id="left" slot=" menu " autoAttach [enabled]="left()" />
    @if (right()) {
      <qv-portal-outlet id="right" slot="menu" autoAttach />
    }
    <qv-portal-outlet id="other" slot="other" autoAttach />

    <qv-portal-content #first autoAttach [slot]="slot()" [enabled]="firstEnabled()">
      <b>first{{ count() }}</b>
    </qv-portal-content>
    @if (second(); as kind) {
      <qv-portal-content #newer slot="menu" autoAttach [greedyAttach]="kind === 'greedy'">
        <b>second</b>
      </qv-portal-content>
    }
  `,
})
class Host {
  readonly left = signal(true);
  readonly right = signal(false);
  readonly slot = signal('menu');
  readonly count = signal(0);
  readonly firstEnabled = signal(true);
  readonly second = signal<'greedy' | 'modest' | null>(null);
  readonly first = viewChild.required<PortalContentComponent>('first');
  readonly newer = viewChild.required<PortalContentComponent>('newer');
}

function setUp() {
  const fixture = TestBed.createComponent(Host);
  const root: HTMLElement = fixture.nativeElement;
  /** What each outlet shows, as "outlet:text". */
  const shown = () => {
    fixture.detectChanges();
    return [...root.querySelectorAll('.attached')].map((o) => `${o.id}:${o.textContent}`).join();
  };
  expect(shown()).toBe('left:first0');
  return { host: fixture.componentInstance, root, shown };
}

describe('portals', () => {
  it('moves the same live nodes to the outlet that asks last', () => {
    const { host, root, shown } = setUp();
    const node = root.querySelector('b');
    host.right.set(true);
    host.count.set(1);
    expect(shown()).toBe('right:first1');

    // The right outlet is destroyed and the left one disabled, so the content has no place to go.
    // Its component lives on in the host, and so does its node.
    host.right.set(false);
    host.left.set(false);
    expect(shown()).toBe('');
    host.left.set(true);
    expect(shown()).toBe('left:first1');
    // Compares identity: equal text in a freshly rendered node would not pass.
    expect(root.querySelector('b')).toBe(node);
  });

  it('gives a taken slot only to a greedy content, and leaves it empty when that goes', () => {
    const { host, shown } = setUp();
    // The steps build on each other. Removing the modest content changes nothing, as it was never
    // shown. Removing the greedy one empties the outlet, because a destroyed content only detaches
    // and the first content is not asked to attach again.
    for (const [second, result] of [
      ['modest', 'left:first0'],
      [null, 'left:first0'],
      ['greedy', 'left:second'],
      [null, ''],
    ] as const) {
      host.second.set(second);
      expect(shown()).toBe(result);
    }
  });

  it('falls back to the next content when the controller takes one out', () => {
    const { host, shown } = setUp();
    host.second.set('greedy');
    shown();
    // The newer content stays registered and enabled here, so the fallback lookup has to leave it
    // out to reach the first one.
    TestBed.inject(PortalController).detachPortal(host.newer());
    expect(shown()).toBe('left:first0');
  });

  it('takes a shown content along to its new slot', () => {
    const { host, shown } = setUp();
    host.slot.set('other');
    expect(shown()).toBe('other:first0');
  });

  it.each([true, false])('returns to enabled = %s however often it was suspended', (enabled) => {
    const { host, shown } = setUp();
    host.firstEnabled.set(enabled);
    shown();
    host.first().suspend(true);
    // Suspending is a flag and not a count, so the single `suspend(false)` below undoes both
    // calls.
    host.first().suspend(true);
    expect(shown()).toBe('');
    host.first().suspend(false);
    expect(shown()).toBe(enabled ? 'left:first0' : '');
  });
});
