/*
 * Takes the user from the binder picker to the updated binder. `add` asks for the binder first,
 * then gets the cards, and only then reads the binder again and writes the merged result. A
 * dismissed picker or a failed loading ends it before anything is written.
 */
import { inject, Injector, Service } from '@angular/core';
import { NavController } from '@ionic/angular/nav-controller';
import type { CardSet, Finish } from '#cards/core';
import { AccessService } from '#core';
import { PromptsService } from '#ui';
import { Numbers } from '#util';
import { BINDER_ACCESS, type BinderAccess, type TargetBinder } from './collection-access';
import type { AddToBinderButtonOptions } from './set-actions-options';
import { SetCards } from './set-cards';
import { countCopies, withCardsAdded } from './with-cards-added';

/** Adds a set, or some of its cards, to a binder of the user's choice. */
@Service()
export class SetToBinder {
  private readonly loadBinders = inject(BINDER_ACCESS);
  private readonly access = inject(AccessService);
  private readonly prompts = inject(PromptsService);
  private readonly setCards = inject(SetCards);
  private readonly injector = inject(Injector);

  async add(
    set: CardSet,
    { descriptor, population }: Required<AddToBinderButtonOptions>,
  ): Promise<void> {
    // The token provides a loader, so picker and collection are fetched on the first use and not
    // with this service.
    const binders = await this.loadBinders();
    const choice = await this.choose(binders, set);
    if (!choice?.selected) return;
    // A foil-only set overrides the picker's answer, which falls back to nonfoil when it names no
    // finish.
    const finish: Finish = set.foil_only ? 'foil' : (choice.finish ?? 'nonfoil');
    // The picker may return text or nothing: `'3'` gives 3, a missing value 1, and 0 or less is
    // raised to 1.
    const quantity = Math.max(1, Numbers.ensureInteger(choice.quantity, 1));
    // Throws a cancellation after telling the user when no cards come, so the update below is
    // never reached with an empty list.
    const added = await this.setCards.require(set, population);

    // A sync may have changed the binder since it was chosen. Nothing waits from here to the write.
    const { id } = choice.selected;
    const binder = binders.getBinder(id);
    if (!binder) throw new Error(`Could not find binder with id ${id}`);
    const cards = withCardsAdded(binder.cards, added, { finish, quantity });
    // The total is counted over the merged cards, not just the new ones, because it replaces the
    // stored total.
    await binders.updateBinder({ id, cards, totalCards: countCopies(cards) });

    const copies = quantity > 1 ? `(${quantity} copies) of ` : '';
    await this.prompts.notifyMessage({
      message: `Added ${copies}${descriptor} to ${binder.name}.`,
      buttons: [{ text: 'View binder', handler: () => void this.view(binder) }],
    });
  }

  private choose(binders: BinderAccess, set: CardSet) {
    const { EDIT_BINDER } = this.access.actions.collection;
    // Foil-only and digital-only sets leave nothing to choose, so the finish select is hidden for
    // them.
    const showFinishSelect = !set.foil_only && !set.digital_only;
    return binders.chooseBinder({
      // Offers only binders that the user may edit, judged by their owner.
      filterResults: (binder) => this.access.can(EDIT_BINDER, { userId: binder.sourceId }),
      showQuantitySelect: true,
      showFinishSelect,
      finishOptionsDefault: showFinishSelect ? ['foil', 'nonfoil'] : ['nonfoil'],
      mergeModes: ['merge'],
    });
  }

  private view({ id }: TargetBinder): Promise<boolean> {
    const target = [{ outlets: { primary: ['collection', id] } }];
    // The controller is looked up when the button is pressed, so adding cards doesn't depend on
    // it.
    return this.injector.get(NavController).navigateForward(target);
  }
}
