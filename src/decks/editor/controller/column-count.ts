import { computed, type Signal } from '@angular/core';
import { mediaSignal } from '#ui';

/** How many columns of rows the work area has. Call it in an injection context. */
export function columnCount(isPanelVisible: () => boolean): Signal<1 | 2 | 3> {
  const isHuge = mediaSignal('>=xxl');
  const isLarge = mediaSignal('>=lg');
  const isMedium = mediaSignal('>=md');
  return computed(() => {
    if (isHuge()) return 3;
    return isLarge() || (isMedium() && !isPanelVisible()) ? 2 : 1;
  });
}
