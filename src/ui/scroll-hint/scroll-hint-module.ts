/*
 * Wraps the component in a readonly array, ready for an `imports` list.
 */
import { ScrollHintComponent } from './scroll-hint-component';

export const ScrollHintModule = [ScrollHintComponent] as const;
