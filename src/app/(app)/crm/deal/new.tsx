import { useRouter } from 'expo-router';
import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import { DateField } from '@/ui/dateField';
import { leadsToEarlier } from '@/ui/earlier';
import { Field, FormSection } from '@/ui/form';
import { FormScreen } from '@/ui/formScreen';
import { DecimalField } from '@/ui/numberField';
import { dotted } from '@/ui/numbers';
import { useShared } from '@/ui/sharedAnswer';
import { kit } from '@/ui/styles';
import { Tap } from '@/ui/tap';
import { useAskBack } from '@/ui/useAskBack';
import { useLeave } from '@/ui/useClose';
import { useFresh } from '@/ui/useFresh';
import { useParams } from '@/ui/useParams';
import { useForm } from '@/ui/useRecord';
import { DealLinesEditor } from '@/workspaces/crm/deal/linesEditor';
import { asSent, badPct, linesInvalid } from '@/workspaces/crm/dealLines';
import { createDeal } from '@/workspaces/crm/deals';
import { crmErr } from '@/workspaces/crm/errors';
import { fetchLead } from '@/workspaces/crm/leads';
import type { DealLine } from '@/workspaces/crm/records';
import { dealsMeta } from '@/workspaces/crm/setup';
import { CustomerSearch, type PickedCustomer } from '@/workspaces/customers/customerSearch';

const START = {
  title: '',
  /** Undefined until somebody touches it: it is the lead's then. */
  customer: undefined as PickedCustomer | null | undefined,
  expected_close: '',
  discount: '0',
  lines: [] as DealLine[],
  note: '',
};

export default function CrmNewDeal() {
  const { lead } = useParams();
  return <NewDeal key={lead} leadId={lead ?? null} />;
}

/** A deal with a customer, or with the lead that it comes from. */
function NewDeal({ leadId }: { leadId: string | null }) {
  const { t } = useTranslation();
  const router = useRouter();
  const leave = useLeave();
  const meta = useShared(dealsMeta);
  const { data: lead, error } = useFresh(leadId ? () => fetchLead(leadId) : null, { focus: false, errorText: crmErr });
  const record = useForm(null, () => START, START, { errorText: crmErr });
  const { form, set } = record;
  useAskBack(() => form.lines.length > 0);
  const leads = lead?.customer ? { id: lead.customer.id, name: lead.customer.name ?? '' } : null;
  const customer = form.customer === undefined ? leads : form.customer;
  const party = lead ? lead.company || lead.name : '';
  const open = (id: string) => leave(() => router.replace({ pathname: '/crm/deal/[id]', params: { id } }));
  const save = () =>
    record.act(
      'save',
      () =>
        createDeal({
          title: form.title.trim() || null,
          lead_id: leadId,
          customer_id: customer?.id ?? null,
          expected_close: form.expected_close || null,
          discount_pct: dotted(form.discount) || '0',
          note: form.note.trim() || null,
          lines: form.lines.map(asSent),
        }).catch(leadsToEarlier(open)),
      ({ id }) => open(id),
    );
  return (
    <FormScreen
      record={record}
      error={record.refusal ?? error}
      saveLabel={t('crm.save')}
      onSave={save}
      disabled={!(leadId || customer) || linesInvalid(form.lines) || badPct(form.discount)}
    >
      <FormSection icon="handshake-outline" title={t('crm.deal.new')}>
        {lead && (
          <Tap role="link" onPress={() => router.navigate({ pathname: '/crm/lead/[id]', params: { id: lead.id } })}>
            <Text style={kit.link}>{`${t('crm.deal.lead')}: ${lead.doc_no} · ${party}`}</Text>
          </Tap>
        )}
        <Field
          label={t('crm.deal.title_f')}
          value={form.title}
          onChangeText={(title) => set({ title })}
          placeholder={party}
          maxLength={200}
        />
        <CustomerSearch
          label={t('crm.deal.customer')}
          required={!leadId}
          value={customer}
          onPick={(picked) => set({ customer: picked })}
        />
        <DateField
          label={t('crm.deal.expected_close')}
          value={form.expected_close}
          onChange={(expected_close) => set({ expected_close })}
          clearable
        />
        <DecimalField
          label={t('crm.deal.discount')}
          value={form.discount}
          onChange={(discount) => set({ discount })}
          fault={badPct(form.discount) ? t('mobile.crm2.bad_pct') : null}
          maxLength={6}
        />
      </FormSection>
      <FormSection icon="format-list-bulleted" title={t('crm.deal.lines')}>
        <DealLinesEditor
          lines={form.lines}
          setLines={(lines) => set({ lines })}
          discount={form.discount}
          plans={meta.data?.plans ?? []}
        />
      </FormSection>
      <FormSection icon="note-text-outline" title={t('crm.deal.note')}>
        <Field
          accessibilityLabel={t('crm.deal.note')}
          value={form.note}
          onChangeText={(note) => set({ note })}
          maxLength={4000}
          multiline
        />
      </FormSection>
    </FormScreen>
  );
}
