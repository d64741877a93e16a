// tokens.json with its names turned into colours, and the tables of the tunables that follow from it and the palette.
import { C, CARD, COAT, HIDDEN, MAJOR, MAPS, SCENERY, STAGES, T, WHEEL } from '../art/kit/palette.mjs';
import { mix } from '../art/kit/paper.mjs';
import { roomColours } from '../art/ui/pages.mjs';

const WORLDS = { Natural: 'universal', Pop: 'pop', Classic: 'classical', Rock: 'rock', Electronic: 'electronic' };
const byWorld = table => Object.fromEntries(Object.entries(WORLDS).map(([world, name]) => [world, table[name]]));
const strikes = names => names.split(' ').map(name => `band/strike_${name}`);
const CLEAR = '#00000000';

function buttonStyle(button) {
  const s = { ...T.buttonDefaults, ...button };
  return {
    type: s.name,
    shadowDepth: s.shadowDepth,
    shadowAlpha: s.shadowAlpha,
    isShadow: s.shadow,
    isOutline: !!s.outline,
    colors: s.colours,
    colorOutline: s.outline || CLEAR,
    colorText: s.text,
  };
}

function infoButtonStyle(button) {
  const { colors, colorText, ...shared } = buttonStyle(button);
  return { ...shared, colorBackground: colors, colorInfoLetter: colorText };
}

// Top and bottom of the sky's upper half, then of its lower half. Rings count from the sun, which stands low.
const gradient = rings => [rings.at(-1), rings[5], rings[5], rings[0]];

// Some worlds are asked for their sky by the kind of puzzle; ours have one sky for all kinds.
const SKY_KINDS = { Pop: ['Melody', 'RiverBasic', 'Chord'], Classic: ['Melody', 'RiverBasic'], Electronic: ['Empty', 'RiverBasic'] };
const worldColors = Object.entries(byWorld(SCENERY)).flatMap(([worldType, { sky }]) =>
  (SKY_KINDS[worldType] ?? ['Empty']).map(levelType => ({ worldType, levelType, skyGradient: gradient(sky) }))
);

export const look = {
  ...T,
  paints: C,
  rooms: Object.fromEntries(Object.keys(T.places).filter(place => place !== 'about').map(place => [place, roomColours(place)])),
  maps: byWorld(MAPS),
  scenery: byWorld(SCENERY),
  stages: Object.fromEntries(Object.entries(byWorld(STAGES)).map(([worldType, stage]) => [worldType, { worldType, ...stage }])),
  coats: COAT,
  Tuner: {
    popUpFaderColor: T.fader.colour,
    popUpFaderAlphaMax: T.fader.alpha,
    popUpFadeUpTime: T.motion.popUpOpen.seconds,
    popUpFadeDownTime: T.motion.popUpClose.seconds,
    buttonLockedColor: T.TunerGuiColors.colorPopUpDefaultButtonBackgroundDisabled[0],
    worldColors,
    colorSkyStar: Object.entries(byWorld(MAPS)).map(([worldType, { cloud }]) => ({ worldType, starColor: cloud })),
    gradientWallClassic: gradient(MAPS.classical.sky),
    gradientWallElectronic: gradient(MAPS.electronic.sky),
  },
  TunerGuiButtonTypes: {
    buttonStyles: T.buttons.map(buttonStyle),
    infoButtonStyles: T.buttons.filter(({ name }) => name === 'CommonBlue').map(infoButtonStyle),
    outlineColorAlpha: 1,
  },
  TunerGuiButtonIconShadow: { buttonIconShadow: [{ type: 'Action', color: CLEAR }] },
  TunerGuiSpeechBubbleTypes: {
    speechBubbleStyles: ['Puzzle', 'Hint'].map(type => ({ type, colorBackground: T.bubbles[type].paper, colorText: T.bubbles[type].text })),
  },
  TunerGuiDimensions: { popUpDefaultButtonHeight: T.touch.buttonHeight },
  NoteManager: {
    chromaticColors: WHEEL,
    scaleColors: MAJOR.map(place => WHEEL[place]),
    scaleColorNeutral: HIDDEN,
    riverColorNeutral: HIDDEN,
    scaleColorEmpty: C.white, // a rest's sprite brings its own colours
    virtualPianoDefaultColors: WHEEL,
    virtualPianoLightColors: WHEEL.map(colour => mix(C.straw98, colour, 0.3)),
    virtualPianoDisabledColor: C.dusk83,
    virtualDrumKeyboardColorIndex: MAJOR,
  },
  cards: CARD,
  // what a drum kit strikes, from its lowest note up: on the pads, and in the composer's rows
  drumPictures: {
    Drum_Pop: strikes('kick snare hat tom open_hat ride crash'),
    Drum_Djembe: strikes('floor clap'),
    Drum_Timpani: strikes('floor tom'),
    Drum_Machine_1: strikes('kick clap hat'),
  },
  desk: Object.fromEntries([.16, .32, .5, .68, .84].map((light, i) => [`ring${i + 1}`, mix(C.red54, C.amber85, light)])),
  TunerSequencer: {
    colorGridOutsideArea: C.plum38,
    colorGridBackground: C.straw98,
  },
};
