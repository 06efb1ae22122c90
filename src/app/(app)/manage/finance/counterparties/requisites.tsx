import { useTranslation } from 'react-i18next';
import { DayField } from '@/ui/dayField';
import { Field, FormSection, ToggleRow } from '@/ui/form';
import { FormScreen } from '@/ui/formScreen';
import { DigitField, MoneyField } from '@/ui/numberField';
import { dec, dotted, isBadMoney } from '@/ui/numbers';
import { PageState } from '@/ui/pageState';
import { useAction } from '@/ui/useAction';
import { useClose } from '@/ui/useClose';
import { useToday } from '@/ui/useDay';
import { useFill } from '@/ui/useFill';
import { useFresh } from '@/ui/useFresh';
import { useParams } from '@/ui/useParams';
import { useStay } from '@/ui/useStay';
import { partyErr } from '@/workspaces/finance/kit';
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
  const {
    data: party,
    error: loadError,
    reload,
  } = useFresh(() => fetchCounterparty(type, id), { errorText: partyErr });
  const { form, set } = useFill(party, toForm, EMPTY);
  const { busy, error, run } = useAction(partyErr);
  const locked = busy !== null;
  useStay(locked);
  if (!party) return <PageState error={loadError} onRetry={reload} />;

  const save = () =>
    run('save', async () => {
      await saveRequisites(type, id, {
        voen: form.voen || null,
        legal_name: form.name,
        legal_form: form.form,
        vat_payer: form.vat,
        vat_registered_on: form.since || null,
        legal_address: form.address,
        credit_limit: dotted(form.limit) || null,
      });
      close();
    });
  return (
    <FormScreen
      saveLabel={t('common.save')}
      onSave={save}
      saving={locked}
      disabled={!writes || isBadMoney(form.limit)}
      error={error}
    >
      <FormSection icon="card-account-details-outline" title={party.name} subtitle={t('mobile.fin2.cp.requisites')}>
        <Field
          label={t('mobile.fin2.cp.legal_name')}
          value={form.name}
          onChangeText={(name) => set({ name })}
          editable={!locked}
        />
        <DigitField
          label={t('mobile.fin2.cp.voen')}
          maxLength={10}
          value={form.voen}
          onChange={(voen) => set({ voen: voen.slice(0, 10) })}
          editable={!locked}
        />
        <Field
          label={t('mobile.fin2.cp.legal_form')}
          placeholder="MMC, ASC, FS"
          value={form.form}
          onChangeText={(text) => set({ form: text })}
          editable={!locked}
        />
        <ToggleRow
          title={t('mobile.fin2.cp.vat_payer')}
          value={form.vat}
          onChange={(vat) => set({ vat })}
          disabled={locked}
        />
        <DayField
          sheet
          label={t('mobile.fin2.cp.vat_registered_on')}
          value={form.since}
          after="1991-12-31"
          until="2099-12-31"
          opens={now}
          onChange={(since) => set({ since })}
          disabled={locked}
        />
        <Field
          multiline
          label={t('mobile.fin2.cp.legal_address')}
          value={form.address}
          onChangeText={(address) => set({ address })}
          editable={!locked}
        />
        <MoneyField
          label={t('mobile.fin2.cp.credit_limit')}
          placeholder="—"
          value={form.limit}
          onChange={(limit) => set({ limit })}
          editable={!locked}
        />
      </FormSection>
    </FormScreen>
  );
}
