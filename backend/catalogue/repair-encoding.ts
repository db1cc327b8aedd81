/** What Windows-1252 makes of the bytes 0x80 to 0xFF. */
const UPPER_HALF = new TextDecoder('windows-1252').decode(
  Uint8Array.from({ length: 128 }, (_, index) => index + 128),
);
/** The bytes that may follow the first one of a character in UTF-8. */
const FURTHER = `[${UPPER_HALF.slice(0, 64)}]`;
/** Accented letters take two bytes, and dashes, bullets and quotation marks three. */
const MISREAD = new RegExp(`[Â-Å]${FURTHER}|â${FURTHER}{2}`, 'g');

/**
 * Mends UTF-8 that was once read as Windows-1252: "NazgÃ»l" for "Nazgûl". Some bulk files hold a few
 * such records, whose names and abilities nothing would recognise.
 */
export function repairEncoding(text: string): string {
  return text.replace(MISREAD, (misread) =>
    Buffer.from(Array.from(misread, (letter) => UPPER_HALF.indexOf(letter) + 128)).toString(),
  );
}
