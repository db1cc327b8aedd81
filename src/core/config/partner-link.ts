/** Sends a URL through a vendor's tracking host, once; without a partnership it stays as it is. */
export function partnerLink(url: string, trackingHost: string, trackingPrefix: string): string {
  const tracked = url && trackingHost && trackingPrefix && !url.includes(trackingHost);
  return tracked ? trackingPrefix + encodeURIComponent(url) : url;
}
