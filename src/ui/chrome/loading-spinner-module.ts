/*
 * Wraps the spinner component in a list that `imports` accepts.
 */
import { LoadingSpinnerComponent } from './loading-spinner-component';

export const LoadingSpinnerModule = [LoadingSpinnerComponent] as const;
