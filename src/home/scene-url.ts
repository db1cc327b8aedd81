import { PlatformService } from '#core';

/** The URL of one of the fixed images, which belong to no card. */
export function sceneUrl(name: 'featured-deck' | 'metagame'): string {
  return PlatformService.getResizedURL(`/api/images/scenes/${name}.svg`, { width: 640 });
}
