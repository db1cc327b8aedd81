/** Sends a URL through a vendor's tracking host, once; without a partnership it stays as it is. */
export function partnerLink(address: string, trackingHost: string, trackingPrefix: string): string {
  const tracked = address && trackingHost && trackingPrefix && !address.includes(trackingHost);
  return tracked ? trackingPrefix + encodeURIComponent(address) : address;
}
