import { i18n } from './i18n';

/**
 * The React compiler keeps amounts, units and texts by the values they are made of. In another language they are made anew:
 * each component then forgets what it has kept, and nothing else. It has to be there before the first screen.
 */
const compiled = require('react/compiler-runtime');
const { c: keep } = compiled;
const EMPTY = Symbol.for('react.memo_cache_sentinel');
compiled.c = (size: number) => {
  const kept = keep(size + 1);
  if (kept[size] !== i18n.language) kept.fill(EMPTY)[size] = i18n.language;
  return kept;
};
