import type { Amount } from '@/core/amount';
import { codeText } from '@/i18n/codeText';
import { amountOf, numberOf, roundMoney, sendDec } from '@/ui/numbers';
import type { FixedAsset, NewAsset } from './assets';
import type { OpeningPreview } from './intake';
import type { FaLists } from './lists';

// ---------------------------------------------------------------- an asset written down by hand

export const NEW_ASSET = {
  name: '',
  category: '',
  cost: '',
  salvage: '',
  life: '',
  /** What the user has typed himself; the category gives the rest. */
  typed: { salvage: false, life: false },
  date: '',
  offset: '',
  serial: '',
  vin: '',
  plate: '',
  location: '',
  responsible: '',
  supplier: '',
  expense: '',
  centre: '',
  note: '',
  quantity: '1',
  exempt: false,
};
export type AssetForm = typeof NEW_ASSET;

export const formOf = (asset: FixedAsset): AssetForm => ({
  ...NEW_ASSET,
  name: asset.name,
  serial: asset.serial_no ?? '',
  vin: asset.vin ?? '',
  plate: asset.plate_no ?? '',
  supplier: asset.supplier_id ?? '',
  expense: (asset.expense_account_overridden && asset.expense_account_id) || '',
  centre: asset.cost_center_id ?? '',
  note: asset.note ?? '',
  exempt: asset.property_tax_exempt,
});

/** A change, with the life and the salvage value that the category gives as long as nobody types his own. */
export function withCategory(
  form: AssetForm,
  change: Partial<AssetForm>,
  categories: FaLists['categories'] = [],
): Partial<AssetForm> {
  const { category: id, cost, typed } = { ...form, ...change };
  const category = categories.find((one) => one.id === id);
  if (!category) return change;
  const share = roundMoney((amountOf(cost) * numberOf(category.salvage_pct)) / 100);
  return {
    ...change,
    ...(!typed.life && { life: String(category.useful_life_months) }),
    ...(!typed.salvage && { salvage: share.toFixed(2) }),
  };
}

/** What can be changed later, too. */
export const describedBy = (form: AssetForm) => ({
  name: form.name.trim(),
  serial_no: form.serial.trim() || null,
  vin: form.vin.trim() || null,
  plate_no: form.plate.trim() || null,
  supplier_id: form.supplier || null,
  expense_account_id: form.expense || null,
  cost_center_id: form.centre || null,
  note: form.note.trim() || null,
  property_tax_exempt: form.exempt,
});
export const newAssetOf = (form: AssetForm, today: string): NewAsset => ({
  ...describedBy(form),
  category_id: form.category,
  cost: sendDec(form.cost) ?? '0',
  salvage: sendDec(form.salvage),
  useful_life_months: form.life ? Number(form.life) : null,
  acquisition_date: form.date || today,
  offset_account_id: form.offset || null,
  location_id: form.location || null,
  responsible_employee_id: form.responsible || null,
  quantity: Number(form.quantity) || 1,
});

// ---------------------------------------------------------------- goods that become assets

/** How many of the goods can be taken: whole units that are there. */
export const canTake = (qty: string, onHand: Amount) => Number(qty) >= 1 && Number(qty) <= numberOf(onHand);

// ---------------------------------------------------------------- assets from a workbook

/** What is wrong in each row of the file, by its number. */
export function faultsByRow(errors: OpeningPreview['errors']): Map<number, string> {
  const faults = new Map<number, string>();
  for (const { row, field, code } of errors) {
    const what = codeText('mobile.fa3.ierr.', code);
    const text = field ? `${codeText('mobile.fa3.col.', field)}: ${what}` : what;
    faults.set(row, faults.has(row) ? `${faults.get(row)}; ${text}` : text);
  }
  return faults;
}
