import { type Nil, Strings } from '#util';
import type { MetagameAllowedValues } from './metagame-records';

export interface FormatOption {
  name: string;
  value: string;
}

export type NormalizedMetagameValues = MetagameAllowedValues &
  Required<Pick<MetagameAllowedValues, 'formats' | 'formats_archetypes'>>;

/** The form in which two spellings of a format compare: "Duel-Commander" is "duel commander". */
export function formatKey(format: string | Nil): string {
  return (format ?? '')
    .toLowerCase()
    .replace(/[\s_-]+/g, ' ')
    .trim();
}

/** The formats as they are shown: " HISTORIC_BRAWL" becomes "Historic brawl". */
export function normalizeFormats(values: MetagameAllowedValues | Nil): NormalizedMetagameValues {
  const nameOf = (format: string) =>
    Strings.capitalizeFirst(format.trim().toLowerCase()).replace(/[^a-z]+/i, ' ');
  const namesOf = (formats?: string[] | null) => [...new Set(formats?.map(nameOf))];
  return {
    ...values,
    formats: namesOf(values?.formats),
    formats_archetypes: namesOf(values?.formats_archetypes),
  };
}

export function formatsToSelectOptions(
  formats: string | Nil | readonly (string | Nil)[],
): FormatOption[] {
  const values = [formats].flat().flatMap((name) => name?.toLowerCase().replace(/_+/g, ' ') || []);
  return [...new Set(values.sort())].map((value) => ({
    name: Strings.capitalizeFirst(value),
    value,
  }));
}

/** The stored format if it is allowed, in the listed spelling if only its separators differ. */
export function selectFormat(stored: string, allowed: readonly string[]): string {
  if (allowed.includes(stored.trim().toLowerCase())) return stored;
  return (
    allowed.find((format) => formatKey(format) === formatKey(stored)) ?? allowed[0] ?? 'Standard'
  );
}
