/*
 * Exercises the text list reader from raw text to finished lines, one small list per case. Most
 * cases go through one helper that flattens the cards into strings, so an expectation shows at
 * once which fields were set. Flags the helper leaves out, such as role, wish and line number, are
 * checked on the reader's result directly. The cases share no state and can run in any order, but
 * within a text the neighbouring lines matter: headings, blank lines and runs of numbers change
 * how a card line is read.
 */
import { readTextList } from './read-text-list';

/** Each card line as "zone quantity name set number finish", without what is empty or usual. */
function read(text: string): string[] {
  return readTextList(text).lines.flatMap(({ parsed }) => {
    // Headings, blank lines and lines set aside as duplicates have no parsed card and vanish here,
    // so an expected array also fixes how many cards were found.
    if (!parsed) return [];
    // The set name is not taken along, so a row with "Ixalan" in brackets shows nothing of how
    // that name was stored.
    const { zone, quantity, name, set_code, collector_number, multiverse_ids = [] } = parsed;
    const { finish, condition, language } = parsed.details;
    const printing = [set_code, collector_number, ...multiverse_ids];
    const details = [finish.replace('nonfoil', ''), condition, language];
    // The order here is fixed, whatever the order in the text: "NM foil" comes out as "foil|near
    // mint". An empty part leaves no gap, so "main|1|opt|65" is a collector number without a set
    // code.
    const parts = [zone, quantity, name, ...printing, ...details];
    return parts.filter(Boolean).join('|');
  });
}

describe('readTextList', () => {
  it('takes a finish above a block of counted cards for theirs', () => {
    const foils = ['main|1|opt', 'main|2|fog|foil', 'main|1|duress|etched'];
    // A mark on the card's own line wins over the heading, so Duress is etched among the foils.
    expect(read('1 Opt\n\nFoils:\n2 Fog\n1 Duress *E*')).toEqual(foils);
    // The next heading replaces the details of the one before, so Plains is not foil.
    expect(read('1 Opt\n\nFoil\n2 Fog\n\nLands\n1 Plains').at(-1)).toBe('main|1|plains');
    // Without a blank line above and a count below, "Foil" is taken for a card name.
    expect(read('Opt\nFoil\nFog')).toContain('main|1|foil');
    expect(read('1 Opt\n\nFöldek:\n2 Island')).toContain('main|2|island');
    // The second heading brings its own details and drops the first one's, so Fog has a condition
    // but is no longer German.
    const blocks = 'German\n2 Opt\n\nLightly Played:\n1 Fog\n1 Duress NM';
    expect(read(blocks)).toEqual([
      'main|2|opt|de',
      'main|1|fog|slightly played',
      'main|1|duress|near mint',
    ]);
  });

  it('reads a sideboard that stands beside the main deck, and no card that is crossed out', () => {
    const deck = ['main|4|opt', 'main|3|fog', 'sb|4|duress', 'sb|1|shock'];
    // Two rows with a counted card in both cells are the fewest that pass for columns. The left
    // column is then put above the right one, each with its own heading, which is why Fog comes
    // before Duress.
    expect(read('Main\tSideboard\n4 Opt\t4 Duress\n3 Fog\t1 Shock')).toEqual(deck);
    expect(read('4 Opt\n~~2 Fog~~')).toEqual(['main|4|opt']);
  });

  // Each text is a single line, so no heading or neighbour helps: zone "main" and count 1 are the
  // defaults. Some rows are rewritten before matching: "Opt +++" becomes "Opt x3" by counting the
  // strokes, and full-width signs become plain ones.
  it.each([
    ['4 Lightning Bolt (M10) 146 F\r', 'main|4|lightning bolt|m10|146|foil'],
    ['  SB: 2x Opt [XLN] 65etched', 'sb|2|opt|xln|65|etched'],
    ['maybe 3 x Opt\tE', 'maybe|3|opt|etched'],
    ['４　Ｏｐｔ', 'main|4|opt'],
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
    ['3 A Realm Reborn', 'main|3|a realm reborn'],
    ['4\u00a0Lightning\u2003Bolt', 'main|4|lightning bolt'],
    ['Opt (4)', 'main|4|opt'],
    ['Island x9', 'main|9|island'],
    ['Swamp: 18', 'main|18|swamp'],
    ['4 - Opt', 'main|4|opt'],
    ['Black Waltz No. 3 x4', 'main|4|black waltz no. 3'],
    ['2x Opt (Magic 2010) - NM - English - 0,45 EUR', 'main|2|opt (magic 2010)|near mint|en'],
    ['2x Opt (Ixalan) - NM - Deutsch - 0,45 EUR', 'main|2|opt (ixalan)|near mint|de'],
    ['2x Opt (Ixalan) - Foil - EN', 'main|2|opt (ixalan)|foil|en'],
    ['Opt - XLN - NM - German', 'main|1|opt|xln|near mint|de'],
    ['2x Opt (XLN) NM ITA $5', 'main|2|opt|xln|near mint|it'],
    ['2x Opt (XLN) 65 Lightly Played German foil', 'main|2|opt|xln|65|foil|slightly played|de'],
    ['3 Opt DFT 193', 'main|3|opt dft 193'],
    ['Opt - XLN - LP - 3', 'main|3|opt|xln|slightly played'],
    ['1 Opt (Ixalan) - M - EX - Spanish', 'main|1|opt (ixalan) - m|slightly played|es'],
    ['Opt (XLN) 65 x2', 'main|2|opt|xln|65'],
    ['1 Opt (LIST) XLN-65 *F*', 'main|1|opt|plst|xln-65|foil'],
    ['2 Ertai (PLS) 107★ *E*', 'main|2|ertai|pls|107★|etched'],
    ['1 [XLN#65] Opt', 'main|1|opt|xln|65'],
    ['1 [XLN:65] Opt', 'main|1|opt|xln|65'],
    ['1 Opt <65> [XLN] (F)', 'main|1|opt|xln|65|foil'],
    ['1 Opt|XLN|2', 'main|1|opt|xln'],
    ['9 [ZEN] Island (3)', 'main|9|island|zen'],
    ['1 Opt | Ixalan - foil', 'main|1|opt|foil'],
    ['2 Opt (XLN) NM foil $1.20', 'main|2|opt|xln|foil|near mint'],
    ['1 Opt [XLN] [JP]', 'main|1|opt|xln|jp'],
    ['1 Opt (xln) 65 [Maybeboard{noDeck},Draw] ^Have,#37d67a^', 'maybe|1|opt|xln|65'],
    ['2 Opt+|XLN|1', 'main|2|opt|xln|foil'],
    ['Opt - XLN - $1.50', 'main|1|opt|xln'],
    ['* 4x [[Opt]]', 'main|4|opt'],
    ['4 *Opt* **foil**', 'main|4|opt|foil'],
    ['1 Opt (XLN) Near Mint, German 1.50 EUR', 'main|1|opt|xln|near mint|de'],
    ['2 Opt {U}', 'main|2|opt'],
    ['1 Opt (XLN) 65 [NM, foil]', 'main|1|opt|xln|65|foil|near mint'],
    ['1 Opt [Draw,Maybeboard{noDeck}]', 'maybe|1|opt'],
    ['Opt - XLN #65 - 2', 'main|2|opt|xln|65'],
    ['1 Opt (XLN 65)', 'main|1|opt|xln|65'],
    ['1 Opt (XLN-65)', 'main|1|opt|xln|65'],
    ['1 Opt [XLN/65]', 'main|1|opt|xln|65'],
    ['1 Opt (XLN, Nr. 65)', 'main|1|opt|xln|65'],
    ['1 Opt [Ixalan #65]', 'main|1|opt|65'],
    ['Opt（XLN）2枚 闪', 'main|2|opt|xln|foil'],
    ['Opt - 3장', 'main|3|opt'],
    ['Opt +++', 'main|3|opt'],
    ['Opt ||', 'main|2|opt'],
    ['🇩🇪 2x Opt', 'main|2|opt|de'],
    ['1 Opt (NM, XLN)', 'main|1|opt|xln|near mint'],
    ['1 Opt (NM, proxy)', 'main|1|opt|near mint'],
    ['Opt - Near Mint Foil - Qty: 3 - $0.25', 'main|3|opt|foil|near mint'],
    ['AB-XLN-65 Opt', 'main|1|ab-xln-65 opt'],
    ['Opt - 450 €', 'main|1|opt'],
    ['- 1 Opt, the Elder : 65 €', 'main|1|opt, the elder'],
    ['2x Opt je 25€', 'main|2|opt'],
    ['Opt x2 250kr/st', 'main|2|opt'],
    ['Opt R$ 150,00', 'main|1|opt'],
    ['2x Opt foil $25 each, NM', 'main|2|opt|foil|near mint'],
    ["Vault 13: Dweller's Journey", "main|1|vault 13: dweller's journey"],
    ['4 [Opt](https://example.com/opt-1)', 'main|4|opt'],
    ["1 Erase (Not the Urza's Legacy One)", "main|1|erase (not the urza's legacy one)"],
  ])('reads %j', (line, expected) => {
    // An array of one also fails when a line yields no card or is split into two.
    expect(read(line)).toEqual([expected]);
  });

  // A blank line opens the sideboard only if the main deck is full, no heading names a sideboard
  // and few enough cards follow. In "60 Island, 16 Opt, 15 Fog" the first blank has 31 copies
  // below it and changes nothing, while the second has 15 and does. With a commander, 1 + 99 cards
  // fill the deck and the rest goes to "maybe"; 1 + 70 do not.
  it.each([
    ['60 Island\n\n1 Opt', 'main sb'],
    ['59 Island\n\n1 Opt', 'main main'],
    ['60 Island\n\n1 Opt\nSideboard (15)\n1 Duress', 'main main sb'],
    ['60 Island\nIdeas:\n1 Opt\n\n1 Shock\nsb: 1 Duress', 'main maybe maybe sb'],
    ['60 Island\nMaybeboard\n1 Opt', 'main maybe'],
    ['4 Opt\nIdeas\n1 Fog\nMain\n1 Shock\nTokens\n2 Opt', 'main maybe main main'],
    ['Island\nSideboard\nOpt', 'main sb'],
    ['WHITE\nOpt\nBlue (12)\nShock\n\nMulti-colored\nFog', 'main main main'],
    ['1 Opt\nSide\n1 Shock\n\n# Considering\n1 Fog', 'main sb maybe'],
    ['24 Lands\n1 Opt\nWishlist:\n1 Fog\nMain deck\n1 Shock', 'main maybe main'],
    ['Main: 1 card\n1 Opt\nSideboard: 1 card\n1 Fog', 'main sb'],
    ['// 2 Fog\n4\nOpt\n$1.20', 'main'],
    ['Currently 100 Cards\n1 Opt\n\n1 Fog', 'main main'],
    ['60 Island\n\n16 Opt\n\n15 Fog', 'main main sb'],
    ['90 Island\n\n10 Opt', 'main main'],
    ['60 Island\n-----\n1 Opt', 'main sb'],
    ['Commander\n1 Krenko\n\n99 Island\n\n10 Opt', 'main main maybe'],
    ['2 Opt\n3 Fog\n\nSidlek: 15 karet\n1 Shock', 'main main main'],
    ['Commander\n1 Krenko\n\n70 Island\n\n10 Opt', 'main main main'],
    ['///mvid:1 qty:2 name:Opt loc:SB\nSB: 2 Opt', 'sb'],
    ['4 Opt\n[b][u]Sideboard[/u][/b]\n1 [card]Fog[/card]', 'main sb'],
    ['4 Opt\n<b>Sideboard (1)</b>\n1 Fog', 'main sb'],
    ['Hauptdeck\n4 Opt\nRéserve\n1 Fog\nPeut-être:\n1 Shock', 'main sb maybe'],
    ['Opt\nFire:\nFog', 'main main'],
    ['4 Opt\n2 Fog (in side)', 'main sb'],
    ['4 Opt\nSideboard\n2 Fog\n\nAgainst Shock:\n+2 Fog\n-2 Opt', 'main sb'],
  ])('finds the zones of %j', (text, zones) => {
    // The zone is the first part of each string, and the zones are compared in the order of the
    // lines.
    expect(read(text).map((line) => line.split('|')[0])).toEqual(zones.split(' '));
  });

  // Several texts name Krenko twice, under a heading and again among the cards, yet one line may
  // keep the role. In the texts with a blank line after Krenko, that line ends the role, so Opt
  // does not inherit it.
  it.each([
    'Commander\n1 Krenko\n\nDeck\n1 Opt\n1 Fog',
    'Commander\n1 Krenko\n\n1 Opt\n1 Fog',
    '1 Opt\n1 Fog\n\n// COMMANDER:\r\n1 Krenko',
    'Commanders (1)\n1 Krenko\nCreatures\n1 Opt\n1 Fog',
    'Command (1)\n1 Krenko\nMain (2)\n1 Krenko\n1 Opt',
    'Commander: Krenko\n\n1 Krenko *CMDR*\n1 Opt',
    'Commander:\n1 Krenko\nRamp:\n1 Opt',
    'Commander:\n1 Krenko\n// Ramp\n1 Opt',
    'Commander: Krenko\nRamp\n1 Opt',
    'Kommandeur (1)\n1 Krenko\nLänder\n1 Opt',
    'Commander\n1 Krenko\n\n1 Opt\nSideboard\n1 Krenko',
    '1 Krenko (Warhammer 40,000)\n1 Opt (Warhammer 40,000 Commander)\n\nCommander\n1 Krenko',
    '1 Opt\n1 Krenko # !Commander',
    '1. Krenko - commander\n2. Opt',
    '1 Opt\n1 Krenko (RVR) 114 [Commander{top}]',
  ])('marks the commander of %j', (text) => {
    const marked = readTextList(text).lines.filter(({ role }) => role === 'commander');
    expect(marked.map(({ parsed }) => parsed?.name)).toEqual(['krenko']);
  });

  // A star marks a line with a role. In the second text the companion is one of the two Yorion in
  // the sideboard, so the count stays 2 instead of growing to 3. Two companions at once stay in
  // the main deck.
  it.each([
    ['Companion\n1 Yorion\n\nDeck\n3 Yorion', 'main3 sb1*'],
    ['Companion\n1 Yorion\n\nDeck\n3 Yorion\n\nSideboard\n2 Yorion\n1 Opt', 'main3 sb2* sb1'],
    ['Companions (2)\n1 Yorion\n1 Lurrus\n\nCreatures\n3 Yorion', 'main1* main1* main3'],
  ])('counts the companion of %j once', (text, expected) => {
    const zones = readTextList(text).lines.flatMap(({ parsed, role }) =>
      parsed ? `${parsed.zone}${parsed.quantity}${role ? '*' : ''}` : [],
    );
    // Sorting both sides leaves open where in the list the companion ends up, but a line too many
    // or too few still fails.
    expect(zones.sort().join(' ')).toBe(expected.split(' ').sort().join(' '));
  });

  it('skips a deck heading before the first card, and keeps every other line', () => {
    const { lines, alternates } = readTextList('Deck (60):\n4 Opt\n4 Shock\n4 Fog\nDeck\nDuress');
    // Numbers are given after the title is dropped: Opt is 0, Shock 1, Fog 2, the second "Deck"
    // keeps its place as 3, and Duress is 4.
    expect(lines.map(({ number, text }) => `${number} ${text}`).at(-1)).toBe('4 Duress');
    expect(alternates.map(({ parsed }) => parsed.name)).toEqual(['duress']);
    // Numbers without any name give an empty list, not three unparsed lines.
    expect(readTextList('123\n(4)\nsb: 5').lines).toEqual([]);
  });

  // "W:" means wants only if "H:" also stands alone on a line; next to "U:" it stays a heading of
  // cards. A wish heading holds across blank lines until a heading with another zone or trade,
  // while an empty box marks just its own line.
  it.each([
    ['Have:\n2 Opt\n\nWant:\n1 Fog', 'fog'],
    ['H:\n2 Opt\n\nW:\n1 Fog', 'fog'],
    ['LOOKING FOR\n2 Opt\n\n1 Shock\nFor trade\n1 Fog', 'opt shock'],
    ['W:\n2 Opt\nU:\n1 Fog', ''],
    ['[x] Opt\n[ ] Fog\n- [ ] 2 Shock', 'fog shock'],
  ])('knows the wishes of %j', (text, wishes) => {
    const wanted = readTextList(text).lines.filter(({ isWish }) => isWish);
    expect(wanted.map(({ parsed }) => parsed?.name).join(' ')).toBe(wishes);
  });

  it('takes a year and the numbers of a numbered list for no counts', () => {
    expect(read('2024 Cube\nOpt')).toEqual(['main|1|2024 cube', 'main|1|opt']);
    // Numbers that go up by one and carry a sign such as the dot are places in the list, and two
    // of them are enough.
    expect(read('1. Opt\n2. Shock\n3. Fog')).toEqual(['main|1|opt', 'main|1|shock', 'main|1|fog']);
    // The run ends where a number no longer rises: 1, 2, then 2 again. So "Lot 1: " and "Lot 2: "
    // are cut off, while Shock keeps its 2 as a count.
    expect(read('Lot 1: 4x Opt\nLot 2: 1x Fog\n2 Shock')).toEqual([
      'main|4|opt',
      'main|1|fog',
      'main|2|shock',
    ]);
    // Numbers that rise in leaps are taken for collector numbers, but only from five lines on;
    // with one line fewer they would be read as counts. "003 Opt" is rewritten to "1 Opt <003>"
    // and read as number 3.
    const checklist = ['003 Opt', '[x] 017 Fog', '020 Shock', '101 Bolt', '250 Duress'];
    expect(read(checklist.join('\n')).slice(0, 2)).toEqual(['main|1|opt|3', 'main|1|fog|17']);
  });

  it('takes a column of large numbers behind the names for prices', () => {
    // Basic lands are left out of the comparison, so Island keeps its 20. Both other numbers are
    // above a playset of 4, hence prices, and the counts fall back to 1.
    expect(read('Opt 12\nFog 45\nIsland 20')).toEqual([
      'main|1|opt',
      'main|1|fog',
      'main|20|island',
    ]);
    // Only one of the three numbers is above 4, which is not more than half, so all remain counts.
    expect(read('Opt 2\nFog 4\nShock 12')).toEqual(['main|2|opt', 'main|4|fog', 'main|12|shock']);
  });

  it('gets through very long lines', () => {
    // At this length a pattern that backtracks over the run would seem to hang, so a change to a
    // regular expression can show up here as a slow test, not a wrong value.
    const long = (text: string) => text.repeat(300_000);
    const lines = [`1${long(' ')}#`, `1 a${long(' ')}b/c`, long('1'), `mvid:1 name:${long('a')}`];
    // Only the number of lines is checked: none may get lost, whatever was read from it.
    expect(readTextList(lines.join('\n')).lines).toHaveLength(4);
  });
});
