import { readTextList } from './read-text-list';

/** Each card line as "zone quantity name set number finish", without what is empty or usual. */
function read(text: string): string[] {
  return readTextList(text).lines.flatMap(({ parsed }) => {
    if (!parsed) return [];
    const { zone, quantity, name, set_code, collector_number, multiverse_ids = [] } = parsed;
    const finish = parsed.details.finish.replace('nonfoil', '');
    const parts = [zone, quantity, name, set_code, collector_number, ...multiverse_ids, finish];
    return parts.filter(Boolean).join('|');
  });
}

describe('readTextList', () => {
  it.each([
    ['4 Lightning Bolt (M10) 146 F\r', 'main|4|lightning bolt|m10|146|foil'],
    ['  SB: 2x Opt [XLN] 65etched', 'sb|2|opt|xln|65|etched'],
    ['maybe 3 x Opt\tE', 'maybe|3|opt|etched'],
    ['4 Lightning Bolt F', 'main|4|lightning bolt f'],
    ['4 Opt (XLN) F', 'main|4|opt|xln|foil'],
    ['1 Opt (PLST) EMA-195 F', 'main|1|opt|plst|ema-195|foil'],
    ['1 Opt (PXLN) 235s', 'main|1|opt|pxln|235s'],
    ['1 Opt (M10) 146foil', 'main|1|opt|m10|146|foil'],
    ['4 Opt (xln) 65', 'main|4|opt|xln|65'],
    ['1 Fire/Ice #2', 'main|1|fire // ice'],
    ['1 Urza’s Saga 2', "main|1|urza's saga 2"],
    ['side: Wear /// Tear (DGM)', 'sb|1|wear // tear|dgm'],
    ['///LOC:SB name:Fire/Ice qty:2 mvid:27165', 'sb|2|fire/ice|27165'],
  ])('reads %j', (line, expected) => {
    expect(read(line)).toEqual([expected]);
  });

  it.each([
    ['60 Island\n\n1 Opt', 'main sb'],
    ['59 Island\n\n1 Opt', 'main main'],
    ['60 Island\n\n1 Opt\nSideboard (15)\n1 Duress', 'main main sb'],
    ['60 Island\nIdeas:\n1 Opt\n\n1 Shock\nsb: 1 Duress', 'main maybe maybe sb'],
    ['60 Island\nMaybeboard\n1 Opt', 'main maybe'],
    ['Island\nSideboard\nOpt', 'main sb'],
  ])('finds the zones of %j', (text, zones) => {
    expect(read(text).map((line) => line.split('|')[0])).toEqual(zones.split(' '));
  });

  it.each([
    'Commander\n1 Krenko\n\nDeck\n1 Opt\n1 Fog',
    '1 Opt\n1 Fog\n\n// COMMANDER:\r\n1 Krenko',
    'Commanders (1)\n1 Krenko\nCreatures\n1 Opt\n1 Fog',
  ])('marks the commander of %j', (text) => {
    const marked = readTextList(text).lines.filter(({ role }) => role === 'commander');
    expect(marked.map(({ parsed }) => parsed?.name)).toEqual(['krenko']);
  });

  it.each([
    ['Companion\n1 Yorion\n\nDeck\n3 Yorion', 'main3 sb1*'],
    ['Companion\n1 Yorion\n\nDeck\n3 Yorion\n\nSideboard\n2 Yorion\n1 Opt', 'main3 sb2* sb1'],
    ['Companions (2)\n1 Yorion\n1 Lurrus\n\nCreatures\n3 Yorion', 'main1* main1* main3'],
  ])('counts the companion of %j once', (text, expected) => {
    const zones = readTextList(text).lines.flatMap(({ parsed, role }) =>
      parsed ? `${parsed.zone}${parsed.quantity}${role ? '*' : ''}` : [],
    );
    expect(zones.sort().join(' ')).toBe(expected.split(' ').sort().join(' '));
  });

  it('skips a deck heading before the first card, and keeps every other line', () => {
    const { lines, alternates } = readTextList('Deck (60):\n4 Opt\n4 Shock\n4 Fog\nDeck\nDuress');
    expect(lines.map(({ number, text }) => `${number} ${text}`).at(-1)).toBe('4 Duress');
    expect(alternates.map(({ parsed }) => parsed.name)).toEqual(['duress']);
    expect(readTextList('123\n(4)\nsb: 5').lines).toEqual([]);
  });

  it('gets through very long lines', () => {
    const long = (text: string) => text.repeat(300_000);
    const lines = [`1${long(' ')}#`, `1 a${long(' ')}b/c`, long('1'), `mvid:1 name:${long('a')}`];
    expect(readTextList(lines.join('\n')).lines).toHaveLength(4);
  });
});
