/*
 * Runs the step container against a real page, whose two anchors share the name 'menu', and checks
 * which element and which record a step name leads to. The signals of the page hide or remove
 * anchors between runs. The start helper renders that change, sets the options and moves to the
 * first step, so calling it again begins a new run on the same service.
 */
import { Component, signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { BehaviorSubject } from 'rxjs';
import { TourConfigError, TourRangeError } from './tour-errors';
import type { TourOptions } from './tour-options';
import { TourOptionsService } from './tour-options-service';
import { TourDirection } from './tour-step';
import { TourStepDirective } from './tour-step-directive';
import { TourStepsContainerService } from './tour-steps-container-service';

@Component({
  imports: [TourStepDirective],
  template: `
    @if (anchored()) {
      <div style="position: fixed"><b id="first" tourStep="menu" [title]="title"></b></div>
      <div [class.ion-page-hidden]="left()"><b id="second" tourStep="menu"></b></div>
    }
    <b id="plain"></b>
  `,
})
class Page {
  readonly anchored = signal(true);
  readonly left = signal(false);
  readonly title = new BehaviorSubject('Menu');
}

function setUp() {
  const page = TestBed.createComponent(Page).componentInstance;
  const steps = TestBed.inject(TourStepsContainerService);
  const start = (options: TourOptions) => {
    // Rendering comes first, so that anchors and classes match the signals before the service
    // looks for elements.
    TestBed.tick();
    TestBed.inject(TourOptionsService).setOptions(options);
    steps.init();
    return steps.get(TourDirection.NEXT);
  };
  return { page, steps, start };
}

describe('TourStepsContainerService', () => {
  it('takes the last anchor on the current page, else the selector', () => {
    const { page, start } = setUp();
    const tour = { steps: [{ name: 'menu', selector: '#plain' }] };
    expect(start(tour)?.element.id).toBe('second');
    page.left.set(true);
    expect(start(tour)).toMatchObject({ element: { id: 'first' }, isElementOrAncestorFixed: true });
    page.anchored.set(false);
    expect(start(tour)?.element.id).toBe('plain');
    // With no selector the name itself serves as the CSS selector, and the page has no menu
    // element, so nothing is found.
    expect(start({ steps: ['menu'] })).toBeUndefined();
  });

  it('keeps the side of a step within a run, and nothing of it for the next', () => {
    const { steps, start } = setUp();
    const beforeShow = () => undefined;
    start({ steps: [{ name: 'menu', beforeShow }] });
    // The padded name still finds its entry because it is trimmed, and the position lands in the
    // very record that the next lookup returns.
    steps.updatePosition(' menu ', 'left');
    expect(steps.getTourStep('menu')).toMatchObject({ position: 'left', beforeShow });
    expect(start({ steps: ['menu'] })).toMatchObject({
      position: undefined,
      beforeShow: undefined,
    });
  });

  it('follows a title that is a stream', () => {
    const { page, start } = setUp();
    const titles: unknown[] = [];
    // Only the first anchor has a bound title, so the second one has to be off the current page.
    page.left.set(true);
    start({ steps: ['menu'] })?.title.subscribe((title) => titles.push(title));
    page.title.next('Side menu');
    expect(titles).toEqual(['Menu', 'Side menu']);
  });

  it('moves from the step to start with, and fails outside the list', () => {
    const { steps, start } = setUp();
    expect(start({ steps: ['menu@decks', '#plain'], startWith: '#plain' })?.name).toBe('#plain');
    // The tour stands at index 1 of two: going back leads to 'menu' with the route given after the
    // @, and nothing lies ahead.
    expect(steps.getStepRoute(TourDirection.PREV)).toEqual(['decks']);
    expect(steps.getStepRoute(TourDirection.NEXT)).toBeNull();
    expect(() => steps.get(TourDirection.NEXT)).toThrow(TourRangeError);
    expect(() => steps.getStepNumber('other')).toThrow(TourConfigError);
  });
});
