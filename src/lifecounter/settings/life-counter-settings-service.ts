/*
 * Builds the settings entries from the current modes and shows them in an action menu, between the
 * entries a caller may add. Choosing a setting stores the new mode through `LifeCounterService`
 * and usually confirms it with a message. The entries are built anew for each showing, so their
 * texts and targets fit the modes at that moment.
 */
import { inject, Service } from '@angular/core';
import { addIcons } from 'ionicons';
import {
  linkOutline,
  swapHorizontalOutline,
  swapVerticalOutline,
  unlinkOutline,
} from 'ionicons/icons';
import { type ActionMenu, type ActionMenuEntry, ActionMenuService, PromptsService } from '#ui';
import { isCommanderDamageRecorded } from '../game/game-rules';
import { LifeCounterService } from '../game/life-counter-service';
import type { LifeCounterGame, LifeCounterModes } from '../game/records';
import { COMMANDER_ICON } from '../life-counter-assets';
import { gestureOf, getModesDescription } from './mode-descriptions';

export interface LifeCounterActionsOptions extends Omit<ActionMenu, 'entries'> {
  /**
   * Passed to the menu as its `trigger`.
   */
  event?: Event;
  /** Entries before and after the settings. */
  buttons?: ActionMenuEntry[];
  buttonsEnd?: ActionMenuEntry[];
  /** Called when a setting was changed. */
  onDismiss?: () => unknown;
}

const DISPLAY_MODES = [
  { mode: 'always', name: 'Always', toast: 'Commander damage will ALWAYS be displayed.' },
  {
    mode: 'auto',
    name: 'By mode',
    toast: 'Commander damage will be displayed as needed based on the game mode.',
  },
  {
    mode: 'on-demand',
    name: 'As needed',
    toast: 'Commander damage will be displayed when commander damage has been assigned.',
  },
] as const;

/** Shows the life counter's "Settings" action sheet. */
@Service()
export class LifeCounterSettingsService {
  private readonly service = inject(LifeCounterService);
  private readonly menus = inject(ActionMenuService);
  private readonly prompts = inject(PromptsService);

  /**
   * The entries refer to these icons by name, and the layout entry puts its name together at run
   * time, so both swap icons must be registered.
   */
  constructor() {
    addIcons({ linkOutline, swapHorizontalOutline, swapVerticalOutline, unlinkOutline });
  }

  async showLifeCounterActions(
    running: LifeCounterGame | null,
    { event, buttons = [], buttonsEnd = [], onDismiss, ...options }: LifeCounterActionsOptions = {},
  ): Promise<void> {
    // The start page has no game to pass. A new one of three players at 40 life then serves the
    // check for recorded damage and the tracking below.
    const game =
      running ?? this.service.newGame({ numPlayers: 3, startingLife: 40, pickFirstPlayer: true });
    const modes = this.service.modes();
    const isRecorded = isCommanderDamageRecorded(game);
    const settings = [
      this.layoutEntry(modes),
      this.linkEntry(modes),
      ...this.displayEntries(modes, isRecorded),
    ].map((entry) => ({
      ...entry,
      cssClass: isRecorded ? 'medium' : undefined,
      // The setting's handler is called first and stores its mode before it waits for the message,
      // so `onDismiss` already finds the new mode and does not wait for the message to go. The
      // callers' own buttons are not wrapped and don't trigger `onDismiss`.
      handler: () => Promise.all([entry.handler?.(), onDismiss?.()]),
    }));
    // The options are spread after the header and subheader, so a caller may replace those two.
    // What follows the spread can't be overridden.
    await this.menus.show({
      header: 'Settings',
      subHeader: getModesDescription(modes),
      ...options,
      trigger: event,
      track: (name) => this.service.track(name, game),
      showEvent: 'life-menu-show',
      entries: [...buttons, ...settings, ...buttonsEnd],
      cancel: { event: 'life-menu-cancel' },
    });
  }

  private layoutEntry({ controlLayout }: LifeCounterModes): ActionMenuEntry {
    // The entry offers the other layout. From "vertical" the next is "horizontal": the text ends
    // in "RIGHT / LEFT", the icon is "swap-horizontal-outline" and the event
    // "commander-layout-mode-horizontal".
    const next = controlLayout === 'vertical' ? 'horizontal' : 'vertical';
    return {
      text: `Controls: Switch to ${gestureOf(next)}`,
      icon: `swap-${next}-outline`,
      event: `commander-layout-mode-${next}`,
      handler: () => {
        this.service.setControlLayoutMode(next);
        return this.say(`Using ${gestureOf(next)} gesture for damage.`);
      },
    };
  }

  private linkEntry({ commanderDamageLinked }: LifeCounterModes): ActionMenuEntry {
    // True when a tap would link the damage, not when it is linked now. With the mode "none" the
    // entry reads "Link" and sets "life"; with "life" it reads "Unlink" and sets "none".
    const links = commanderDamageLinked !== 'life';
    return {
      text: `Commander damage: ${links ? 'Link' : 'Unlink'}`,
      icon: links ? 'link-outline' : 'unlink-outline',
      event: 'commander-damage-linked',
      handler: () => {
        this.service.setCommanderDamageLinkedMode(links ? 'life' : 'none');
        return this.say(`Commander damage will ${links ? 'ALSO' : 'NOT'} change life total.`);
      },
    };
  }

  private displayEntries(modes: LifeCounterModes, isRecorded: boolean): ActionMenuEntry[] {
    // Yields an entry for every mode, with `when` false for the one already in force.
    return DISPLAY_MODES.map(({ mode, name, toast }) => ({
      when: mode !== modes.commanderDamage,
      text: `Commander damage: ${name}`,
      icon: COMMANDER_ICON,
      event: `commander-damage-${mode}`,
      handler: async () => {
        this.service.setCommanderDamageMode(mode);
        // With no damage recorded, a switch to "auto" or "on-demand" is stored without a message.
        if (mode === 'always' || isRecorded) await this.say(toast);
      },
    }));
  }

  private say(message: string): Promise<unknown> {
    return this.prompts.notifyMessage({ message });
  }
}
