import { Service } from '@angular/core';

export interface CanComponentDeactivate {
  canDeactivate(): unknown;
}

/** Leaves it to the page whether it may be left. */
@Service()
export class CanDeactivateGuard {
  async canDeactivate(component: CanComponentDeactivate | null): Promise<boolean> {
    return !!(await component?.canDeactivate());
  }
}
