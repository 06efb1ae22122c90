// What the script engine of an Android phone does not have, and Node and browsers do. The tests take it away, so that
// nothing works there that would end the app on a phone.
module.exports = function takeAway() {
  const lacking = [
    [Array.prototype, ['toSorted', 'toReversed', 'toSpliced', 'with']],
    [Array, ['fromAsync']],
    [Object, ['groupBy']],
    [Map, ['groupBy']],
    [RegExp, ['escape']],
    [Uint8Array, ['fromBase64', 'fromHex']],
    [Uint8Array.prototype, ['toBase64', 'toHex', 'setFromBase64', 'setFromHex']],
  ];
  for (const [owner, names] of lacking) for (const name of names) delete owner[name];
  const { DateTimeFormat, NumberFormat, Collator, getCanonicalLocales } = Intl;
  for (const name of Object.getOwnPropertyNames(Intl)) delete Intl[name];
  Object.assign(Intl, { DateTimeFormat, NumberFormat, Collator, getCanonicalLocales });
};
