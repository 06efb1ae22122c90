import { useRouter } from 'expo-router';
import { useTranslation } from 'react-i18next';
import { businessToday } from '@/ui/days';
import { leadsToEarlier } from '@/ui/earlier';
import { FormSection } from '@/ui/form';
import { FormScreen } from '@/ui/formScreen';
import { useShared } from '@/ui/sharedAnswer';
import { useAskBack } from '@/ui/useAskBack';
import { useLeave } from '@/ui/useClose';
import { useForm } from '@/ui/useRecord';
import { linesInvalid } from '@/workspaces/crm/dealLines';
import { dealsMeta } from '@/workspaces/crm/setup';
import { CustomerSearch, type PickedCustomer } from '@/workspaces/customers/customerSearch';
import { HeadForm } from '@/workspaces/subs/contract/headForm';
import { ContractLinesEditor } from '@/workspaces/subs/contract/linesEditor';
import { createContract, type SubsLine } from '@/workspaces/subs/contracts';
import { subsErr } from '@/workspaces/subs/errors';
import { asSent, headFields, headInvalid, NEW_HEAD } from '@/workspaces/subs/terms';

const START = { ...NEW_HEAD, customer: null as PickedCustomer | null, lines: [] as SubsLine[] };

export default function SubsNewContract() {
  const { t } = useTranslation();
  const router = useRouter();
  const leave = useLeave();
  const plans = useShared(dealsMeta).data?.plans ?? [];
  const record = useForm(null, () => START, START, { errorText: subsErr });
  const { form, set } = record;
  const { customer, lines } = form;
  useAskBack(() => lines.length > 0);
  const open = (id: string) => leave(() => router.replace({ pathname: '/subs/contracts/[id]', params: { id } }));
  const save = async () => {
    if (!customer) return;
    await record.act(
      'save',
      () =>
        createContract({
          customer_id: customer.id,
          start_date: form.start_date || businessToday(),
          ...headFields(form),
          lines: lines.map(asSent),
        }).catch(leadsToEarlier(open)),
      ({ id }) => open(id),
    );
  };
  return (
    <FormScreen
      record={record}
      saveLabel={t('mobile.subs4.save')}
      onSave={save}
      disabled={!customer || headInvalid(form) || linesInvalid(lines)}
    >
      <FormSection icon="file-sign" title={t('mobile.subs4.new')}>
        <CustomerSearch
          required
          label={t('mobile.subs4.customer')}
          value={customer}
          onPick={(picked) => set({ customer: picked })}
        />
        <HeadForm head={form} set={set} started={false} />
      </FormSection>
      <FormSection icon="format-list-bulleted" title={t('mobile.subs4.lines')}>
        <ContractLinesEditor
          lines={lines}
          setLines={(lines) => set({ lines })}
          discount={form.discount_pct}
          plans={plans}
        />
      </FormSection>
    </FormScreen>
  );
}
