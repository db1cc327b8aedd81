/*
 * Asks for confirmation and then marks a player as removed or as back in the game. Both public
 * methods share `ask` and differ in the flag and the wording.
 */
import { inject, Service } from '@angular/core';
import { ignoreCancel, PromptsService } from '#ui';
import { removePlayer } from '../game/game-rules';
import { LifeCounterService } from '../game/life-counter-service';
import type { LifeCounterPlayer } from '../game/records';

/** Removes and restores players after a question. Both resolve to whether the answer was yes. */
@Service()
export class PlayerRemoval {
  private readonly service = inject(LifeCounterService);
  private readonly prompts = inject(PromptsService);

  removePlayer(player: LifeCounterPlayer): Promise<boolean> {
    return this.ask(player, true, 'Remove player?', 'They will cease to exist.');
  }

  restorePlayer(player: LifeCounterPlayer): Promise<boolean> {
    return this.ask(player, false, 'Restore player?', 'They will return to the battlefield.');
  }

  private async ask(player: LifeCounterPlayer, removed: boolean, header: string, message: string) {
    // Read before the question, so that `updateGame` is given the game the user was looking at
    // when asked, not one that arrived meanwhile.
    const seen = this.service.game();
    // A rejected prompt goes to `ignoreCancel`, whose result then stands in for the answer; `!!`
    // below turns it into a plain boolean.
    const isYes = await this.prompts
      .verifyProceed({ header, message, proceedLabel: 'Yes' })
      .then(() => true, ignoreCancel);
    if (isYes) this.service.updateGame(seen, (game) => removePlayer(game, player, removed));
    return !!isYes;
  }
}
