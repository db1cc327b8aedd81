import { createRefs } from '#cards/core';
import { MAX_TAGS } from '#decks/components';
import {
  ALL_ZONES,
  ARCHIVED,
  type Deck,
  type DeckCard,
  formatTagName,
  type NewDeck,
  zoneOf,
} from '#decks/core';
import { type Nil, Strings, Uuids } from '#util';
import { type DeckForm, MAX_DESCRIPTION_LENGTH } from '../form/deck-form';

const MAX_NAME_LENGTH = 100;
/** Of the " (12)" that tells a copy from its original. */
const NUMBER_LENGTH = 6;

export function isValidForm({ name = '', description = '', format, tags = [] }: DeckForm): boolean {
  return (
    !!format &&
    name.length <= MAX_NAME_LENGTH &&
    description.length <= MAX_DESCRIPTION_LENGTH &&
    tags.length <= MAX_TAGS
  );
}

/**
 * The form for a copy of a deck, cut to what the form takes. Its name is one that none of the stored
 * decks has. A copy of an archived deck is not archived, or it would seem to have vanished.
 */
export function cloneFormOf(source: Deck, stored: readonly Deck[]): DeckForm {
  const { featuredCard: icon } = source;
  const names = stored.map(({ name }) => name);
  return {
    name: source.name
      ? Strings.ensureUniqueName(source.name.slice(0, MAX_NAME_LENGTH - NUMBER_LENGTH), names)
      : '',
    description: (source.description ?? '').slice(0, MAX_DESCRIPTION_LENGTH),
    format: (source.format || 'Other').toLowerCase(),
    featuredCard: icon && { id: icon.id, oracle_id: icon.oracle_id },
    inventoryEnabled: source.inventoryEnabled ?? false,
    tags: (source.tags ?? []).filter((tag) => formatTagName(tag) !== ARCHIVED).slice(0, MAX_TAGS),
    tier: undefined,
    private: false,
  };
}

/** The record for `createDeck`: the copied deck, then the form, then the imported cards. */
export function toNewDeck(
  { tier = 0, ...fields }: DeckForm,
  source: Deck | Nil,
  imported: NewDeck | Nil,
): Partial<NewDeck> {
  const copied = source ? contentOf(source) : {};
  const zones =
    imported &&
    [...ALL_ZONES, 'tokens' as const].map(
      (zone) => [zone, toEntries(zoneOf(imported, zone))] as const,
    );
  return {
    ...copied,
    ...fields,
    ...Object.fromEntries(zones ?? []),
    details: { ...copied.details, tier },
  };
}

function contentOf(source: Deck): Partial<NewDeck> {
  const { id, version, main, sb, command, maybe, details } = source;
  const origin = details?.source;
  return {
    main,
    sb,
    command,
    maybe,
    tokens: source.tokens ?? [],
    sideboardPlans: source.sideboardPlans ?? [],
    archetypes: source.archetypes ?? [],
    notes: source.notes ?? '',
    details: {
      source: {
        id,
        version,
        rootId: origin?.rootId ?? origin?.id ?? id,
        rootVersion: origin?.rootVersion ?? origin?.version ?? version,
      },
      tags: details?.tags ?? [],
    },
  };
}

/** With a `refId` from the start: given one later, the deck would open with unsaved changes. */
function toEntries(cards: readonly DeckCard[]): DeckCard[] {
  return cards.flatMap((card) =>
    createRefs(card).map((ref) => ({
      quantity: 1,
      ...ref,
      refId: card.refId ?? Uuids.generateUUID(),
    })),
  );
}
