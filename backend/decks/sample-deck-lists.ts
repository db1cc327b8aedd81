/*
 * Holds the sample decks as short texts that a person can edit, instead of as lists of card ids.
 * sampleDecks splits each zone at bars and line ends, reads count, name, finish and tags from
 * every item, and looks the name up in the catalogue. So "3 Lightning Bolt *nonfoil #burn
 * #removal" becomes one entry of three copies with a finish and two tags. The ids come from
 * SAMPLE_DECK_IDS, which keeps them independent of the order here.
 */
import { SAMPLE_DECK_IDS } from './sample-deck-ids';

/**
 * A name that the catalogue lacks has different effects by field. In the face, the main deck or
 * the sideboard it drops the whole deck; in the companion or the ideas it only leaves that zone
 * empty.
 */
export interface SampleDeckList {
  /**
   * Passed on to the deck unchanged, so it has to be unique among the lists.
   */
  id: string;
  name: string;
  /**
   * Decides what goes into the command zone: the face in a commander format, otherwise the
   * companion, if there is one. A companion given in a commander deck is therefore not used.
   */
  format: string;
  description: string;
  /**
   * Tags of the deck as a whole. Those of single cards stand behind the names in the zones.
   */
  tags: string[];
  /** The deck's icon, and in a commander deck its commander. */
  face: string;
  /** A card of the sideboard. */
  companion?: string;
  /**
   * Names, parted by bars or line ends, each with its count in front unless that is 1. Card tags
   * and a finish follow the name: "3 Shock #burn #removal | Shock *foil #burn".
   */
  main: string;
  /**
   * May be left out, as in the commander decks here; the zone is then empty and the deck is still
   * built. A companion has to be repeated here, because its own field only fills the command zone.
   */
  sb?: string;
  /** The ideas. */
  maybe?: string;
}

/**
 * The counts are written to fit the formats, so a card that is added needs another taken out. A
 * commander deck has 100 cards with its commander, which is listed in the main deck too: the
 * goblins are 68 single cards and 32 Mountain. The others have 60 cards and a sideboard of 15, in
 * which Lurrus counts as one. Where a card is listed twice with different finishes, as Lightning
 * Bolt is in the last deck, the two entries add up: 3 nonfoil and 1 foil make the four copies.
 */
export const SAMPLE_DECK_LISTS: readonly SampleDeckList[] = [
  {
    id: SAMPLE_DECK_IDS.goblins,
    name: 'The Mob Grows',
    format: 'commander',
    description: 'Give Krenko haste, double the goblins each turn, and throw what is left over.',
    tags: ['aggro', 'tokens'],
    face: 'Krenko, Mob Boss',
    main: `Krenko, Mob Boss | Goblin Bushwhacker | Goblin Chieftain | Goblin Guide | Goblin Instigator
      Goblin King | Goblin Matron | Goblin Piledriver | Goblin Warchief | Guttersnipe | Mogg Fanatic
      Siege-Gang Commander | Skirk Prospector | Raging Goblin | Goblin Piker | Hellrider
      Ragavan, Nimble Pilferer | Young Pyromancer | Seasoned Pyromancer | Grim Lavamancer
      Glorybringer | Inferno Titan | Flametongue Kavu | Bonecrusher Giant // Stomp | Shivan Dragon
      Solemn Simulacrum | Burnished Hart | Walking Ballista | Wurmcoil Engine
      Chandra, Torch of Defiance | Goblin Bombardment | Impact Tremors | Dragon Fodder
      Abrade | Chaos Warp | Lightning Bolt | Lightning Strike | Chain Lightning | Fireblast | Pyroblast
      Blasphemous Act | Fireball | Act of Treason | Faithless Looting | Thrill of Possibility
      Wheel of Fortune | Searing Blaze | Rift Bolt | Shock
      Sol Ring | Arcane Signet | Mind Stone | Commander's Sphere | Hedron Archive | Gilded Lotus
      Lightning Greaves | Swiftfoot Boots | Skullclamp | Smuggler's Copter | Aether Vial
      Sensei's Divining Top | Lotus Petal | Bonesplitter | Tormod's Crypt
      Cavern of Souls | Mutavault | Reliquary Tower | Wasteland | 32 Mountain`,
  },
  {
    id: SAMPLE_DECK_IDS.graveyard,
    name: 'Nothing Stays Buried',
    format: 'commander',
    description: 'Sacrifice creatures that have done their work, and let Meren bring them back.',
    tags: ['midrange', 'graveyard'],
    face: 'Meren of Clan Nel Toth',
    main: `Meren of Clan Nel Toth | Birds of Paradise | Llanowar Elves | Elvish Mystic | Deathrite Shaman
      Gilded Goose | Sakura-Tribe Elder | Viscera Seer | Carrion Feeder | Blood Artist
      Reassembling Skeleton | Elvish Visionary | Wall of Blossoms | Scavenging Ooze | Lotus Cobra
      Eternal Witness | Reclamation Sage | Tireless Tracker | Courser of Kruphix | Chittering Rats
      Burnished Hart | Solemn Simulacrum | Ravenous Chupacabra | Gravedigger | Beast Whisperer
      Sheoldred, the Apocalypse | Gray Merchant of Asphodel | Acidic Slime | Thragtusk | Grave Titan
      Wurmcoil Engine | Avenger of Zendikar | Craterhoof Behemoth | Walking Ballista
      Grist, the Hunger Tide | Liliana of the Veil | Garruk Wildspeaker
      Animate Dead | Bitterblossom | Phyrexian Arena | Sylvan Library | The Eldest Reborn
      Reanimate | Demonic Tutor | Worldly Tutor | Green Sun's Zenith | Cultivate | Rampant Growth
      Night's Whisper | Deadly Dispute | Regrowth | Abrupt Decay | Beast Within | Go for the Throat
      Heroic Intervention | Toxic Deluge | Damnation | Exsanguinate
      Sol Ring | Arcane Signet | Golgari Signet | Skullclamp | Lightning Greaves
      Bala Ged Recovery // Bala Ged Sanctuary | Command Tower | Overgrown Tomb | Golgari Guildgate
      Verdant Catacombs | Bojuka Bog | Urborg, Tomb of Yawgmoth | Evolving Wilds
      Terramorphic Expanse | Mana Confluence | Dryad Arbor | 14 Forest | 12 Swamp`,
  },
  {
    id: SAMPLE_DECK_IDS.delver,
    name: 'Izzet Delver',
    format: 'legacy',
    description: 'Land one cheap threat, then say no until it has done its twenty.',
    tags: ['tempo'],
    face: 'Murktide Regent',
    main: `4 Delver of Secrets // Insectile Aberration | 3 Murktide Regent | 3 Young Pyromancer
      2 Brazen Borrower // Petty Theft | 4 Brainstorm | 4 Ponder | 3 Expressive Iteration
      4 Force of Will | 3 Spell Pierce | 2 Counterspell | 4 Lightning Bolt | 3 Chain Lightning
      2 Fire // Ice | 4 Scalding Tarn | 3 Polluted Delta | 4 Steam Vents | 4 Wasteland | 3 Island
      Mountain`,
    sb: `3 Pyroblast | 2 Abrade | 2 Blood Moon | 2 Tormod's Crypt | 2 Negate | 2 Pyroclasm
      Pithing Needle | Vendilion Clique`,
  },
  {
    id: SAMPLE_DECK_IDS.burn,
    name: 'Boros Burn',
    format: 'modern',
    description: 'Seven spells of three damage each. Count to twenty.',
    tags: ['aggro'],
    face: 'Lightning Bolt',
    main: `4 Monastery Swiftspear | 4 Eidolon of the Great Revel | 3 Kiln Fiend | 4 Lightning Bolt
      4 Lava Spike | 4 Rift Bolt | 4 Chain Lightning | 4 Boros Charm | 4 Lightning Helix
      3 Searing Blaze | 2 Fireblast | 4 Arid Mesa | 4 Scalding Tarn | 4 Sacred Foundry | 8 Mountain`,
    sb: `3 Path to Exile | 3 Wear // Tear | 3 Tormod's Crypt | 2 Blood Moon | 2 Pyroclasm | 2 Abrade`,
  },
  {
    id: SAMPLE_DECK_IDS.elves,
    name: 'Elf Stampede',
    format: 'modern',
    description: 'Elves make mana, mana makes more elves, and then all of them charge.',
    tags: ['ramp'],
    face: 'Ezuri, Renegade Leader',
    main: `4 Llanowar Elves | 4 Elvish Mystic | 4 Fyndhorn Elves | 4 Elvish Visionary
      4 Priest of Titania | 4 Elvish Archdruid | 3 Ezuri, Renegade Leader | 3 Beast Whisperer
      2 Reclamation Sage | 2 Craterhoof Behemoth | 4 Green Sun's Zenith | 2 Overrun
      2 Garruk Wildspeaker | Dryad Arbor | 3 Cavern of Souls | 14 Forest`,
    sb: `3 Heroic Intervention | 3 Scavenging Ooze | 3 Beast Within | 2 Naturalize | 2 Thragtusk
      2 Pithing Needle`,
  },
  {
    id: SAMPLE_DECK_IDS.prowess,
    name: 'Nine Lives',
    format: 'legacy',
    description: 'Nothing costs more than two, so Lurrus brings back whatever falls.',
    tags: ['aggro', 'companion'],
    face: 'Lurrus of the Dream-Den',
    companion: 'Lurrus of the Dream-Den',
    main: `4 Monastery Swiftspear #threats | 4 Goblin Guide #threats | 4 Young Pyromancer #threats
      3 Kiln Fiend #threats | 4 Mogg Fanatic #recursion #removal
      2 Grim Lavamancer #removal | 3 Lightning Bolt *nonfoil #burn #removal
      Lightning Bolt *foil #burn #removal | 4 Lightning Helix #burn #removal | 4 Boros Charm #burn
      3 Path to Exile #removal | 2 Faithless Looting | 2 Bonesplitter #recursion
      4 Arid Mesa | 4 Sacred Foundry | 9 Mountain | 3 Plains`,
    sb: `Lurrus of the Dream-Den | 3 Wear // Tear | 3 Tormod's Crypt #recursion | 3 Abrade
      3 Searing Blaze | 2 Pithing Needle`,
  },
];
