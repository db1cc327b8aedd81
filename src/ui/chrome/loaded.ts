import { computed, type ResourceRef, type Signal } from '@angular/core';

/** A load that can fail, and be tried again. */
export interface Loaded<T> {
  /** Absent while it loads, and after a failure. */
  value: Signal<T | undefined>;
  hasFailed: Signal<boolean>;
  /** Does nothing unless the load has failed. */
  retry(): void;
}

/** A resource throws when it is read after a failure; this doesn't. */
export function loaded<T>(resource: ResourceRef<T | undefined>): Loaded<T> {
  const hasFailed = computed(() => resource.status() === 'error');
  return {
    value: computed(() => (hasFailed() ? undefined : resource.value())),
    hasFailed,
    retry: () => void (hasFailed() && resource.reload()),
  };
}
