import { md5 } from './md5';

/**
 * The check value `k` of a request to the back end's form bridge ("forms/submit"), which both
 * sides compute. Takes the target URL and the form's JSON before they are percent-encoded. It
 * shows that a long URL arrived whole; it is no signature.
 */
export function formBridgeCheck(url: string, formJson: string, nonce: string): string {
  const reversedNonce = [...nonce].reverse().join('');
  return md5(encodeURIComponent(formJson) + encodeURIComponent(url) + reversedNonce);
}
