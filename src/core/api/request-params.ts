import { queryText, type QueryValue } from './request-url';

export interface PagingOptions {
  page?: number;
  limit?: number;
}

export interface ParamFlags {
  /** Takes the option out of the record, so that the rest can be sent on. */
  remove?: boolean;
}

/** The option when it is set to something true-ish, else the default. */
export function getParam<Options extends object, Name extends keyof Options, Default>(
  name: Name,
  fallback: Default,
  options: Options | null | undefined,
  { remove }: ParamFlags = {},
): NonNullable<Options[Name]> | Default {
  const value = options?.[name];
  if (!options || !value) return fallback;
  if (remove) delete options[name];
  return value;
}

export function getPage(options?: PagingOptions | null, flags?: ParamFlags): number {
  return getParam('page', 0, options, flags);
}

export function getLimit(options?: PagingOptions | null, flags?: ParamFlags): number {
  return getParam('limit', 50, options, flags);
}

/** The query of a paged request. */
export function paging(options?: PagingOptions | null): Required<PagingOptions> {
  return { page: getPage(options), limit: getLimit(options) };
}

/** The encoded query text of one option; a false-ish value comes back as it is. */
export function buildQueryParam<Name extends string>(
  name: Name,
  fallback: QueryValue | readonly QueryValue[],
  options: Partial<Record<Name, QueryValue | readonly QueryValue[]>> | null | undefined,
  flags?: ParamFlags,
): QueryValue {
  const value: QueryValue | readonly QueryValue[] = getParam(name, fallback, options, flags);
  return value && queryText({ [name]: value });
}
