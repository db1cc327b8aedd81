import { inject, Service } from '@angular/core';
import { NamedOutletService } from '#navigation';
import { MenuService } from '#shell/menu';

const TOOLS = { outlet: 'tools' } as const;

/** The ways between the life counter's pages, and out of the tools outlet. */
@Service()
export class LifeCounterNavigation {
  private readonly outlets = inject(NamedOutletService);
  private readonly menus = inject(MenuService);

  toStart(options: { replaceUrl?: boolean } = {}): Promise<unknown> {
    return this.outlets.navigate(['tools', 'life'], { ...TOOLS, ...options });
  }

  toCounter(options: { replaceUrl?: boolean } = {}): Promise<unknown> {
    return this.outlets.navigate(['tools', 'life', 'counter'], { ...TOOLS, ...options });
  }

  toSearch(): Promise<unknown> {
    return this.outlets.navigate(['tools', 'search'], TOOLS);
  }

  close(): Promise<unknown> {
    return this.outlets.close(TOOLS);
  }

  /** For the frame's `beforeDismiss`: slides the tools panel shut while the page still shows. */
  getCloseToolsFn(): () => Promise<unknown> {
    return () => this.menus.close('tools');
  }
}
