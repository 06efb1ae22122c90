import { useTranslation } from 'react-i18next';
import { DayField } from '@/ui/dayField';
import { Field, FormSection, ToggleRow } from '@/ui/form';
import { FormScreen } from '@/ui/formScreen';
import { DigitField, MoneyField } from '@/ui/numberField';
import { dec, dotted, isBadMoney } from '@/ui/numbers';
import { useClose } from '@/ui/useClose';
import { useToday } from '@/ui/useDay';
import { useParams } from '@/ui/useParams';
import { useForm } from '@/ui/useRecord';
import { partyErr } from '@/workspaces/finance/errors';
import { type Counterparty, fetchCounterparty, type PartyType, saveRequisites } from '@/workspaces/finance/parties';
import { useWritesParties } from '@/workspaces/finance/party/rights';

const EMPTY = { name: '', voen: '', form: '', vat: false, since: '', address: '', limit: '' };
const toForm = (party: Counterparty): typeof EMPTY => ({
  name: party.legal_name ?? '',
  voen: party.voen ?? '',
  form: party.legal_form ?? '',
  vat: party.vat_payer,
  since: party.vat_registered_on ?? '',
  address: party.legal_address ?? '',
  limit: dec(party.credit_limit),
});

export default function RequisitesScreen() {
  const { type, id } = useParams<{ type: PartyType; id: string }>();
  return <Requisites key={`${type} ${id}`} type={type} id={id} />;
}

function Requisites({ type, id }: { type: PartyType; id: string }) {
  const { t } = useTranslation();
  const close = useClose({ pathname: '/manage/finance/counterparties/[type]/[id]', params: { type, id } });
  const writes = useWritesParties();
  const now = useToday();
  const record = useForm(() => fetchCounterparty(type, id), toForm, EMPTY, { errorText: partyErr });
  const { data: party, form, set } = record;

  const save = () => {
    const body = {
      voen: form.voen || null,
      legal_name: form.name,
      legal_form: form.form,
      vat_payer: form.vat,
      vat_registered_on: form.since || null,
      legal_address: form.address,
      credit_limit: dotted(form.limit) || null,
    };
    return record.act('save', () => saveRequisites(type, id, body), close);
  };
  return (
    <FormScreen saveLabel={t('common.save')} onSave={save} record={record} disabled={!writes || isBadMoney(form.limit)}>
      <FormSection icon="card-account-details-outline" title={party?.name} subtitle={t('mobile.fin2.cp.requisites')}>
        <Field label={t('mobile.fin2.cp.legal_name')} value={form.name} onChangeText={(name) => set({ name })} />
        <DigitField
          label={t('mobile.fin2.cp.voen')}
          maxLength={10}
          value={form.voen}
          onChange={(voen) => set({ voen: voen.slice(0, 10) })}
        />
        <Field
          label={t('mobile.fin2.cp.legal_form')}
          placeholder="MMC, ASC, FS"
          value={form.form}
          onChangeText={(text) => set({ form: text })}
        />
        <ToggleRow title={t('mobile.fin2.cp.vat_payer')} value={form.vat} onChange={(vat) => set({ vat })} />
        <DayField
          sheet
          label={t('mobile.fin2.cp.vat_registered_on')}
          value={form.since}
          after="1991-12-31"
          until="2099-12-31"
          opens={now}
          onChange={(since) => set({ since })}
        />
        <Field
          multiline
          label={t('mobile.fin2.cp.legal_address')}
          value={form.address}
          onChangeText={(address) => set({ address })}
        />
        <MoneyField
          label={t('mobile.fin2.cp.credit_limit')}
          placeholder="—"
          value={form.limit}
          onChange={(limit) => set({ limit })}
        />
      </FormSection>
    </FormScreen>
  );
}
