import { inject } from '@angular/core';
import { NamedOutletService } from '#navigation';
import { DomEvents } from '#util';

/** Gives the handler of a button that opens the global search on its decks. */
export function injectDeckSearch(): (event?: Event) => void {
  const outlets = inject(NamedOutletService);
  return (event) => {
    if (event) DomEvents.stopPropagation(event);
    void outlets.navigate(['tools', 'search'], {
      outlet: 'tools',
      skipLocationChange: true,
      queryParams: { segment: 'decks' },
    });
  };
}
