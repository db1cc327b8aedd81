/*
 * Chooses a scene for a card, has it painted on a canvas and gives back the markup as one group. A
 * single seeded generator serves the palettes, the choice of scene, the scene itself and the final
 * mirroring, so adding, removing or moving a draw changes what is drawn after it. A word found in
 * the name or type line wins over the table by kind and colour.
 */
import { SeededRandom } from '../random/seeded-random';
import { Canvas, type Scene } from './canvas';
import { blend, type ColorCode, PALETTES } from './color';
import { drifter, eye, flock, moth, sentinel, seraph, stag, wyrm } from './scenes/beings';
import {
  aurora,
  citadel,
  gateway,
  greatTree,
  marsh,
  meadows,
  peaks,
  sea,
  volcano,
  woods,
} from './scenes/places';
import {
  blaze,
  bloom,
  comets,
  crystals,
  lantern,
  orrery,
  storm,
  sword,
  tome,
  vortex,
} from './scenes/wonders';
import { element } from './svg';

/** Words of a name or type line that call for a scene; the first match holds. */
const MOTIFS: [RegExp, Scene[]][] = [
  [/\bAngel|Sphinx/, [seraph]],
  [/Dragon\b(?! Fodder)|Drake|Wurm|Serpent|Snake/, [wyrm]],
  [/\bBird|Flying/, [flock]],
  [/Faerie|Insect|Spider/, [moth]],
  [/Jellyfish|Ooze|Crab/, [drifter]],
  [/Eldrazi|Demon\b|Horror/, [eye]],
  [/Lightning|Shock|Bolt|Storm/, [storm]],
  [/\bFire|Flame|Pyro|Blaze|Inferno/, [blaze, volcano]],
  [/Lotus|Blossom|Growth/, [bloom]],
  [/Equipment|Sword|Blade/, [sword]],
  [/Tutor|Study|Library|Archive/, [tome]],
  [/Tower|Wall\b|Castle/, [citadel]],
  [/Gate|Shrine|Tomb|Temple/, [gateway]],
];

/**
 * Used when no motif matches. A scene listed twice takes two places in the draw: sentinel has two
 * of the seven for white creatures.
 */
const SCENES: Record<'land' | 'creature' | 'spell', Record<ColorCode, Scene[]>> = {
  land: {
    W: [meadows, citadel],
    U: [sea],
    B: [marsh],
    R: [peaks, volcano],
    G: [woods, greatTree],
    C: [peaks, aurora, gateway, meadows, sea],
  },
  creature: {
    W: [sentinel, sentinel, citadel, gateway, stag, meadows, sword],
    U: [drifter, sentinel, flock, sea, eye, tome, aurora],
    B: [moth, marsh, eye, sentinel, gateway, lantern],
    R: [volcano, sentinel, blaze, peaks, wyrm, citadel],
    G: [stag, woods, greatTree, moth, stag, bloom],
    C: [orrery, sentinel, crystals, eye],
  },
  spell: {
    W: [gateway, lantern, sword, seraph, meadows, comets],
    U: [vortex, tome, orrery, sea, aurora, comets, crystals],
    B: [eye, marsh, vortex, gateway, lantern, moth],
    R: [blaze, storm, comets, volcano, vortex],
    G: [bloom, greatTree, woods, aurora, vortex],
    C: [orrery, crystals, lantern, tome],
  },
};

export interface Subject {
  seed: string;
  name: string;
  typeLine: string;
  /**
   * An empty list stands for a colourless card, which is painted with C.
   */
  colors: ColorCode[];
}

/** The image of a card, 640 units square: its scene suits its words, its tones its colours. */
export function paintArt({ seed, name, typeLine, colors }: Subject, prefix: string): string {
  const random = new SeededRandom(seed);
  const codes: ColorCode[] = colors.length ? colors : ['C'];
  // Each call draws a colour and then one of its palettes, so a card of two colours may blend one
  // of each or two of the same.
  const tones = () => random.pick(PALETTES[random.pick(codes)]);
  const canvas = new Canvas(random, blend(tones(), tones(), random.between(0, 0.3)), prefix);

  // Land is tested first, so a type line with both Land and Creature counts as a land. Whatever
  // matches neither test is a spell, a plain Artifact included.
  const kind = typeLine.includes('Land')
    ? 'land'
    : /Creature|Planeswalker/.test(typeLine)
      ? 'creature'
      : 'spell';
  const motif = MOTIFS.find(([words]) => words.test(`${name} ${typeLine}`));
  // The inner colour pick runs only without a motif, so a card with a matching word makes one draw
  // fewer here.
  random.pick(motif?.[1] ?? SCENES[kind][random.pick(codes)])(canvas);
  canvas.vignette();

  // On an even chance the picture is flipped, x becoming 640 - x.
  const transform = random.chance(0.5) ? 'matrix(-1 0 0 1 640 0)' : undefined;
  return element('g', { transform }, canvas.toString());
}
