import { computed, inject } from '@angular/core';
import { rxResource } from '@angular/core/rxjs-interop';
import { formatKey, MetagameService } from '#metagame/core';
import { type Nil, Strings } from '#util';
import { loaded } from '#ui';

/** "duel_commander" reads "Duel Commander". */
export function formatTitle(format: string): string {
  return Strings.capitalize(formatKey(format));
}

export function normalizeFormat(format: string | Nil): string {
  return (format ?? 'standard').trim().toLowerCase();
}

/** The format that all metagame pages show, and the others on offer. Made in an injection context. */
export class ShownFormat {
  private readonly metagame = inject(MetagameService);
  private readonly selected = loaded(
    rxResource({ stream: () => this.metagame.loadSelectedFormat() }),
  );
  private readonly allowed = loaded(
    rxResource({ stream: () => this.metagame.loadAllowedFormats() }),
  );

  /** In lower case; absent until the back end's formats are known. */
  readonly value = computed(() => {
    const format = this.selected.value();
    return format && normalizeFormat(format);
  });
  readonly options = this.allowed.value;
  readonly hasFailed = computed(() => this.selected.hasFailed() || this.allowed.hasFailed());

  retry(): void {
    this.selected.retry();
    this.allowed.retry();
  }
}
