import { inject, Injector, Service } from '@angular/core';
import type { Card } from '#cards/core';
import type { ActionMenuEntry } from '#ui';
import { DomEvents } from '#util';

/** Opens the menu that adds a card to a deck or binder. Its code is loaded on first use. */
@Service()
export class AddToMenu {
  private readonly injector = inject(Injector);
  private isOpening = false;

  async show(card: Card, event?: Event, buttons?: readonly ActionMenuEntry[]): Promise<void> {
    DomEvents.stopPropagation(event);
    if (this.isOpening) return;
    this.isOpening = true;
    try {
      const { CardAddToMenuService } = await import('#collection/actions');
      await this.injector.get(CardAddToMenuService).showAddToMenu(card, { buttons });
    } finally {
      this.isOpening = false;
    }
  }
}
