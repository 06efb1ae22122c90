import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import { hasPerm, useAuthStore } from '@/core/session';
import { ErrorLine } from '@/ui/errorLine';
import { ChoiceChips, FormSection } from '@/ui/form';
import { joined } from '@/ui/format';
import { FormScreen } from '@/ui/formScreen';
import { kit } from '@/ui/styles';
import { useClose } from '@/ui/useClose';
import { useParams } from '@/ui/useParams';
import { useForm } from '@/ui/useRecord';
import { crmErr } from '@/workspaces/crm/errors';
import { DuplicatesPanel } from '@/workspaces/crm/lead/duplicates';
import { convertLead, fetchLead } from '@/workspaces/crm/leads';
import { CustomerSearch, type PickedCustomer } from '@/workspaces/customers/customerSearch';

const MODES = ['new', 'existing'] as const;

export default function CrmConvertLead() {
  const { id } = useParams<{ id: string }>();
  return <ConvertForm key={id} id={id} />;
}

/** Makes a customer of a lead, or links it with one that is there. */
function ConvertForm({ id }: { id: string }) {
  const { t } = useTranslation();
  const close = useClose({ pathname: '/crm/lead/[id]', params: { id } });
  const mayCreate = useAuthStore(({ claims }) => hasPerm(claims, 'customers.write'));
  const start = { mode: MODES[mayCreate ? 0 : 1], customer: null as PickedCustomer | null };
  const record = useForm(
    () => fetchLead(id),
    () => start,
    start,
    {
      errorText: crmErr,
      terms: ({ company, name, phone, voen, customer, merged_into_id, duplicates }) => [
        ...[company, name, phone, voen, customer, merged_into_id],
        new Set(duplicates.customers.map(({ id }) => id)),
      ],
    },
  );
  const { data: lead, form, set } = record;
  const { mode, customer } = form;
  const isNew = mode === 'new';
  const isMerged = !!lead?.merged_into_id;
  const alike = lead && !lead.customer ? lead.duplicates.customers : [];
  const convert = () => record.act('convert', () => convertLead(id, isNew ? null : (customer?.id ?? null)), close);
  return (
    <FormScreen
      record={record}
      saveLabel={t('crm.convert_do')}
      onSave={convert}
      disabled={!lead || !!lead.customer || isMerged || (isNew ? !mayCreate : !customer)}
    >
      {isMerged && <ErrorLine text={t('crm.errors.lead_merged')} />}
      {isNew && alike.length > 0 && <DuplicatesPanel of={{ leads: [], customers: alike }} />}
      <FormSection icon="account-convert-outline" title={t('crm.convert_title')} subtitle={t('crm.convert_hint')}>
        {lead?.customer && <Text style={kit.text}>{t('crm.converted', { name: lead.customer.name })}</Text>}
        <ChoiceChips
          options={mayCreate ? MODES : MODES.slice(1)}
          selected={mode}
          onSelect={(mode) => set({ mode })}
          labelOf={(mode) => t(`crm.convert_${mode}`)}
        />
        {lead && isNew && <Text style={kit.text}>{joined(lead.company, lead.name, lead.phone, lead.voen)}</Text>}
        {lead && !isNew && (
          <CustomerSearch
            required
            label={t('crm.deal.customer')}
            initialQuery={lead.company || lead.name}
            value={customer}
            onPick={(customer) => set({ customer })}
          />
        )}
        {!mayCreate && <Text style={kit.muted}>{t('crm.convert_colleague')}</Text>}
      </FormSection>
    </FormScreen>
  );
}
