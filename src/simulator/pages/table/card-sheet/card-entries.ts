/*
 * Builds the sheet entries for copying, marking, turning, moving and lending a card, from the
 * state that the card and the table have when the sheet is made. Texts and conditions are settled
 * at that point, while the change itself waits in a handler that calls the simulator or the
 * participants service. Handlers that need typed input get it through one shared prompt helper.
 * The moves are already filtered by `when`; the other conditional entries leave that to the
 * caller.
 */
import { inject, Injectable } from '@angular/core';
import { getDefaultCounters, isFlippable } from '#cards/core';
import {
  HIDDEN_ZONES,
  type PopulatedSimulatorCard,
  SimulationParticipantsService,
  SimulatorService,
  type SimulatorZone,
  type ZoneTarget,
} from '#simulator/core';
import { type PromptOptions, PromptsService } from '#ui';
import { Numbers, Strings } from '#util';
import { type SheetEntry, TableSheets } from '../../actions/table-sheets';
import { rowOf, upFace } from '../card-facts';

const MAX_DECK_NAME = 10;

/**
 * "mono red burn" has 13 characters and becomes "Mono red b...". Only an undefined name counts as
 * unknown; an empty one stays empty.
 */
function shortDeckName(name: string | undefined): string {
  if (name === undefined) return 'Unknown deck';
  const short = name.length > MAX_DECK_NAME ? `${name.slice(0, MAX_DECK_NAME)}...` : name;
  return Strings.capitalizeFirst(short);
}

/** The sheet entries that any card has, whatever its rules text. */
@Injectable()
export class CardEntries {
  private readonly simulator = inject(SimulatorService);
  private readonly participants = inject(SimulationParticipantsService);
  private readonly sheets = inject(TableSheets);
  private readonly prompts = inject(PromptsService);

  copy(card: PopulatedSimulatorCard, zone: SimulatorZone): SheetEntry {
    return {
      when: this.simulator.isCardVisible(card),
      text: 'Create a copy',
      icon: 'copy-outline',
      // The copy joins a card on the battlefield in the same row. From any other zone it goes to
      // the stack, and those two zones are the only ones it may exist in.
      handler: () =>
        this.simulator.addTokens(card, {
          quantity: 1,
          zone: zone === 'battlefield' ? zone : 'stack',
          existsIn: ['stack', 'battlefield'],
          role: card.role,
        }),
    };
  }

  /**
   * Cards outside the battlefield and exile get no counter entries. Setting is offered only while
   * there are no counters, resetting and removing only while there are some; adding is possible in
   * both cases.
   */
  counters(card: PopulatedSimulatorCard, zone: SimulatorZone): SheetEntry[] {
    if (zone !== 'battlefield' && zone !== 'exile') return [];
    const { simulator } = this;
    const hasCounters = simulator.hasCounters(card);
    // The default of the face that is up serves both as the reset value and as the suggestion in
    // the prompt.
    const value = getDefaultCounters(card, upFace(card));
    return [
      {
        when: hasCounters,
        text: 'Reset counters',
        icon: 'refresh-outline',
        handler: () => simulator.setCounters(card, value),
      },
      {
        when: !hasCounters,
        text: 'Set counters',
        icon: 'add-circle-outline',
        handler: async () => {
          const input = { type: 'number', min: 0, value } as const;
          const text = await this.ask({ header: 'Set counters', input });
          // The prompt answers with text even for a number input, so it is converted before it is
          // stored.
          simulator.setCounters(card, Numbers.ensureInteger(text));
        },
      },
      { text: 'Add counter', icon: 'add-outline', handler: () => simulator.addCounters(card, 1) },
      {
        when: hasCounters,
        text: 'Remove counter',
        icon: 'remove-outline',
        handler: () => simulator.addCounters(card, -1),
      },
    ];
  }

  /** The note, and the power and toughness written on the card. */
  writings(card: PopulatedSimulatorCard, zone: SimulatorZone): SheetEntry[] {
    const { simulator } = this;
    const { note = '', stats = '' } = card;
    return [
      {
        text: 'Set note',
        icon: 'text-outline',
        handler: async () =>
          simulator.setNote(card, await this.ask({ header: 'Set note', input: { value: note } })),
      },
      {
        when: zone === 'battlefield',
        text: 'Set power / toughness',
        icon: 'shield-half-outline',
        handler: async () => {
          const header = 'Set power and toughness';
          // `allowBlank` lets the user empty the field, and the comparison below skips the update
          // when the text was left as it was.
          const text = await this.ask({ header, input: { value: stats }, allowBlank: true });
          if (text !== stats) simulator.setStats(card, text);
        },
      },
      {
        when: zone === 'battlefield' && simulator.hasStats(card),
        text: 'Clear power and toughness',
        icon: 'trash-bin-outline',
        // Called without a value, this clears the writing; the note entry below works the same
        // way.
        handler: () => simulator.setStats(card),
      },
      {
        when: simulator.hasNote(card),
        text: 'Clear note',
        icon: 'trash-bin-outline',
        handler: () => simulator.setNote(card),
      },
    ];
  }

  /** Flipping, revealing and turning face down. */
  faces(card: PopulatedSimulatorCard, zone: SimulatorZone): SheetEntry[] {
    const { simulator } = this;
    const { flipped, revealed, faceDown } = card;
    // Concerns what the others can see: a card in a hidden zone can be revealed even if the user
    // sees it already.
    const isHidden = faceDown || HIDDEN_ZONES.includes(zone);
    return [
      {
        when: zone === 'battlefield' && isFlippable(card),
        text: `Flip to ${card.card_faces?.[flipped ? 0 : 1]?.name}`,
        icon: 'swap-horizontal-outline',
        handler: () => simulator.flip(card, !flipped),
      },
      {
        when: revealed || isHidden || !simulator.isCardVisible(card),
        text: revealed ? 'Stop revealing' : 'Reveal',
        icon: revealed ? 'eye-off-outline' : 'eye-outline',
        cssClass: revealed ? 'tertiary' : undefined,
        handler: () => simulator.reveal(card, !revealed),
      },
      {
        when: zone !== 'library',
        text: `Turn face-${faceDown ? 'up' : 'down'}`,
        icon: 'repeat-outline',
        cssClass: faceDown ? 'tertiary' : undefined,
        handler: () => simulator.turnFaceDown(card, !faceDown),
      },
    ];
  }

  /**
   * With `faceDown` set, only exile and the battlefield are offered, and the card is turned down
   * on the way.
   */
  moves(card: PopulatedSimulatorCard, from: SimulatorZone, faceDown = false): SheetEntry[] {
    const { simulator } = this;
    // Reckons with the state that the card will have on arrival, so a card played face down goes
    // to the creature row and its row does not betray it.
    const role = rowOf(card, faceDown || card.faceDown);
    // Leaves out the place where the card already is. For the library the position counts too, 0
    // for the top and -1 for the bottom, so the top card is still offered the bottom and a card in
    // the middle is offered both.
    const to = (zone: SimulatorZone, text: string, icon: string, target?: ZoneTarget) => ({
      when: !simulator.isCardInZone(
        card,
        zone,
        zone === 'library' ? (target === 'top' ? 0 : -1) : undefined,
      ),
      text,
      icon,
      handler: () =>
        simulator.asOneStep(() => {
          // Turned before the move, so that the card does not arrive face up; `asOneStep` joins
          // the two changes.
          if (faceDown && !card.faceDown) simulator.turnFaceDown(card, true);
          simulator.move(card, 0, from, zone, { target, role });
        }),
    });
    const faceUpOnly = [
      to('stack', 'Stack', 'list-outline'),
      to('hand', 'Hand', 'caret-down'),
      to('library', 'Library (Top)', 'caret-up', 'top'),
      to('library', 'Library (Bottom)', 'caret-down', 'bottom'),
      to('graveyard', 'Graveyard', 'skull-outline', 'top'),
    ];
    return [
      ...(faceDown ? [] : faceUpOnly),
      to('exile', 'Exile', 'close'),
      to('battlefield', 'Battlefield', 'caret-forward'),
    ].filter(({ when }) => when);
  }

  /**
   * The cases are tried in order and the first match decides: a borrowed card in its controller's
   * hands, a card lent out, a card whose control is being passed, and last a card that can be
   * given away. Giving is thus offered only when no transfer is under way.
   */
  readonly getControlActionButtons = (card: PopulatedSimulatorCard): SheetEntry[] => {
    const { simulator, participants } = this;
    if (simulator.isCardControlled(card) && participants.isCardController(card)) {
      // The copy can exist on the battlefield only, so it leaves the game.
      const handler = () =>
        simulator.move(card, 0, simulator.getCardZone(card) ?? 'battlefield', 'exile');
      return [{ text: 'Return control', icon: 'push-outline', cssClass: 'warning', handler }];
    }
    const lent = participants.findLent(card);
    if (lent) {
      // Switches the view to the owner before control is reset, so the user is looking at the side
      // that the card returns to.
      const handler = () => {
        participants.viewParticipant(card.ownerId);
        simulator.resetController(lent);
      };
      return [{ text: 'Re-take control', icon: 'download-outline', cssClass: 'warning', handler }];
    }
    if (simulator.isCardControllable(card)) {
      // Someone else's card that is not being passed offers nothing, and the give entries below
      // are not reached.
      if (!participants.isCardControlPassing(card)) return [];
      const isRecipient = participants.isCardRecipient(card);
      const text = isRecipient ? 'Take control' : 'Re-take control';
      // A card that is taken back returns to the row that it was lent from.
      const role = isRecipient ? rowOf(card) : undefined;
      const handler = () => participants.passCardControl(card, null, { role });
      return [{ text, icon: 'download-outline', cssClass: 'warning', handler }];
    }
    const ownerId = participants.getActingParticipantId();
    if (!ownerId) return [];
    // One entry for each participant other than the acting one: two entries at a table of three,
    // none for someone alone.
    return participants
      .getParticipants()
      .filter(({ id }) => id !== ownerId)
      .map(({ id, deck }) => ({
        text: `Give to ${participants.getParticipantName(id)} (${shortDeckName(deck?.name)})`,
        icon: 'push-outline',
        cssClass: 'light',
        handler: () => simulator.setController(card, { controllerId: id, ownerId }),
      }));
  };

  /**
   * The one way to a prompt in this class, so each typed answer passes through `answerOf` before a
   * handler uses it.
   */
  private ask(options: PromptOptions): Promise<string> {
    return this.sheets.answerOf(this.prompts.promptValue(options));
  }
}
