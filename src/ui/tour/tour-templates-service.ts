/*
 * Stores four optional templates, each behind a setter and a getter. A setter that is given
 * nothing keeps the earlier template, so one caller can supply some of them without wiping the
 * rest, and a template once set can be replaced but not taken away.
 */
import { Service, type TemplateRef } from '@angular/core';

type Template = TemplateRef<unknown> | undefined;

/** Templates that replace the buttons and the counter in the box of every step. */
@Service()
export class TourTemplatesService {
  private prevButton: Template;
  private nextButton: Template;
  private doneButton: Template;
  private counter: Template;

  setPrevButton(template: Template): void {
    this.prevButton = template ?? this.prevButton;
  }

  getPrevButton(): Template {
    return this.prevButton;
  }

  setNextButton(template: Template): void {
    this.nextButton = template ?? this.nextButton;
  }

  getNextButton(): Template {
    return this.nextButton;
  }

  setDoneButton(template: Template): void {
    this.doneButton = template ?? this.doneButton;
  }

  getDoneButton(): Template {
    return this.doneButton;
  }

  setCounter(template: Template): void {
    this.counter = template ?? this.counter;
  }

  getCounter(): Template {
    return this.counter;
  }
}
