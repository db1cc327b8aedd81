/*
 * Turns a fixed table of card names and scores into ratings keyed by oracle id, in the shape that
 * the means are computed from. Names are looked up in the catalogue on each call, so the result
 * depends on which cards it holds.
 */
import type { Catalogue } from '../catalogue/catalogue';
import { SAMPLE_DECKS_DATE } from '../decks/sample-decks';
import type { Synergy } from './ratings';

/** Made-up ratings among the cards of the sample decks: the score, then the names. */
const RATINGS: readonly [number, ...string[]][] = [
  [5, 'Krenko, Mob Boss', 'Impact Tremors'],
  [5, 'Krenko, Mob Boss', 'Skirk Prospector', 'Goblin Warchief'],
  [4, 'Krenko, Mob Boss', 'Lightning Greaves'],
  [4, 'Skullclamp', 'Dragon Fodder'],
  [3, 'Goblin Bombardment', 'Siege-Gang Commander'],
  [-3, 'Blasphemous Act', 'Goblin King'],
  [5, 'Meren of Clan Nel Toth', 'Sakura-Tribe Elder'],
  [4, 'Blood Artist', 'Viscera Seer', 'Reassembling Skeleton'],
  [4, 'Skullclamp', 'Bitterblossom'],
  [3, 'Avenger of Zendikar', 'Craterhoof Behemoth'],
  [-2, 'Scavenging Ooze', 'Reanimate'],
  [5, 'Brainstorm', 'Scalding Tarn'],
  [4, 'Brainstorm', 'Delver of Secrets // Insectile Aberration'],
  [3, 'Young Pyromancer', 'Ponder'],
  [-4, 'Pyroclasm', 'Young Pyromancer'],
  [4, 'Searing Blaze', 'Arid Mesa'],
  [4, 'Kiln Fiend', 'Boros Charm'],
  [3, 'Monastery Swiftspear', 'Lava Spike'],
  [-2, 'Eidolon of the Great Revel', 'Lava Spike'],
  [-3, 'Blood Moon', 'Sacred Foundry'],
  [5, 'Elvish Archdruid', 'Ezuri, Renegade Leader'],
  [4, "Green Sun's Zenith", 'Dryad Arbor'],
  [3, 'Priest of Titania', 'Craterhoof Behemoth'],
  [-1, 'Beast Whisperer', "Green Sun's Zenith"],
  [4, 'Lurrus of the Dream-Den', 'Mogg Fanatic'],
];

/** They belong to no account, and the real cards get none. */
export function sampleRatings(catalogue: Catalogue): Synergy[] {
  if (!catalogue.facts.isSample) return [];
  return RATINGS.flatMap(([score, ...names]) => {
    // An unknown name adds nothing here, which leaves the list shorter than the names. The rating
    // is then dropped whole, since a score for three cards says nothing about two of them.
    const ids = names.flatMap((name) => catalogue.byName(name)?.oracle_id ?? []);
    if (ids.length < names.length) return [];
    // The means are grouped by the JSON text of the ids, and saved ratings are stored sorted.
    // Unsorted ids would form a second group for the same cards.
    return { oracle_ids: ids.sort(), score, updated: SAMPLE_DECKS_DATE };
  });
}
