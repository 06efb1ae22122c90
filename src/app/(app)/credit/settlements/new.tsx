import { useRouter } from 'expo-router';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import { fetchBanks } from '@/core/company/moneyPlaces';
import { DateField } from '@/ui/dateField';
import { today } from '@/ui/days';
import { Field, FormSection } from '@/ui/form';
import { FormScreen } from '@/ui/formScreen';
import { MoneyField } from '@/ui/numberField';
import { isBadAmount } from '@/ui/numbers';
import { SelectField } from '@/ui/picker';
import { kit } from '@/ui/styles';
import { useLeave } from '@/ui/useClose';
import { useToday } from '@/ui/useDay';
import { useFresh } from '@/ui/useFresh';
import { useParams } from '@/ui/useParams';
import { useRecord } from '@/ui/useRecord';
import {
  createSettlement,
  fetchAllCreditPartners,
  fetchPartnerOpen,
  type PartnerOpenCredit,
} from '@/workspaces/credit/calls';
import { creditErr } from '@/workspaces/credit/errors';
import { OpenSales } from '@/workspaces/credit/openSales';
import { bankOptions } from '@/workspaces/credit/partner';
import { compare, newIn } from '@/workspaces/credit/settlement';

const NOTHING: ReadonlySet<string> = new Set();

export default function NewSettlementScreen() {
  const { partner } = useParams<{ partner?: string }>();
  return <NewSettlement key={partner} given={partner} />;
}

function NewSettlement({ given }: { given?: string }) {
  const { t } = useTranslation();
  const router = useRouter();
  const now = useToday();
  const leave = useLeave();
  const partners = useFresh(fetchAllCreditPartners, { focus: false, errorText: creditErr });
  const { data: banks } = useFresh(fetchBanks, { focus: false });
  const [partner_id, setPartner] = useState(given ?? '');
  const [unticked, setUnticked] = useState(NOTHING);
  const [seen, setSeen] = useState<PartnerOpenCredit[] | null>(null);
  const isMeant = ({ sale_credit_id: id }: PartnerOpenCredit) =>
    !unticked.has(id) && seen?.some((one) => one.sale_credit_id === id);
  const open = useRecord(partner_id ? () => fetchPartnerOpen(partner_id) : null, {
    question: partner_id,
    focus: false,
    errorText: (e, action) => creditErr(e, action, action && 'mobile.common.no_connection'),
    stays: true,
    terms: (rows) => rows.filter(isMeant).map(({ sale_credit_id, expected }) => [sale_credit_id, expected]),
  });
  if (open.data && open.data !== seen) {
    setSeen(open.data);
    // The payment was compared with the sales of before: what has been sold since waits for a tick of its own.
    const added = seen ? newIn(open.data, seen) : [];
    if (added.length > 0) setUnticked(new Set([...unticked, ...added]));
  }
  const [bank, setBank] = useState<string | null>(null);
  const [form, setForm] = useState({ received_amount: '', paid_on: '', note: '' });
  const set = (change: Partial<typeof form>) => setForm({ ...form, ...change });

  const partner = partners.data?.find((one) => one.id === partner_id);
  const cash_location_id = bank ?? partner?.cash_location_id ?? banks?.[0]?.id ?? null;
  const sums = compare(open.data ?? [], unticked, form.received_amount);
  const note = form.note.trim();
  const isTyped = form.received_amount !== '' && !isBadAmount(form.received_amount);
  const ready = sums.ids.length > 0 && cash_location_id && isTyped && (sums.difference === 0 || note !== '');

  const choose = (id: string | null) => {
    if (id === partner_id) return;
    setPartner(id ?? '');
    setUnticked(NOTHING);
    setSeen(null);
    setBank(null);
  };
  const submit = async () => {
    if (!cash_location_id || !partner) return;
    const body = {
      ...form,
      paid_on: form.paid_on || today(),
      partner_id,
      cash_location_id,
      sale_credit_ids: sums.ids,
      note: note || null,
    };
    await open.act(
      'save',
      () => createSettlement({ partner: { id: partner.id, name: partner.name }, body }),
      ({ id }) => leave(() => router.replace({ pathname: '/credit/settlements/[id]', params: { id } })),
    );
  };
  return (
    <FormScreen
      saveLabel={t('mobile.kredit4.st.confirm')}
      onSave={submit}
      record={{ ...open, missing: false }}
      disabled={!ready}
      error={open.refusal ?? partners.error}
    >
      <FormSection
        icon="bank-transfer-in"
        title={t('mobile.kredit4.st.section')}
        subtitle={t('mobile.kredit4.st.section_sub')}
      >
        <SelectField
          captioned
          required
          title={t('mobile.kredit4.pay.partner')}
          icon="bank-outline"
          placeholder={t('mobile.kredit4.pay.pick')}
          options={(partners.data ?? []).map(({ id, name }) => ({ id, label: name }))}
          selectedId={partner_id}
          onSelect={choose}
        />
        <MoneyField
          label={t('mobile.kredit4.st.received')}
          required
          comma="first"
          decimals={2}
          placeholder="0,00"
          value={form.received_amount}
          onChange={(received_amount) => set({ received_amount })}
        />
        <DateField
          label={t('mobile.kredit4.int.date')}
          value={form.paid_on || now}
          onChange={(paid_on) => set({ paid_on })}
        />
        <SelectField
          captioned
          required
          title={t('mobile.kredit4.st.bank')}
          placeholder={t('mobile.kredit4.pay.pick')}
          options={bankOptions(banks ?? [], partner)}
          selectedId={cash_location_id}
          onSelect={setBank}
        />
      </FormSection>
      {partner_id !== '' && (
        <OpenSales
          rows={open.data}
          error={open.error}
          onRetry={() => open.reload()}
          unticked={unticked}
          onTick={setUnticked}
          sums={sums}
        />
      )}
      {partner_id !== '' && sums.difference !== 0 && form.received_amount !== '' && (
        <Field
          label={t('mobile.kredit4.st.note_required')}
          required
          maxLength={500}
          value={form.note}
          onChangeText={(text) => set({ note: text })}
        />
      )}
      <Text style={kit.muted}>{t('mobile.kredit4.st.hint')}</Text>
    </FormScreen>
  );
}
