/*
 * Replaces runs of separators with single spaces and lowers the case; null and undefined read
 * "Unknown".
 */
import { Pipe, type PipeTransform } from '@angular/core';

/** Turns a key such as "hybrid_token" into words, ready for `titlecase`. */
@Pipe({ name: 'titleify' })
export class TitleifyPipe implements PipeTransform {
  transform(value: unknown, options?: { splitCamelCase?: boolean; stripNonURL?: boolean }): string {
    if (value == null) return 'Unknown';
    let text = String(value);
    // This has to come before the lowering, which removes the case change it looks for:
    // "hybridToken" becomes "hybrid Token".
    if (options?.splitCamelCase) text = text.replace(/(\p{Ll})(\p{Lu})/gu, '$1 $2');
    if (options?.stripNonURL === false) return text;
    return text
      .trim()
      .toLowerCase()
      .replace(/[^\p{L}\p{M}\d'"`,.]+/gu, ' ');
  }
}
