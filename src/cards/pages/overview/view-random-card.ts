/*
 * Fetches random cards and opens the first one as a full image, or tells the user when none came.
 */
import type { Injector } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import { CardViewerService } from '#cards/components';
import { CardSearchClient } from '#cards/core';
import { PromptsService } from '#ui';

export async function viewRandomCard(injector: Injector): Promise<void> {
  // An empty list leaves `card` undefined, which leads to the message.
  const [card] = await firstValueFrom(injector.get(CardSearchClient).getCardsRandom());
  if (card) await injector.get(CardViewerService).viewFullImage(card);
  else await injector.get(PromptsService).notifyMessage({ message: 'The request failed.' });
}
