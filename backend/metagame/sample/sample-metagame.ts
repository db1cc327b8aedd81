import type { Deck } from '#decks/core/pure';
import { Time } from '#util';
import type { Catalogue } from '../../catalogue/catalogue';
import type { Stored } from '../../documents/owned-documents';
import { Metagame } from '../metagame';
import { EVENT_DECK_PREFIX, sampleEvents } from './sample-events';

/**
 * The made-up metagame. It is made on first use, so that a start costs nothing, and again each
 * day, so that its events stay recent. Its decks are in no table, and so never count as public
 * decks for synergies and recommendations.
 */
export class SampleMetagame {
  private made?: { today: number; metagame: Metagame };

  constructor(private readonly catalogue: Catalogue) {}

  current(): Metagame {
    const today = Math.floor(Date.now() / Time.DAY) * Time.DAY;
    if (this.made?.today !== today) {
      const events = sampleEvents(this.catalogue, today);
      this.made = { today, metagame: new Metagame(events, this.catalogue) };
    }
    return this.made.metagame;
  }

  deck(id: string): Stored<Deck> | undefined {
    return id.startsWith(EVENT_DECK_PREFIX) ? this.current().deck(id) : undefined;
  }
}
