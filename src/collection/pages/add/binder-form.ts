/*
 * Builds and checks the values behind the form for a new binder. Blank forms and copies both fill
 * every field, so the check can read lengths without looking for missing values.
 */
import { type Binder, BINDER_TYPE_KEYS, type BinderType } from '#collection/core';
import { MAX_TAGS } from '#decks/components';
import { Strings } from '#util';

export const MAX_DESCRIPTION_LENGTH = 1024;
const MAX_NAME_LENGTH = 100;

export type BinderForm = Required<
  Pick<
    Binder,
    'name' | 'description' | 'type' | 'featuredCard' | 'private' | 'inventoryEnabled' | 'tags'
  >
>;

export function emptyBinderForm(type: BinderType): BinderForm {
  return {
    name: '',
    description: '',
    type,
    featuredCard: null,
    private: true,
    inventoryEnabled: true,
    tags: [],
  };
}

/** The form of a copy. It is as private as its source, since it takes prices paid and notes along. */
export function formOfCopy(
  source: Binder,
  takenNames: readonly (string | undefined)[],
): BinderForm {
  // The type is matched in lower case, so `Haves` counts as `haves`, and one that is not known
  // becomes `custom`. An inventory setting of false is kept; only a missing one turns into true.
  return {
    name: source.name ? Strings.ensureUniqueName(source.name, takenNames) : '',
    description: source.description ?? '',
    type: BINDER_TYPE_KEYS.find((type) => type === source.type?.toLowerCase()) ?? 'custom',
    featuredCard: source.featuredCard ?? null,
    private: !!source.private,
    inventoryEnabled: source.inventoryEnabled ?? true,
    tags: source.tags ?? [],
  };
}

/**
 * The limits are inclusive: a name of 100 characters passes, one of 101 does not.
 */
export function isValidBinderForm({ name, description, tags }: BinderForm): boolean {
  return (
    name.length > 0 &&
    name.length <= MAX_NAME_LENGTH &&
    description.length <= MAX_DESCRIPTION_LENGTH &&
    tags.length <= MAX_TAGS
  );
}
