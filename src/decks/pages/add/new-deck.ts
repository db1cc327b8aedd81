import { createRefs } from '#cards/core';
import { MAX_TAGS } from '#decks/components';
import { ALL_ZONES, type Deck, type DeckCard, type NewDeck, zoneOf } from '#decks/core';
import { type Nil, Strings, Uuids } from '#util';
import { type DeckForm, MAX_DESCRIPTION_LENGTH } from '../form/deck-form';

const MAX_NAME_LENGTH = 100;

export function isValidForm({ name = '', description = '', format, tags = [] }: DeckForm): boolean {
  return (
    !!format &&
    name.length <= MAX_NAME_LENGTH &&
    description.length <= MAX_DESCRIPTION_LENGTH &&
    tags.length <= MAX_TAGS
  );
}

/** The form for a copy of a deck. Its name is one that none of the stored decks has. */
export function cloneFormOf(source: Deck, stored: readonly Deck[]): DeckForm {
  const { featuredCard: icon } = source;
  const names = stored.map(({ name }) => name);
  return {
    name: source.name ? Strings.ensureUniqueName(source.name, names) : '',
    description: source.description ?? '',
    format: (source.format || 'Other').toLowerCase(),
    featuredCard: icon && { id: icon.id, oracle_id: icon.oracle_id },
    inventoryEnabled: source.inventoryEnabled ?? false,
    tags: source.tags ?? [],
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
