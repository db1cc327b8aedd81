import type { Nil } from '#util';
import type { DeckZone } from '../records';
import { getZoneMaximum, getZoneMinimum, getZoneName, hasSideboard } from '../rules';

/** The zones that the editor's work area can show. */
export type WorkZone = Exclude<DeckZone, 'command'>;

/** One segment of the editor's zone switcher. */
export interface ZoneSegment {
  name: string;
  zone: WorkZone;
  /** Numbers of cards; 0 where the format sets none. */
  min?: number;
  max?: number;
}

/** The name of a zone, and the zones between which its cards are moved. */
export interface ZoneVars {
  name: string;
  zoneLeft: WorkZone;
  zoneLeftName: string;
  zoneRight: WorkZone;
  zoneRightName: string;
}

export function getZoneSegments(format: string, canEdit: boolean): ZoneSegment[] {
  const limited = (name: string, zone: WorkZone): ZoneSegment => ({
    name,
    zone,
    min: getZoneMinimum({ format }, zone),
    max: getZoneMaximum({ format }, zone),
  });
  const segments = [limited('deck', 'main')];
  if (hasSideboard({ format })) segments.push(limited('side', 'sb'));
  if (canEdit) segments.push({ name: 'ideas', zone: 'maybe' });
  return segments;
}

export function getZoneVars(format: string | Nil): Record<WorkZone, ZoneVars> {
  const nameOf = (zone: WorkZone) => getZoneName(zone, { style: 'short' });
  const varsOf = (zone: WorkZone, zoneRight: WorkZone): ZoneVars => ({
    name: nameOf(zone),
    zoneLeft: 'main',
    zoneLeftName: nameOf('main'),
    zoneRight,
    zoneRightName: nameOf(zoneRight),
  });
  return {
    maybe: varsOf('maybe', 'maybe'),
    main: varsOf('main', hasSideboard({ format }) ? 'sb' : 'maybe'),
    sb: varsOf('sb', 'sb'),
  };
}
