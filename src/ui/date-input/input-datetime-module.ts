/*
 * Offers the date field as a list that `imports` accepts.
 */
import { InputDatetimeComponent } from './input-datetime-component';

export const InputDatetimeModule = [InputDatetimeComponent] as const;
