import { useTranslation } from 'react-i18next';
import { codeText } from '@/i18n/codeText';
import { ChipSet } from '@/ui/chipSet';
import { Field, FieldLabel, ToggleRow } from '@/ui/form';
import { fromList } from '@/ui/listRecordForm';
import { useForm } from '@/ui/useRecord';
import { fetchTaxCounterparties, type PartyKind, saveTaxCounterparty, type TaxCounterparty } from '../counterparties';
import { taxErr } from '../errors';
import { FormSheet } from '../formSheet';
import { useTaxLists } from '../lists';

/** Ten digits, or none at all. */
const isVoen = (text: string) => /^(\d{10})?$/.test(text.trim());

const formOf = ({ voen, party_type, vat_payer, related_party }: TaxCounterparty) => ({
  voen: voen ?? '',
  party_type,
  vat_payer,
  related_party,
});

type Props = { kind: PartyKind; party: TaxCounterparty; onClose: () => void; onSaved: () => void };

/** What the tax reports have to know of a vendor or customer. */
export function PartySheet({ kind, party, onClose, onSaved }: Props) {
  const { t } = useTranslation();
  const codes = useTaxLists();
  // The server has no call for a single one; the search for its name keeps the list short.
  const load = () => fromList(fetchTaxCounterparties(kind, party.name.trim(), false), party.id);
  const record = useForm(load, formOf, formOf(party), { errorText: taxErr });
  const { form, set } = record;
  const isBad = !isVoen(form.voen);
  const save = () => {
    const body = { ...form, voen: form.voen.trim() || null };
    return record.act('save', () => saveTaxCounterparty(kind, party.id, body), onSaved);
  };
  return (
    <FormSheet title={party.name} record={record} disabled={isBad} onSave={save} onClose={onClose}>
      <Field
        label="VÖEN"
        value={form.voen}
        onChangeText={(voen) => set({ voen })}
        keyboardType="number-pad"
        maxLength={10}
        fault={isBad ? t('mobile.tax4.voen_bad') : null}
      />
      <FieldLabel>{t('tax.party_type')}</FieldLabel>
      <ChipSet
        options={codes('party_types', form.party_type)}
        value={form.party_type}
        onChange={(party_type) => set({ party_type })}
        labelOf={(type) => codeText('tax.party.', type)}
      />
      <ToggleRow title={t('tax.vat_payer')} value={form.vat_payer} onChange={(vat_payer) => set({ vat_payer })} />
      <ToggleRow
        title={t('tax.related_party')}
        value={form.related_party}
        onChange={(related_party) => set({ related_party })}
      />
    </FormSheet>
  );
}
