/*
 * Turns dialogs into promises that other actions can await. A zone is picked from an action sheet
 * and a number is typed into an alert. Both go through `TableSheets.answerOf`, so an answer given
 * after the deal has changed counts as cancelled. `promptZone` passes a cancel on to its caller,
 * while `performActionWithX` catches it and never reaches the action.
 */
import { inject, Service } from '@angular/core';
import { SimulatorService, type SimulatorZone, type ZoneTarget } from '#simulator/core';
import { ActionCancelledError, AlertHelper, ignoreCancel, OverlayFactory } from '#ui';
import { Numbers } from '#util';
import { TableSheets } from './table-sheets';

export interface ZoneChoice {
  zone: SimulatorZone;
  target: ZoneTarget;
  /** The cards are to be placed in random order. */
  random: boolean;
}

export interface ZonePromptOptions {
  header?: string;
  subHeader?: string;
  exclude?: SimulatorZone | readonly SimulatorZone[];
  /** Which ends of the library are offered, in place of the library as a whole. */
  libraryTargets?: 'both' | ZoneTarget;
}

export interface NumberPromptOptions {
  header?: string;
  message?: string;
  min?: number;
  max?: number;
  /** What a blank entry stands for. */
  default?: number;
  placeholder?: string | number;
  trackingEvent?: string;
}

const LIBRARY_ENDS = [
  { text: 'Library (Top)', target: 'top' },
  { text: 'Library (Bottom)', target: 'bottom' },
] as const;

/** Asks the player for a zone or for a number. */
@Service()
export class TablePrompts {
  private readonly simulator = inject(SimulatorService);
  private readonly sheets = inject(TableSheets);
  private readonly overlays = inject(OverlayFactory);

  /** Fails with `ActionCancelledError` when the sheet is closed without a choice. */
  readonly promptZone = (options: ZonePromptOptions = {}): Promise<ZoneChoice> => {
    const { header = 'Choose a Zone', subHeader } = options;
    const choice = new Promise<ZoneChoice>((resolve, reject) => {
      const entries = this.zoneChoices(options).map(({ text, icon, zone, target }) => ({
        text,
        icon,
        immediate: true,
        // Has to run within the tap, hence `immediate`: after a delay it would lose to the
        // rejection in `onWillDismiss`. A promise settles once, so a rejection that follows a
        // choice changes nothing.
        handler: () => resolve({ zone, target, random: zone === 'library' && target === 'bottom' }),
      }));
      const onWillDismiss = () => reject(new ActionCancelledError());
      // If the sheet can't be shown, no handler will run, so the failure itself has to settle the
      // promise.
      this.sheets.show({ header, subHeader, entries, onWillDismiss }).catch(reject);
    });
    return this.sheets.answerOf(choice);
  };

  /** Runs the action with the number entered, if that is in range. */
  readonly performActionWithX = async (
    action: (x: number) => unknown,
    options: NumberPromptOptions = {},
  ): Promise<void> => {
    // A `max` that is passed as `undefined` gets this cap too, which `cascadeCards` relies on.
    const { min, max = 9_999_999_999, trackingEvent = 'select-x' } = options;
    this.sheets.track(`${trackingEvent}-prompt`);
    try {
      const text = await this.sheets.answerOf(
        this.askForNumber({ ...options, max, trackingEvent }),
      );
      // The default has to pass the range check as well. With `min` 1 and a default of 0, as for
      // an empty zone, a blank entry ends here without an action.
      const x = text.trim() ? Numbers.ensureInteger(text) : (options.default ?? 0);
      if (x < (min ?? -Infinity) || x > max) return;
      this.sheets.track(`${trackingEvent}-${x}`);
      // Awaited so that a cancel in a second dialog, such as the zone prompt of `moveXCards`, also
      // lands in the catch below.
      await action(x);
    } catch (error) {
      ignoreCancel(error);
    }
  };

  private async askForNumber(options: NumberPromptOptions): Promise<string> {
    const { header = 'Select a value for X', message, min, max, placeholder = 'X' } = options;
    const attributes = { 'aria-label': header, inputmode: 'numeric' };
    const alert = await this.overlays.alert({
      header,
      message,
      inputs: [
        { name: 'cards', type: 'number', min, max, placeholder: `${placeholder}`, attributes },
      ],
      buttons: [
        {
          text: 'Cancel',
          role: 'cancel',
          handler: () => this.sheets.track(`${options.trackingEvent}-cancel`),
        },
        { text: 'Okay', role: 'default' },
      ],
    });
    AlertHelper.initDefaultActions(alert);
    // Listens for the dismissal before presenting, so that a quick close can't be missed.
    const [{ data, role }] = await Promise.all([
      alert.onDidDismiss<{ values?: { cards?: string } }>(),
      alert.present(),
    ]);
    if (role !== 'default') throw new ActionCancelledError();
    // A missing value becomes an empty string, which the caller reads as a blank entry.
    return String(data?.values?.cards ?? '');
  }

  private zoneChoices({ exclude = [], libraryTargets }: ZonePromptOptions) {
    const configs = [...this.simulator.getAllZoneConfigs()];
    return configs
      .sort((a, b) => b.name.localeCompare(a.name))
      .flatMap(({ zone, name, icon, iconSrc }) => {
        // `libraryTargets` wins over `exclude` for the library. Moving from its top passes
        // `exclude: 'library'` with `libraryTargets: 'bottom'`, which leaves the single entry
        // "Library (Bottom)". Without `libraryTargets`, the same `exclude` drops the library
        // altogether.
        const ends: readonly { text: string; target: ZoneTarget }[] =
          zone === 'library' && libraryTargets
            ? LIBRARY_ENDS.filter(({ target }) => [target, 'both'].includes(libraryTargets))
            : [exclude].flat().includes(zone)
              ? []
              : [{ text: name, target: this.simulator.defaultTarget(zone) }];
        return ends.map((end) => ({ ...end, zone, icon: icon ?? iconSrc }));
      });
  }
}
