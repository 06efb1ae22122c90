/*
 * Chooses how a category looks by testing its cleaned-up name against a table of word stems and
 * taking the first rule that fits. A name that fits none gets a plain tag and a tint worked out
 * from its letters, so nothing has to be stored. The patterns are built once, when the module
 * loads.
 */
import type { IconName } from '@/ui/icon';
import type { Tone } from '@/ui/theme';

export type CategoryVisual = { icon: IconName; tint: Tone };

// Tried in this order. A word with "$" must stand at the end of a word, as ASCII letters see it.
const WORDS: [words: string, icon: IconName, tint: Tone][] = [
  ['süd sud$ молок молоч dairy milk pendir сыр cheese', 'bottle-soda-outline', 'blue'],
  ['şirn sirn конфет сладост кондит sweet confection candy tort cake', 'candy-outline', 'red'],
  ['çörək corek un_məm хлеб выпеч bread bakery', 'bread-slice-outline', 'orange'],
  ['içki icki напит drink beverage su$ вода şirə сок juice', 'cup-outline', 'purple'],
  ['tərəvəz terevez meyvə meyve овощ фрукт vegetable fruit produce', 'sprout-outline', 'green'],
  ['təmiz temiz чист мою clean deterjen yuyucu', 'spray-bottle', 'purple'],
  ['gigiyen гигиен hygien', 'bottle-tonic-outline', 'purple'],
  ['şəxsi sexsi baxım baxim уход космет personal care beauty cosmetic', 'spa-outline', 'red'],
  ['snack çips cips чипс снек qəlyanaltı', 'cookie-outline', 'orange'],
  ['qeyri-qida non-food непрод', 'food-apple-outline', 'red'],
  ['məişət meiset быт household kitchen mətbəx', 'pot-steam-outline', 'green'],
  ['ev$ ev_məh дом home', 'home-outline', 'orange'],
  ['ərzaq erzaq qida продукт продовол grocery food', 'cart-outline', 'blue'],
  ['ət$ мясо meat toyuq chicken', 'food-drumstick-outline', 'red'],
  ['balıq рыба fish', 'fish', 'blue'],
  ['uşaq детск baby kid', 'baby-face-outline', 'pink'],
  ['siqaret tütün табак сигарет tobacco', 'smoking', 'grey'],
  ['elektr электр electr', 'flash-outline', 'orange'],
];
/**
 * The order of the two replacements matters: the lookahead itself holds a "_", which the first one
 * would otherwise turn into a space. "ev$" finds "ev" but not "every".
 */
const RULES = WORDS.map(([words, icon, tint]) => {
  const parts = words.split(' ').map((word) => word.replace('_', ' ').replace('$', '(?![A-Za-z0-9_])'));
  return { test: new RegExp(parts.join('|')), visual: { icon, tint } };
});
/**
 * The length and order take part in the choice below, so a change here recolours categories that
 * match no rule.
 */
const OTHERS: Tone[] = ['purple', 'blue', 'green', 'orange', 'red', 'teal', 'pink'];

/** The icon and the colour of a category, from its name alone: the same wherever it shows. */
export function categoryVisual(name?: string | null): CategoryVisual {
  // Lower-casing "İ" gives "i" and a combining dot; with the dot removed, "İçki" meets "içki".
  const text = (name ?? '').trim().toLowerCase().replaceAll('\u0307', '');
  const rule = RULES.find(({ test }) => test.test(text));
  if (rule) return rule.visual;
  let hash = 0;
  // Kept to 32 bits at each step. "ab" gives 97 * 31 + 98 = 3105, and 3105 % 7 = 4 is red; an
  // empty name stays at 0, purple.
  for (let i = 0; i < text.length; i++) hash = (Math.imul(hash, 31) + text.charCodeAt(i)) | 0;
  return { icon: 'tag-outline', tint: OTHERS[Math.abs(hash) % OTHERS.length] };
}
