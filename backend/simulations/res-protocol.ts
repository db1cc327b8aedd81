export const PROTOCOL_VERSION = '1.2.1';

const MESSAGES = {
  accessDenied: 'Access denied',
  internalError: 'Internal error',
  invalidParams: 'Invalid parameters',
  invalidRequest: 'Invalid request',
  methodNotFound: 'Method not found',
  notFound: 'Not found',
  outdated: 'Outdated',
};

/** A refusal in the RES protocol, with a code such as "system.notFound". */
export class ResError extends Error {
  readonly code: string;

  constructor(kind: keyof typeof MESSAGES) {
    super(MESSAGES[kind]);
    this.code = `system.${kind}`;
  }
}

/** The fields of a model on the wire, where a record or a list is wrapped as `{data}`. */
export function toModel(fields: object): Record<string, unknown> {
  return Object.fromEntries(
    Object.entries(fields).map(([key, value]: [string, unknown]) => [
      key,
      typeof value === 'object' && value !== null ? { data: value } : value,
    ]),
  );
}

/** The resource on which tables are made and deleted. */
export const ROOT_RID = 'simulator.state';

export const tableRid = (id: string) => `${ROOT_RID}.${id}`;
export const seatsRid = (id: string) => `${tableRid(id)}.participants`;
export const seatRid = (id: string, userId: string) => `${seatsRid(id)}.${userId}`;

export type Resource =
  { kind: 'table' | 'seats'; id: string } | { kind: 'seat'; id: string; userId: string };

export function parseRid(rid: string): Resource | undefined {
  const [, id, seats, userId] =
    /^simulator\.state\.([^.]+)(\.participants(?:\.([^.]+))?)?$/.exec(rid) ?? [];
  if (!id) return undefined;
  return userId ? { kind: 'seat', id, userId } : { kind: seats ? 'seats' : 'table', id };
}
