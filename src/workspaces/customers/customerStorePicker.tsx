/*
 * Shows fields for a customer's name, number and store that share one selection and one lookup
 * sheet. Pressing a field sets `kind`, which opens the sheet for it; the row picked there is
 * turned into a complete new selection and goes to the parent through `onChange`. The parent holds
 * the selection, and only `kind` lives here. Customer and store are replaced together, so a store
 * does not stay beside a customer who lacks it.
 */
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { FieldBox } from '@/ui/fieldBox';
import type { CustomerLookupRow, LookupScope, StoreLookupRow } from './lookup';
import { type LookupKind, LookupSheet } from './lookupSheet';

/** A customer, and one of the consignment stores. */
export type CustomerStoreSelection = {
  customer: { id: string; no?: string | null; name: string } | null;
  store: { id: string; name: string } | null;
};
/**
 * Clearing either customer field gives this too, so the store goes along with the customer.
 */
export const EMPTY_SELECTION: CustomerStoreSelection = { customer: null, store: null };

/** The store chosen before stays when it is one of the customer's. */
export const withCustomer = (
  { store }: CustomerStoreSelection,
  { customer_id, customer_no, name, stores }: CustomerLookupRow,
): CustomerStoreSelection => ({
  customer: { id: customer_id, no: customer_no, name },
  store: stores?.some((one) => one.store_id === store?.id) ? store : null,
});

/**
 * A store row names its customer, so one pick fills both halves. An empty name gives way to the
 * number, then to a dash.
 */
export const ofStore = (row: StoreLookupRow): CustomerStoreSelection => ({
  customer: { id: row.customer_id, no: row.customer_no, name: row.customer_name || row.customer_no || '—' },
  store: { id: row.store_id, name: row.store_name },
});

type Props = {
  value: CustomerStoreSelection;
  onChange: (selection: CustomerStoreSelection) => void;
  scope?: LookupScope;
  /** Leaves the store field alone. */
  hideCustomer?: boolean;
};

/** The fields by which a report or a list is narrowed to one customer and one of its stores. */
export function CustomerStorePicker({ value, onChange, scope, hideCustomer }: Props) {
  const { t } = useTranslation();
  const [kind, setKind] = useState<LookupKind | null>(null);
  const { customer, store } = value;
  const pick = (selection: CustomerStoreSelection) => {
    setKind(null);
    onChange(selection);
  };
  // An undefined `text` means that nothing is chosen, which is why a customer without a number
  // passes '—' to the number field.
  const field = (of: LookupKind, label: string, text: string | undefined, cleared: CustomerStoreSelection) => (
    <FieldBox
      name={label}
      label={label}
      text={text}
      placeholder={t('monthend.pick_all')}
      onPress={() => setKind(of)}
      onClear={() => onChange(cleared)}
      clearName={t('monthend.pick_clear')}
    />
  );
  // Drops the store but keeps the customer, for the store's own cross and for its row that stands
  // for all.
  const noStore = { customer, store: null };
  return (
    <>
      {!hideCustomer && (
        <>
          {field('name', t('monthend.f_customer_name'), customer?.name, EMPTY_SELECTION)}
          {field('number', t('monthend.f_customer_no'), customer ? customer.no || '—' : undefined, EMPTY_SELECTION)}
        </>
      )}
      {field('store', t('monthend.f_shop'), store?.name, noStore)}
      <LookupSheet
        kind={kind}
        customerId={customer?.id}
        scope={scope}
        onClose={() => setKind(null)}
        onAll={() => pick(kind === 'store' ? noStore : EMPTY_SELECTION)}
        onCustomer={(row) => pick(withCustomer(value, row))}
        onStore={(row) => pick(ofStore(row))}
      />
    </>
  );
}
