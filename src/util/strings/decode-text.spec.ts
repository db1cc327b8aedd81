/*
 * Feeds `decodeText` raw bytes: first one word in several encodings, then bytes whose reading
 * depends on the languages passed in.
 */
import { decodeText } from './decode-text';

describe('decodeText', () => {
  it.each([
    ['UTF-8', [0x44, 0xc3, 0xbb, 0x6c]],
    ['UTF-8 with its mark', [0xef, 0xbb, 0xbf, 0x44, 0xc3, 0xbb, 0x6c]],
    ['UTF-16 LE', [0xff, 0xfe, 0x44, 0, 0xfb, 0, 0x6c, 0]],
    ['UTF-16 BE', [0xfe, 0xff, 0, 0x44, 0, 0xfb, 0, 0x6c]],
    ['Windows-1252', [0x44, 0xfb, 0x6c]],
  ])('reads %s', (_, bytes) => {
    expect(decodeText(Uint8Array.from(bytes))).toBe('Dûl');
  });

  // Not valid UTF-8, so the languages decide: "ru-RU" leads to the Cyrillic reading, while "en"
  // and "de" have no old encoding and leave the bytes to Windows-1252.
  const russian = [0xeb, 0xe8, 0xe3, 0xe0];
  const japanese = [0x90, 0xd4, 0x92, 0x50];
  it.each([
    ['лига', russian, ['en-US', 'ru-RU']],
    ['赤単', japanese, ['ja']],
    ['Jötun', [0x4a, 0xf6, 0x74, 0x75, 0x6e], ['ru', 'ja']],
    ['Éomer', [0xc9, 0x6f, 0x6d, 0x65, 0x72], ['ru', 'ja', 'zh']],
    ['Urza’s', [0x55, 0x72, 0x7a, 0x61, 0x92, 0x73], ['ja', 'zh']],
    ['€5', [0x80, 0x35], ['ru', 'ja']],
    ['ëèãà', russian, ['en', 'de']],
  ])('reads "%s" from a program without Unicode', (text, bytes, languages) => {
    expect(decodeText(Uint8Array.from(bytes), languages)).toBe(text);
  });
});
