/*
 * Keeps a map from step name to the box drawn for it, so that `redraw` and `remove` find the box
 * that `draw` made. Both do nothing for a step without a box.
 */
import {
  ApplicationRef,
  type ComponentRef,
  createComponent,
  DOCUMENT,
  inject,
  Service,
} from '@angular/core';
import type { TourStep } from './tour-step';
import { TourStepComponent } from './tour-step-component';
import { TourStepsContainerService } from './tour-steps-container-service';

/** Creates and removes the boxes of steps, at the end of the body. */
@Service()
export class TourStepDrawerService {
  private readonly app = inject(ApplicationRef);
  private readonly document = inject(DOCUMENT);
  private readonly steps = inject(TourStepsContainerService);

  private readonly boxes = new Map<string, ComponentRef<TourStepComponent>>();

  /** The box has its size and its place when this returns. */
  draw(step: TourStep): TourStepComponent {
    const box = createComponent(TourStepComponent, { environmentInjector: this.app.injector });
    this.boxes.set(step.name, box);
    this.app.attachView(box.hostView);
    // The element must be in the page before change detection runs, or its measurements would be
    // zero. The inputs must be set by then too, since reading the required `step` earlier throws.
    this.document.body.append(box.location.nativeElement as HTMLElement);
    box.setInput('step', step);
    box.setInput('config', this.steps.getStepConfig(step.name));
    step.stepInstance = box.instance;
    box.changeDetectorRef.detectChanges();
    return box.instance;
  }

  redraw(step: TourStep): void {
    this.boxes.get(step.name)?.instance.redraw();
  }

  remove(step: TourStep): void {
    const box = this.boxes.get(step.name);
    if (!box) return;
    // Forgotten before it is destroyed, so a repeated call finds nothing to remove.
    this.boxes.delete(step.name);
    step.stepInstance = undefined;
    box.destroy();
    (box.location.nativeElement as HTMLElement).remove();
  }
}
