import { i18n } from '@/i18n/i18n';
import { uom } from '@/ui/format';

/** The units in which recipes are written. */
const UNITS = {
  pcs: { az: 'əd', ru: 'шт', en: 'pcs' },
  kg: { az: 'kq', ru: 'кг', en: 'kg' },
  g: { az: 'q', ru: 'г', en: 'g' },
  l: { az: 'l', ru: 'л', en: 'l' },
  ml: { az: 'ml', ru: 'мл', en: 'ml' },
  m: { az: 'm', ru: 'м', en: 'm' },
  m2: { az: 'm²', ru: 'м²', en: 'm²' },
  m3: { az: 'm³', ru: 'м³', en: 'm³' },
  box: { az: 'qutu', ru: 'коробка', en: 'box' },
  pkg: { az: 'paket', ru: 'пакет', en: 'pack' },
  bottle: { az: 'şüşə', ru: 'бутылка', en: 'bottle' },
  jar: { az: 'banka', ru: 'банка', en: 'jar' },
  set: { az: 'dəst', ru: 'набор', en: 'set' },
};
type Unit = keyof typeof UNITS;
const CODES = Object.keys(UNITS) as Unit[];

/** How the units of products are written besides. */
const ALIASES: Partial<Record<Unit, string>> = {
  pcs: 'əd ədəd ed pc piece unit шт',
  kg: 'kq кг',
  g: 'q gr г',
  l: 'lt ltr liter litre л',
  ml: 'мл',
  m2: 'm²',
  m3: 'm³',
  box: 'qutu',
  pkg: 'paket pack',
  bottle: 'şüşə',
  jar: 'banka',
  set: 'dəst',
};

/** The code of a unit, however it is written; one that isn't known stays. */
export function unitCode(written: string | null | undefined): string {
  const text = (written ?? '').trim().toLowerCase();
  return CODES.find((code) => code === text || ALIASES[code]?.split(' ').includes(text)) ?? text;
}

export function unitLabel(code: string): string {
  const unit = UNITS[code as Unit];
  return unit?.[(i18n.language ?? '').slice(0, 2) as 'az'] ?? unit?.az ?? code;
}

/** All units, and the one that is chosen should it be another. */
export const unitOptions = (own: string) =>
  [...CODES, ...(own && !(own in UNITS) ? [own] : [])].map((id) => ({ id, label: unitLabel(id) }));

/** The unit as the rest of the app writes it, where it has a name for it. */
export function unitText(code: string | null | undefined): string {
  const name = uom(code);
  return name === code ? unitLabel(code) : name;
}
