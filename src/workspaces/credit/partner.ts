import { keysOf, newKey } from '@/core/mergeRows';
import { today } from '@/ui/days';
import type { CreditPartner, CreditPartnerBody } from './calls';

/** A tariff while it is edited: all of it typed text. */
export type TariffRow = {
  /** Keeps the rows apart on the screen. */
  key: string;
  /** Empty: all categories without a tariff of their own. */
  category_id: string;
  term_months: string;
  pct: string;
  valid_from: string;
};

export type PartnerDraft = {
  name: string;
  kind: CreditPartner['kind'];
  pay_days: string;
  cash_location_id: string | null;
  active: boolean;
  tariffs: TariffRow[];
};

export const newTariff = (): TariffRow => ({
  key: newKey(),
  category_id: '',
  term_months: '12',
  pct: '',
  valid_from: today(),
});

export const newPartner = (): PartnerDraft => ({
  name: '',
  kind: 'bokt',
  pay_days: '3',
  cash_location_id: null,
  active: true,
  tariffs: [newTariff()],
});

const tariffRows = (tariffs: NonNullable<CreditPartner['tariffs']>): TariffRow[] => {
  const keys = keysOf(tariffs, ({ category_id, term_months }) => `${category_id} ${term_months}`);
  return tariffs.map((tariff, i) => ({
    key: keys[i],
    category_id: tariff.category_id ?? '',
    term_months: String(tariff.term_months),
    pct: String(Number(tariff.pct)),
    valid_from: tariff.valid_from,
  }));
};
export const partnerDraft = (partner: CreditPartner): PartnerDraft => ({
  name: partner.name,
  kind: partner.kind,
  pay_days: String(partner.pay_days),
  cash_location_id: partner.cash_location_id ?? null,
  active: partner.active,
  tariffs: tariffRows(partner.tariffs ?? []),
});

export const tariffAsSent = ({ category_id, term_months, pct, valid_from }: TariffRow) => ({
  category_id: category_id || null,
  term_months: Number(term_months),
  pct,
  valid_from,
});
/** What is sent of a draft. A tariff without a term or a percentage is none. */
export const partnerBody = (draft: PartnerDraft): CreditPartnerBody => ({
  ...draft,
  name: draft.name.trim(),
  pay_days: Number(draft.pay_days),
  tariffs: draft.tariffs.filter(({ term_months, pct }) => term_months && pct).map(tariffAsSent),
});

type Bank = { id: string; name: string };
type Paying = Pick<CreditPartner, 'cash_location_id' | 'cash_location_name'>;

/** The accounts to choose from; the one that the partner pays into is among them even when it is no longer in use. */
export function bankOptions(banks: readonly Bank[], partner?: Paying | null) {
  const { cash_location_id: id, cash_location_name: name } = partner ?? {};
  const own = id && name && !banks.some((bank) => bank.id === id) ? [{ id, name }] : [];
  return [...banks, ...own].map((bank) => ({ id: bank.id, label: bank.name }));
}

type Category = { id: string; name: string; parent_id: string | null };

/** "Ərzaq › Çay": a category below the one that it belongs to. */
export function categoryOptions(categories: readonly Category[]) {
  const names = new Map(categories.map(({ id, name }) => [id, name]));
  return categories.map(({ id, name, parent_id }) => {
    const parent = names.get(parent_id ?? '');
    return { id, label: parent ? `${parent} › ${name}` : name };
  });
}
