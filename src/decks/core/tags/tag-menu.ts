/*
 * Opens the action sheet of one tag and hands the user's choice to the caller's callbacks, with a
 * confirmation in between when the choice is to delete.
 */
import { inject, Service } from '@angular/core';
import { addIcons } from 'ionicons';
import { create, options, trash } from 'ionicons/icons';
import { ActionMenuService, PromptsService } from '#ui';
import { Strings } from '#util';

export interface TagMenuChoices {
  /** Leaves only the colour to be changed. */
  readonly: boolean;
  /**
   * Handed to the menu as a bare function, as is `changeColor`, so neither may rely on `this`.
   */
  rename(): void;
  changeColor(): void;
  /** Called once the user has confirmed. */
  delete(): void;
}

/** The menu of one tag. It only asks; the changes are its caller's. */
@Service()
export class TagMenu {
  private readonly menus = inject(ActionMenuService);
  private readonly prompts = inject(PromptsService);

  constructor() {
    addIcons({ create, options, trash });
  }

  show(name: string, choices: TagMenuChoices): Promise<HTMLIonActionSheetElement> {
    // A read-only tag loses both the rename and the delete entry by this one flag.
    const when = !choices.readonly;
    const confirmDeletion = async () => {
      // A refusal rejects here, so the callback below is never reached.
      await this.prompts.verifyProceed({
        header: `Delete '${name}'?`,
        message: 'This tag will be removed from ALL decks and cannot be un-done.',
      });
      choices.delete();
    };
    return this.menus.show({
      header: Strings.capitalizeFirst(name),
      cssClass: 'action-sheet-tags-menu',
      entries: [
        { when, text: 'Rename', icon: 'create', handler: choices.rename },
        { text: 'Change color', icon: 'options', handler: choices.changeColor },
        { when, text: 'Delete tag', icon: 'trash', role: 'destructive', handler: confirmDeletion },
      ],
    });
  }
}
