/*
 * Turns a storage status in bytes into figures with two decimals, or into null, for which the
 * template says that nothing is available. The figures are computed from both inputs, so a late
 * status or another unit renders them anew.
 */
import { Component, computed, input } from '@angular/core';
import type { StorageStatus } from '#core';
import type { Nil } from '#util';

/**
 * The keys are also the units that the `unit` input accepts.
 */
const BYTES_IN = { MB: 1024 ** 2, GB: 1024 ** 3 };

/** The storage quota as one line: "25.00% (16.00 GB) used / 64.00 GB (48.00 GB remain)". */
@Component({
  selector: 'app-storage-quota',
  template: `
    @if (figures(); as shown) {
      <b>{{ shown.percent }}%</b>&ngsp;<span>({{ shown.used }} {{ unit() }})</span> used /
      <b>{{ shown.total }}</b> {{ unit() }} <span>({{ shown.remain }} {{ unit() }} remain)</span>
    } @else {
      Storage status and quota information NOT available.
    }
  `,
  styles: `
    :host {
      display: block;
      font-size: var(--q-type-control);
      line-height: 1.5;
    }
    span {
      color: var(--q-text-2);
      white-space: nowrap;
    }
  `,
})
export class StorageQuotaComponent {
  readonly status = input<StorageStatus | Nil>();
  readonly unit = input.required<keyof typeof BYTES_IN>();

  protected readonly figures = computed(() => {
    const status = this.status();
    // Comparisons with NaN are false, so the negated form refuses a NaN total or remainder as
    // well.
    if (!status || !(status.bytesTotal > 0 && status.bytesRemain >= 0)) return null;
    const inUnit = (bytes: number) => (bytes / BYTES_IN[this.unit()]).toFixed(2);
    return {
      percent: status.percentUsed.toFixed(2),
      used: inUnit(status.bytesUsed),
      total: inUnit(status.bytesTotal),
      remain: inUnit(status.bytesRemain),
    };
  });
}
