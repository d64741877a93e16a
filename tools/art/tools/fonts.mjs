// The game's font: a file for each weight in use.
import { fileURLToPath } from 'node:url';

const font = weight => fileURLToPath(new URL(`../node_modules/@expo-google-fonts/nunito/${weight}/Nunito_${weight}.ttf`, import.meta.url));
export const FONTS = { 700: font('700Bold'), 800: font('800ExtraBold'), 900: font('900Black') };
export const FONT_LICENCE = fileURLToPath(new URL('../node_modules/@expo-google-fonts/nunito/LICENSE_FONT', import.meta.url));
