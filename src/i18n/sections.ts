/** The texts of a language by section. A section is read when one of its texts is first asked for. */
export function sections<T extends Record<string, () => unknown>>(readers: T) {
  const texts = {};
  for (const [name, get] of Object.entries(readers)) Object.defineProperty(texts, name, { get, enumerable: true });
  return texts as { [Name in keyof T]: ReturnType<T[Name]> };
}
