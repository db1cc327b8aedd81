/*
 * Prepares the deck of the guided tour from a fixed list and hands it to sampleDecks, which does
 * the parsing. As sampleDecks drops a deck for one unknown card in its main zone, tourDeck first
 * removes the unknown items and then joins the rest into a list of the same form. The result is an
 * array with one deck at most.
 */
import type { Deck } from '#decks/core/pure';
import type { Catalogue } from '../catalogue/catalogue';
import type { SampleDeckList } from './sample-deck-lists';
import { sampleDecks } from './sample-decks';

/**
 * The commander has to come first in the main deck, since the face is taken from there. With it,
 * the list has 66 single cards and 34 Forest.
 */
const LIST: Omit<SampleDeckList, 'id'> = {
  name: 'Deck Builder Tour',
  format: 'commander',
  description: 'Elves make the mana, and Ezuri turns them into an army.',
  tags: ['ramp', 'elves'],
  face: 'Ezuri, Renegade Leader',
  main: `Ezuri, Renegade Leader #finisher | Llanowar Elves #ramp | Elvish Mystic #ramp
    Fyndhorn Elves #ramp | Arbor Elf #ramp | Birds of Paradise #ramp | Priest of Titania #ramp
    Elvish Archdruid #ramp | Sakura-Tribe Elder #ramp | Lotus Cobra #ramp | Elvish Visionary #draw
    Wall of Blossoms #draw | Beast Whisperer #draw | Tireless Tracker #draw | Eternal Witness
    Courser of Kruphix | Scavenging Ooze | Reclamation Sage #removal | Acidic Slime #removal
    Thragtusk | Solemn Simulacrum #ramp #draw | Walking Ballista #removal | Wurmcoil Engine #finisher
    Avenger of Zendikar #finisher | Craterhoof Behemoth #finisher | Garruk Wildspeaker #ramp #finisher
    Beast Within #removal | Naturalize #removal | Prey Upon #removal | Heroic Intervention | Fog
    Collected Company | Green Sun's Zenith | Rampant Growth #ramp | Cultivate #ramp | Explore #ramp
    Harmonize #draw | Regrowth | Overrun #finisher | Rancor | Sylvan Library #draw
    Sol Ring #ramp | Arcane Signet #ramp | Mind Stone #ramp | Commander's Sphere #ramp
    Skullclamp #draw | Lightning Greaves | Swiftfoot Boots | Grizzly Bears | Giant Spider
    Centaur Courser | Colossal Dreadmaw | Gilded Goose #ramp | Glistener Elf | Giant Growth
    Burnished Hart #ramp | Hedron Archive #ramp | Smuggler's Copter #draw | Bonesplitter
    Expedition Map | Life from the Loam | Sensei's Divining Top
    Dryad Arbor | Cavern of Souls | Mutavault | Reliquary Tower | 34 Forest`,
  maybe: 'Doubling Season | Hardened Scales | Worldly Tutor | Craw Wurm | Gilded Lotus #ramp',
};

/**
 * The deck that the guided tour opens, with a commander, ideas and card tags. Without it there is
 * no tour, so it does without the cards that the catalogue lacks, if need be its commander.
 */
export function tourDeck(catalogue: Catalogue, id: string): Deck[] {
  // Strips count and tags for the lookup only: "34 Forest" gives "Forest" and "Arbor Elf #ramp"
  // gives "Arbor Elf". The items that are kept still have both.
  const nameOf = (item: string) => item.replace(/^\s*\d+ |#.*/g, '').trim();
  const known = (zone = '') => zone.split(/[|\n]/).filter((item) => catalogue.byName(nameOf(item)));
  const [main, maybe] = [known(LIST.main), known(LIST.maybe)];
  // If Ezuri is unknown, the next known card, such as Llanowar Elves, takes the face and with it
  // the command zone.
  const face = nameOf(main[0] ?? '');
  return sampleDecks(catalogue, [
    { ...LIST, id, face, main: main.join('|'), maybe: maybe.join('|') },
  ]);
}
