/*
 * Checks that root components need a container first, and that removing one leaves its neighbour
 * alone. `TestRoot` lends its own container as the root.
 */
import { Component, inject, ViewContainerRef } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { DynamicComponentService } from './dynamic-component-service';

@Component({ selector: 'qv-test-root', template: '' })
class TestRoot {
  readonly container = inject(ViewContainerRef);
}

@Component({ selector: 'qv-test-tip', template: '' })
class TestTip {}

it('puts components at the root once it is known, and removes only the one named', () => {
  const views = TestBed.inject(DynamicComponentService);
  expect(() => views.createRootComponent(TestTip)).toThrow('was not initialized');

  const { container } = TestBed.createComponent(TestRoot).componentInstance;
  views.setRootViewContainerRef(container);
  // With `insert`, the new view is inserted a second time, which must not make it count twice.
  const removed = views.createRootComponent(TestTip, { insert: true });
  const kept = views.createRootComponent(TestTip);
  views.removeRootComponent(removed);
  // Repeated on purpose: a view that is already gone must not cost `kept` its place.
  views.removeRootComponent(removed);
  expect(container.length).toBe(1);
  expect(kept.location.nativeElement.isConnected).toBe(true);
});
