import type { Signal } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import type { AbstractControl } from '@angular/forms';
import { map } from 'rxjs';

/** Something that follows from a form's state, as a signal. Needs an injection context. */
export function watchForm<T>(form: AbstractControl, read: () => T): Signal<T> {
  return toSignal(form.events.pipe(map(read)), { initialValue: read() });
}
