import { inject, Service } from '@angular/core';
import type { ActionSheetButton, ActionSheetOptions } from '@ionic/core/components';
import { addIcons } from 'ionicons';
import { close } from 'ionicons/icons';
import { DomEvents } from '#util';
import { LastInput } from '../events';
import { ignoreCancel } from './action-cancelled-error';
import { ActionSheetHelper } from './action-sheet-helper';
import { anchorSheet, prefersAnchoredSheet } from './anchor-sheet';
import { OverlayFactory } from './overlay-factory';

/** The height of an entry in a menu that opens at its control. */
const ROW_HEIGHT = 40;

export interface ActionMenuEntry extends Omit<ActionSheetButton, 'handler'> {
  /** When the field is there at all, the entry is shown only for a truthy value. */
  when?: unknown;
  /** The analytics event of choosing this entry. */
  event?: string;
  /** Runs once the sheet has closed. A prompt of its own that the user cancels ends it quietly. */
  handler?: () => unknown;
}

export interface ActionMenu extends Omit<ActionSheetOptions, 'buttons'> {
  entries: readonly ActionMenuEntry[];
  /** The tap that opens the menu; it is stopped, so that it doesn't reach the row below. */
  trigger?: Event | null;
  /** Sends an analytics event with this menu's category and label. */
  track?: (event: string) => unknown;
  showEvent?: string;
  /** Changes to the closing "Cancel" entry, such as its `event`; false leaves it out. */
  cancel?: ActionMenuEntry | false;
  /** Runs the handlers within the tap, which browsers demand for writing to the clipboard. */
  immediate?: boolean;
  /** Where the menu opens on a desktop. Defaults to where the user acted last. */
  anchor?: Element;
  /** Called when the sheet starts to close, even if that is before it has finished opening. */
  onWillDismiss?: () => void;
}

/** Shows a menu that is given as data, as an action sheet. */
@Service()
export class ActionMenuService {
  private readonly overlays = inject(OverlayFactory);
  private readonly lastInput = inject(LastInput);

  constructor() {
    addIcons({ close });
  }

  /** Resolves with the sheet once it is shown. */
  async show(menu: ActionMenu): Promise<HTMLIonActionSheetElement> {
    const { entries, trigger, track, showEvent, cancel, immediate, anchor, ...rest } = menu;
    const { onWillDismiss, ...options } = rest;
    const edges = anchor?.getBoundingClientRect() ?? this.lastInput.edges;
    if (trigger) DomEvents.stopPropagation(trigger);
    if (showEvent) track?.(showEvent);

    const closing =
      cancel === false ? [] : [{ text: 'Cancel', icon: 'close', role: 'cancel', ...cancel }];
    const buttons = [...entries, ...closing]
      .filter((entry) => !('when' in entry) || entry.when)
      .map(({ when: _when, event, handler, ...button }): ActionSheetButton => {
        const choose = async () => {
          if (event) track?.(event);
          await handler?.();
        };
        const run = () => choose().catch(ignoreCancel);
        // Ionic keeps the sheet open for as long as a promise that it is given is pending.
        return { ...button, handler: immediate ? () => void run() : run };
      });
    if (!immediate) ActionSheetHelper.decorateActionsAwaitMenuClose(buttons);

    const sheet = await this.overlays.actionSheet({ translucent: true, ...options, buttons });
    if (edges && prefersAnchoredSheet()) {
      const rows = buttons.length + Number(!!options.header) + Number(!!options.subHeader);
      anchorSheet(sheet, edges, rows * ROW_HEIGHT);
    }
    sheet.addEventListener('keydown', moveFocus);
    if (onWillDismiss) void sheet.onWillDismiss().then(onWillDismiss);
    await sheet.present();
    return sheet;
  }
}

/** The arrow keys lead through the entries. At first the sheet itself has the focus. */
function moveFocus(event: KeyboardEvent): void {
  const step = { ArrowDown: 1, ArrowUp: -1 }[event.key];
  if (!step) return;
  const sheet = event.currentTarget as HTMLElement;
  const entries = Array.from(
    sheet.querySelectorAll<HTMLElement>('.action-sheet-button:not([disabled])'),
  );
  const at = entries.findIndex((entry) => entry.matches(':focus'));
  const next = at < 0 && step < 0 ? -1 : (at + step) % entries.length;
  event.preventDefault();
  entries.at(next)?.focus();
}
