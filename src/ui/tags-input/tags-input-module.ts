/*
 * Offers the tags input and its chip as a list for `imports`.
 */
import { TagChipComponent } from './tag-chip-component';
import { TagsInputComponent } from './tags-input-component';

export const TagsInputModule = [TagChipComponent, TagsInputComponent] as const;
