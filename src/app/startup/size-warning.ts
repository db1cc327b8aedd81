import { DestroyRef, inject, Service } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { httpStatusOf, SyncError, SyncResults } from '#core';
import { PromptsService } from '#ui';
import { Time } from '#util';

const KINDS = { DECK_SYNC: 'deck', BINDER_SYNC: 'binder' };
const SHOWN_FOR_MS = 15_000;
/** Every run fails anew, and some follow each other within seconds. */
const REPEATED_AFTER_MS = 5 * Time.MINUTE;

/** Tells the user when a deck or binder is too large for the account, and what helps. */
@Service()
export class SizeWarning {
  private readonly results = inject(SyncResults);
  private readonly prompts = inject(PromptsService);
  private readonly life = inject(DestroyRef);
  /** When each deck and binder was last spoken of, by id. */
  private readonly warned = new Map<string, number>();

  start(): void {
    for (const [type, kind] of Object.entries(KINDS)) {
      this.results
        .ofType(type)
        .pipe(takeUntilDestroyed(this.life))
        .subscribe(({ errors, saved }) => {
          for (const { id } of saved) this.warned.delete(id);
          for (const error of errors) {
            if (error instanceof SyncError && httpStatusOf(error.error) === 413)
              this.warn(kind, error);
          }
        });
    }
  }

  private warn(kind: string, { local }: SyncError): void {
    if (!local || Time.ageOf(this.warned.get(local.id)) < REPEATED_AFTER_MS) return;
    this.warned.set(local.id, Date.now());
    const { name } = local as { name?: string };
    void this.prompts.notifyMessage({
      header: `${name ? `"${name}"` : `This ${kind}`} is too large for your account.`,
      message: `Its changes are on this device only. Move cards to another ${kind}, and it will be saved again.`,
      color: 'danger',
      duration: SHOWN_FOR_MS,
    });
  }
}
