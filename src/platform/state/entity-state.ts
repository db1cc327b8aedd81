export interface Entity {
  id: string;
}

export type EntityTable<E> = Readonly<Record<string, E>>;

export interface EntityState<E> {
  entities: EntityTable<E>;
  ids: readonly string[];
  /** The entity that the user is looking at. */
  active: string | null;
  loading: boolean;
}

/** The UI store of an entity store carries its name behind this prefix. */
export const UI_STORE_PREFIX = 'UI/';
