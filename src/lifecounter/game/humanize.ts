/**
 * Spells numbers by splitting off the largest unit and calling humanize again for the rest. SMALL
 * is indexed by the number itself, TENS by the tens digit.
 */
const SMALL = (
  'zero one two three four five six seven eight nine ten eleven twelve thirteen fourteen ' +
  'fifteen sixteen seventeen eighteen nineteen'
).split(' ');
const TENS = ['', '', 'twenty', 'thirty', 'forty', 'fifty', 'sixty', 'seventy', 'eighty', 'ninety'];

/** A whole number below 10,000 in English words: 105 gives "one hundred and five". */
export function humanize(number: number): string | undefined {
  if (number < 0) throw new Error('Negative numbers are not supported.');
  if (number >= 10_000) return undefined;
  if (number < 20) return SMALL[number];
  if (number < 100) {
    const tens = TENS[Math.floor(number / 10)];
    return number % 10 ? `${tens} ${SMALL[number % 10]}` : tens;
  }
  const [unit, word] = number < 1000 ? [100, 'hundred'] : [1000, 'thousand'];
  const [head, rest] = [`${SMALL[Math.floor(number / unit)]} ${word}`, number % unit];
  // For 342 the head is "three hundred" and the rest 42, which adds "and forty two".
  return rest ? `${head} ${rest < 100 ? 'and ' : ''}${humanize(rest)}` : head;
}
