import { Booleans, Uuids } from '#util';
import type { User } from '../auth';

type OneOrMore = string | readonly string[];

/** True, or a text such as "yes" or "on". */
type Flag = boolean | string;

/** A named permission. A rule without conditions allows everybody. */
export interface AccessRule {
  name: string;
  denyAll?: Flag;
  authenticationRequired?: Flag;
  /** The roles that the user must have, no more and no fewer. */
  rolesRequired?: OneOrMore;
  rolesAllowed?: OneOrMore;
  /** The tags that the user must have, no more and no fewer. */
  tagsRequired?: OneOrMore;
  tagsAllowed?: OneOrMore;
  /** The user must own the object in question… */
  userId?: Flag;
  /** …unless it has no owner… */
  userIdRefCanBeNil?: Flag;
  /** …or unless it has no owner and nobody is signed in. */
  userIdRefNilIfUnauthenticated?: Flag;
  deniedMessage?: string;
}

export interface AccessCheckOptions {
  /** The owner of the deck or binder in question. */
  userId?: string | null;
}

export function ruleAllows(
  rule: AccessRule,
  user: User | null,
  options?: AccessCheckOptions | null,
): boolean {
  const roles = user?.role ? [user.role] : [];
  const tags = user?.tags ?? [];
  return (
    !isSet(rule.denyAll) &&
    (!isSet(rule.authenticationRequired) || !!user?.isAuthenticated()) &&
    holdsExactly(roles, rule.rolesRequired) &&
    holdsAny(roles, rule.rolesAllowed) &&
    holdsExactly(tags, rule.tagsRequired) &&
    holdsAny(tags, rule.tagsAllowed) &&
    (!isSet(rule.userId) || passesAsOwner(rule, options?.userId?.trim(), user?.id?.trim()))
  );
}

function isSet(flag?: Flag): boolean {
  return Booleans.isTrueProperty(flag);
}

function holdsAny(held: string[], listed: OneOrMore = []): boolean {
  return !listed.length || [listed].flat().some((name) => held.includes(name));
}

function holdsExactly(held: string[], listed: OneOrMore = []): boolean {
  if (!listed.length) return true;
  const wanted = [listed].flat();
  return wanted.every((name) => held.includes(name)) && held.every((name) => wanted.includes(name));
}

function passesAsOwner(rule: AccessRule, ownerId?: string, userId?: string): boolean {
  if (ownerId) return ownerId === userId && Uuids.isUUID(ownerId);
  return isSet(rule.userIdRefCanBeNil) || (isSet(rule.userIdRefNilIfUnauthenticated) && !userId);
}
