/*
 * Asks for a number, checks it against what the zone holds and hands it to `SimulatorService`,
 * which changes the game. The actions share `TablePrompts.performActionWithX`, which handles the
 * dialog, the range and a cancel, and they take their usual range from `upToThreeOf`. Moving cards
 * asks a second question, for the destination. Cascading calls back into this class to offer the
 * card that was found or to report that there was none.
 */
import { inject, Service } from '@angular/core';
import {
  type SimulationParticipant,
  SimulatorService,
  type SimulatorZone,
  type ZoneTarget,
} from '#simulator/core';
import { html, ignoreCancel, PromptsService } from '#ui';
import type { Nil } from '#util';
import { TablePrompts } from './table-prompts';
import { TableSheets } from './table-sheets';

type Named = readonly { name?: string }[];

const cardWord = (count: number) => (count === 1 ? 'card' : 'cards');
const listItems = (cards: Named) => cards.map(({ name }) => html`<li>${name}</li>`);

/** The actions that begin by asking for a number. */
@Service()
export class XCardActions {
  private readonly simulator = inject(SimulatorService);
  private readonly sheets = inject(TableSheets);
  private readonly ask = inject(TablePrompts);
  private readonly prompts = inject(PromptsService);

  readonly promptLifeTotal = (participant?: SimulationParticipant | Nil): Promise<void> => {
    // A life total of 0 is kept, as `??` replaces only null and undefined. The total is both
    // placeholder and default, so confirming a blank entry sets the number that is shown.
    const total = participant?.state?.life?.total ?? 20;
    return this.ask.performActionWithX((x) => this.simulator.updateLifeTotal(x), {
      header: 'Set life',
      message: 'Enter new life total',
      min: 0,
      default: total,
      placeholder: total,
      trackingEvent: 'update-life-total',
    });
  };

  readonly moveXCards = (zone: SimulatorZone, options: { source?: ZoneTarget } = {}) => {
    // Anything but `'top'`, including no source at all, means the bottom.
    const source = options.source === 'top' ? 'top' : 'bottom';
    const otherEnd = source === 'top' ? 'bottom' : 'top';
    const from = `Move X cards from ${source} of ${this.simulator.getZoneConfig(zone)?.name ?? zone}`;
    // Runs after the number has passed its check, and asks for the destination. `placement`
    // carries the target and the random flag on to `moveX`. If the zone sheet is closed,
    // `promptZone` rejects and no card moves. For cards from the top of the library, the library
    // itself is offered only as its bottom end.
    const move = async (x: number) => {
      const { zone: to, ...placement } = await this.ask.promptZone({
        header: `Move ${x} ${cardWord(x)} to...`,
        subHeader: `${from} to.`,
        exclude: zone,
        libraryTargets: zone === 'library' ? otherEnd : undefined,
      });
      this.simulator.moveX(zone, to, x, { source, ...placement });
    };
    return this.ask.performActionWithX(move, {
      ...this.upToThreeOf(zone),
      header: `Move ${source} X cards`,
      message: `${from} to another location`,
      trackingEvent: `move-top-${zone}`,
    });
  };

  /**
   * X is a mana value here and not a number of cards, so the library's size must not limit it.
   * `max: undefined` therefore has to come after the spread, where it replaces the count.
   */
  readonly cascadeCards = (): Promise<void> =>
    this.ask.performActionWithX(
      (x) =>
        this.simulator.cascadeCards(x, {
          // The cascade gets a promise of yes or no from `cast`, whereas the report of a miss is
          // started and not waited for.
          cast: (card, exiled) => this.confirmCast(card.name, exiled),
          missed: (_card, exiled) => void this.reportMiss(x, exiled),
        }),
      {
        ...this.upToThreeOf('library'),
        max: undefined,
        header: 'Cascade for X',
        message:
          'Exile cards from the top of your library until you exile a non-land card with MV less than X. You may cast that card.',
        trackingEvent: 'cascade-library',
      },
    );

  readonly manifestX = (): Promise<void> =>
    this.ask.performActionWithX((x) => this.simulator.manifest(x), {
      ...this.upToThreeOf('library'),
      default: 3,
      placeholder: 3,
      header: 'Manifest X cards...',
      message: 'Manifest X cards from the top of your Library',
      trackingEvent: 'manifest-library-x',
    });

  /** Looks at the top of the library. Without a count, or with 0, it asks for one. */
  readonly setScryAmount = async (count?: number): Promise<void> => {
    // Sets the count and clears the filter before the library comes into view.
    const scry = (x: number) => {
      this.simulator.setLibraryVisibleCount(x);
      this.simulator.clearLibraryFilter();
      this.simulator.setView('library');
    };
    // A count from the caller skips the prompt, and with it the range check and the tracking.
    if (count) return scry(count);
    await this.ask.performActionWithX(scry, {
      ...this.upToThreeOf('library'),
      header: 'Scry X cards',
      message: 'Look at the top X cards of your Library',
      trackingEvent: 'view-library',
    });
  };

  /**
   * Limits X to the cards in the zone when the prompt opens. With 60 cards the range is 1 to 60
   * and the default 3; with 2 cards the range is 1 to 2 and the default 2. An empty zone gives
   * `min` 1 and `max` 0, so no number passes and the action doesn't run.
   */
  private upToThreeOf(zone: SimulatorZone) {
    const max = this.simulator.count(zone);
    return { min: 1, max, default: Math.min(3, max), placeholder: Math.min(3, max) };
  }

  /**
   * `exiled` holds the cards passed over on the way and not the one on offer, hence "other" in the
   * text. When there are none, the message is the lead alone, without a list or note.
   */
  private confirmCast(name: string, exiled: Named): Promise<boolean> {
    const count = exiled.length;
    const lead = `Exiled ${count} other ${cardWord(count)} from top of library`;
    const note =
      count === 1
        ? '(It has been put at the bottom of your Library.)'
        : '(These cards have been put at the bottom of your Library in random order.)';
    const question = this.prompts.verifyProceed({
      header: `Cast ${name}?`,
      subHeader: 'Without paying its mana cost.',
      message: count
        ? html`${lead}:
            <ul>
              ${listItems(exiled)}
            </ul>
            <i>${note}</i>`
        : `${lead}.`,
      cancelLabel: 'No',
    });
    // Proceeding gives true. A cancel gives false, and so does a deal that changed while the
    // question was open, because `answerOf` turns that into a cancel. `?? false` is needed because
    // `ignoreCancel` has no answer of its own to give.
    return this.sheets.answerOf(question).then(
      () => true,
      (error: unknown) => ignoreCancel(error) ?? false,
    );
  }

  /**
   * Numbers the cards in the order they are passed in, unlike the bulleted list in `confirmCast`.
   */
  private reportMiss(x: number, exiled: Named): Promise<void> {
    const lead = `Revealed/exiled ${exiled.length} ${cardWord(exiled.length)} from top of library`;
    return this.prompts.notifyMessageAlert({
      header: 'Nothing to cast',
      subHeader: `No castable cards in library with mana value less than ${x}.`,
      message: exiled.length
        ? html`${lead}:
            <ol>
              ${listItems(exiled)}
            </ol>`
        : `${lead}.`,
    });
  }
}
