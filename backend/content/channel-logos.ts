import { getOwn } from '#util';
import { drawChannelLogo } from '../drawing';
import { SAMPLE_CHANNELS, type SampleChannel } from './sample-channels';

/** The path of the drawn logos. Like that of the cards' images, it has no host. */
export const CHANNEL_LOGOS = '/api/images/channels';

const LOGO_URL = new RegExp(`${CHANNEL_LOGOS}/(\\w+)\\.svg$`);

/** The SVG behind the URL of a channel's logo. Returns nothing for any other URL. */
export function channelLogoAt(url: string): string | undefined {
  const channel = getOwn<SampleChannel>(SAMPLE_CHANNELS, LOGO_URL.exec(url)?.[1]);
  return channel && drawChannelLogo(channel.name, channel.color);
}
