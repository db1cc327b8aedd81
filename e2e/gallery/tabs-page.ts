/*
 * Edits the first deck in the store and shows the signed-in user's address, once authentication is
 * ready.
 */
import { Component, inject, signal } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { AuthService, TabSignIn } from '#core';
import { DecksQuery, DecksService } from '#decks/core';

/** One deck, whose name grows by a word with each edit. */
@Component({
  selector: 'app-tabs-page',
  template: `
    @if (isReady()) {
      <input #word aria-label="Word" (keydown.enter)="add(word.value)" />
      <output>{{ decks()[0]?.name }}</output>
      <p>{{ auth.user()?.local?.email ?? 'Nobody' }}</p>
    }
  `,
})
export default class TabsPage {
  private readonly service = inject(DecksService);
  protected readonly auth = inject(AuthService);
  protected readonly decks = toSignal(inject(DecksQuery).selectAll(), { requireSync: true });
  protected readonly isReady = signal(false);

  constructor() {
    // Injected for the sake of creating the service. The instance is not used here, but without
    // this line nothing on this page would start it.
    inject(TabSignIn);
    void this.auth.ready().then(() => this.isReady.set(true));
  }

  /**
   * The first word creates the deck and later ones extend its name: "Red" and then "Elves" give
   * "Red Elves".
   */
  protected add(word: string): void {
    const [deck] = this.decks();
    if (deck) this.service.updateDeck({ id: deck.id, name: `${deck.name} ${word}` });
    else this.service.createDeck({ name: word });
  }
}
