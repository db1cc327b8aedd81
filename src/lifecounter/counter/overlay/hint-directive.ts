import { DestroyRef, Directive, inject, input, numberAttribute, type OnInit } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { timer } from 'rxjs';
import { HintsService, TooltipDirective } from '#ui';

/** Shows its element's tooltip unasked the first few times, until the user dismisses it. */
@Directive({ selector: '[tooltip][hint]' })
export class HintDirective implements OnInit {
  /** The hint's id. */
  readonly hint = input.required<string>();
  readonly hintDelay = input(0, { transform: numberAttribute });

  private readonly hints = inject(HintsService);
  private readonly tooltip = inject(TooltipDirective);
  private readonly life = inject(DestroyRef);

  ngOnInit(): void {
    // Waiting here, not in the service, keeps an element that left early from using up a showing.
    timer(this.hintDelay())
      .pipe(takeUntilDestroyed(this.life))
      .subscribe(() => void this.hints.showTooltip(this.hint(), this.tooltip));
    this.tooltip.tooltipDismissed
      .pipe(takeUntilDestroyed(this.life))
      .subscribe(() => void this.hints.dismiss(this.hint()));
  }
}
