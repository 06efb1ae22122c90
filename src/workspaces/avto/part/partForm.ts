import { dec, dotted, isBadQty, num } from '@/ui/numbers';
import { orNull } from '@/ui/orNull';
import { isBadPrice } from '../numbers';
import type { AvtoPart, NewPart, NumberKind, PartFitment, PartKind, PartNumber } from '../parts';

export type NumberForm = { number: string; kind: NumberKind; brand: string };
export type FitForm = { make: string; model: string; from: string; to: string; engine: string };
export const NO_NUMBER: NumberForm = { number: '', kind: 'cross', brand: '' };
export const NO_FIT: FitForm = { make: '', model: '', from: '', to: '', engine: '' };

export const NEW_PART = {
  name: '',
  brand: '',
  kind: 'aftermarket' as PartKind,
  unit: 'pcs',
  barcode: '',
  supplier: null as string | null,
  cost: '',
  retail: '',
  service: '',
  wholesale: '',
  min: '',
  max: '',
  note: '',
  /** Of a new part alone: those of a stored one are saved one by one. */
  numbers: [
    { ...NO_NUMBER, kind: 'manufacturer' },
    { ...NO_NUMBER, kind: 'oem' },
  ] as readonly NumberForm[],
  fitment: [] as readonly FitForm[],
};
export type PartForm = typeof NEW_PART;

export const partForm = (part: AvtoPart): PartForm => ({
  ...NEW_PART,
  name: part.name,
  brand: part.part_brand ?? '',
  kind: part.part_kind ?? 'aftermarket',
  unit: part.unit,
  barcode: part.barcode ?? '',
  supplier: part.preferred_supplier?.id ?? null,
  retail: dec(part.prices.retail),
  service: dec(part.service_price),
  wholesale: dec(part.wholesale_price),
  min: dec(part.min_qty),
  max: dec(part.max_qty),
  note: part.note ?? '',
});

export const isUnreadable = ({ cost, retail, service, wholesale, min, max }: PartForm) =>
  isBadPrice(cost, retail, service, wholesale) || [min, max].some(isBadQty);
/** False when one of the two is open. */
export const isMaxBelowMin = ({ min, max }: PartForm) => num(max) < num(min);

/** More than a make, which stays there from the car before. */
export const isCar = ({ model, from, to, engine }: FitForm) => [model, from, to, engine].some((text) => text.trim());

const figure = (text: string) => dotted(text) || null;

export const numberOfForm = ({ number, kind, brand }: NumberForm): Omit<PartNumber, 'id'> => ({
  number: number.trim(),
  kind,
  brand: orNull(brand),
});
const year = (text: string) => (text ? Number(text) : null);
export const fitmentOfForm = ({ make, model, from, to, engine }: FitForm): Omit<PartFitment, 'id'> => ({
  make: make.trim(),
  model: orNull(model),
  year_from: year(from),
  year_to: year(to),
  engine: orNull(engine),
});

export const partOfForm = (form: PartForm): NewPart => ({
  name: form.name.trim(),
  part_brand: orNull(form.brand),
  part_kind: form.kind,
  unit: form.unit,
  barcode: orNull(form.barcode),
  sale_price: figure(form.retail) ?? '0',
  service_price: figure(form.service),
  wholesale_price: figure(form.wholesale),
  min_qty: figure(form.min),
  max_qty: figure(form.max),
  preferred_supplier_id: form.supplier,
  note: orNull(form.note),
  cost_price: figure(form.cost) ?? '0',
  numbers: form.numbers.filter(({ number }) => number.trim()).map(numberOfForm),
  fitment: form.fitment.filter(({ make }) => make.trim()).map(fitmentOfForm),
});
