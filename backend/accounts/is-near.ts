import { Schema } from '../http/schema';
import type { Preferences } from './users';

/** A circle on the globe: its centre in degrees, its radius in miles. */
export interface Area {
  lat: number;
  long: number;
  radius: number;
}

/** The members of an `Area`, for `Schema.record`. */
export const AREA = {
  lat: Schema.number(-90, 90),
  long: Schema.number(-180, 180),
  radius: Schema.number(0, 1e6),
};

const EARTH_RADIUS_MILES = 3958.8;

interface Point {
  latitude: number;
  longitude: number;
}

/** Devices write whatever they like into the preferences, and 0, 0 for "unknown". */
function isKnown(point: Partial<Point> | null | undefined): point is Point {
  const { latitude, longitude } = point ?? {};
  return Number.isFinite(latitude) && Number.isFinite(longitude) && !!(latitude || longitude);
}

/** The great-circle distance, by the haversine formula. */
function milesBetween({ latitude, longitude }: Point, { lat, long }: Area): number {
  const radians = (degrees: number) => (degrees * Math.PI) / 180;
  const haversine = (degrees: number) => Math.sin(radians(degrees) / 2) ** 2;
  const share =
    haversine(latitude - lat) +
    Math.cos(radians(latitude)) * Math.cos(radians(lat)) * haversine(longitude - long);
  return 2 * EARTH_RADIUS_MILES * Math.asin(Math.min(1, Math.sqrt(share)));
}

/** Whether the device's last position, or else the one that the user entered, lies in the area. */
export function isNear(preferences: Preferences | undefined, area: Area): boolean {
  const location = preferences?.['location'] as Record<string, Partial<Point>> | undefined;
  const position = [location?.['lastKnown'], location?.['selfReported']].find(isKnown);
  return !!position && milesBetween(position, area) <= area.radius;
}
