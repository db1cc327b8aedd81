/*
 * Turns a changing list of entries into a loadable list of full card records. Entries and
 * preferences are signals, so a change in either starts a new lookup by `oracle_id`, whose result
 * is then joined with the entries. It injects its services and so must be called in an injection
 * context.
 */
import { computed, inject } from '@angular/core';
import { rxResource, toSignal } from '@angular/core/rxjs-interop';
import { map } from 'rxjs';
import { CardPopulater, CardSearchClient, populateCards, type SearchOptions } from '#cards/core';
import { PreferencesService } from '#core';
import type { MetagameCard } from '#metagame/core';
import { equal } from '#util';
import { type Loaded, loaded } from '#ui';
import type { WinningCard } from './winning-cards-list-component';

/** The entries with the records of the printings that the user prefers. Unknown cards are left out. */
export function joinedCards(
  entries: () => readonly MetagameCard[] | undefined,
  { conditions, maxAgeMillis }: { conditions?: SearchOptions; maxAgeMillis?: number },
): Loaded<WinningCard[]> {
  const client = inject(CardSearchClient);
  const populater = inject(CardPopulater);
  const preferences = toSignal(inject(PreferencesService).getPreferences());
  // Compared by content, so preferences that parse to the same options as before don't cause
  // another load.
  const preferred = computed(() => client.parsePreferences(preferences()), { equal });
  const wanted = computed(entries);

  return loaded(
    rxResource({
      // Undefined entries give undefined params, which keeps the resource idle until there is a
      // list. The caller's conditions are spread last and win over the user's preferences.
      params: () => {
        const refs = wanted();
        return refs && { refs, searchOptions: { ...preferred(), ...conditions } };
      },
      // An empty list of entries passes through as an empty result; the error is for a list with
      // entries of which not one was found.
      stream: ({ params: { refs, searchOptions } }) =>
        populater
          .populate(
            refs.map(({ oracle_id }) => oracle_id),
            { property: 'oracle_id', searchOptions, maxAgeMillis },
          )
          .pipe(
            map((population) => {
              // A lookup never fails: offline it answers with the cards at hand, which may be none.
              if (refs.length && !population.length) throw new Error('No card could be loaded.');
              return populateCards('oracle_id', refs, { population });
            }),
          ),
    }),
  );
}
