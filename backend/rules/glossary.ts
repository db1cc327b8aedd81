/** Each word of a term has a capital. A line that begins with "See " only points elsewhere. */
export const GLOSSARY: Record<string, string[]> = {
  'Color Identity': [
    'The colors of a card together with those of all mana symbols in its rules text.',
    'See rule 903.',
  ],
  Companion: [
    'If your deck meets its condition, this card waits outside the game, and once per game you may pay {3} to take it into your hand.',
  ],
  'Converted Mana Cost': ['See Mana Value.'],
  Convoke: [
    'Each creature that you tap while casting this spell pays for {1} or for one mana of its color.',
  ],
  Cycling: ['Pay the cost and discard this card to draw another.'],
  Deathtouch: ['Any damage from this source destroys a creature.', 'See rule 702.2.'],
  Defender: ['This creature may block, but never attack.'],
  Destroy: ['To put a permanent into the graveyard, unless it is indestructible.'],
  'Double Strike': [
    'This creature deals combat damage both first and at the usual time.',
    'See rule 702.4.',
  ],
  Equip: [
    'Pay the cost, whenever you could cast a sorcery, to attach this Equipment to a creature of yours.',
  ],
  Exile: ['The zone for cards that are set aside from the game; also, to put a card there.'],
  'First Strike': ['This creature deals combat damage ahead of the others.', 'See rule 702.7.'],
  Flash: ['This card may be cast whenever an instant could.'],
  Flashback: [
    'This card may be cast from the graveyard for the given cost, and is exiled afterwards.',
  ],
  Flying: ['It takes flying or reach to block this creature.', 'See rule 702.9.'],
  Haste: ['This creature need not wait a turn to attack or pay {T}.', 'See rule 702.10.'],
  Hexproof: ['Opponents cannot choose this as a target.'],
  Indestructible: ['Neither damage nor an effect that destroys removes this permanent.'],
  Kicker: ['An extra cost that you may pay for an extra effect.'],
  Lifelink: ['Damage from this source gives you that much life.', 'See rule 702.15.'],
  'Mana Value': ['The amount of mana in a mana cost, whatever its colors.', 'See rule 202.3.'],
  Menace: ['It takes two or more creatures to block this one.'],
  Mill: ['To move that many cards from the top of a library into the graveyard.'],
  Mulligan: ['To trade an opening hand for a new one, at the price of a card.', 'See rule 103.5.'],
  Partner: ['Two commanders may lead one deck if both have partner.'],
  Protection: ['Nothing with the named quality can damage, enchant, equip, block or target this.'],
  Prowess: ['Each noncreature spell that you cast gives this creature +1/+1 for the turn.'],
  Reach: ['This creature can block flying ones.'],
  Sacrifice: [
    'To put a permanent of your own into the graveyard. Being indestructible is no help.',
  ],
  Scry: [
    'To look at that many cards from the top of your library, and return each to the top or the bottom.',
  ],
  Trample: [
    'Combat damage beyond what kills the blockers reaches whoever is attacked.',
    'See rule 702.19.',
  ],
  Transform: ['To turn a double-faced permanent onto its other face.'],
  Vigilance: ['This creature stays untapped when it attacks.', 'See rule 702.20.'],
  Ward: [
    'An opponent who targets this must pay the given cost, or their spell or ability is countered.',
  ],
};
