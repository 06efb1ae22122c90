import { useTranslation } from 'react-i18next';
import { DateField } from '@/ui/dateField';
import { Field, FormSection } from '@/ui/form';
import { joined } from '@/ui/format';
import { FormScreen } from '@/ui/formScreen';
import { DecimalField, DigitField } from '@/ui/numberField';
import { SelectField, withOwn } from '@/ui/picker';
import { useShared } from '@/ui/sharedAnswer';
import { useClose } from '@/ui/useClose';
import { useParams } from '@/ui/useParams';
import { useForm } from '@/ui/useRecord';
import { badProbability, dealFields, dealForm, EMPTY_DEAL, hasNewFacts } from '@/workspaces/crm/deal/editForm';
import { badPct } from '@/workspaces/crm/dealLines';
import { isClosed, isLost, lockText } from '@/workspaces/crm/dealStates';
import { fetchDeal, setDealOwner, updateDeal } from '@/workspaces/crm/deals';
import { crmErr } from '@/workspaces/crm/errors';
import { crmMeta } from '@/workspaces/crm/setup';
import { CustomerSearch } from '@/workspaces/customers/customerSearch';

export default function CrmEditDeal() {
  const { id } = useParams<{ id: string }>();
  return <EditDeal key={id} id={id} />;
}

/** The facts of a deal. Once it is won or lost, some of them stay as they are. */
function EditDeal({ id }: { id: string }) {
  const { t } = useTranslation();
  const close = useClose({ pathname: '/crm/deal/[id]', params: { id } });
  const meta = useShared(crmMeta).data;
  const record = useForm(() => fetchDeal(id), dealForm, EMPTY_DEAL, { errorText: crmErr });
  const { data: deal, form, set } = record;
  const [lost, closed] = [!deal || isLost(deal), !deal || isClosed(deal)];
  const locked = deal && lockText(deal);
  const newFacts = !!deal && hasNewFacts(form, deal);
  const newOwner = !!deal && !!meta?.can_assign && form.owner !== (deal.owner_id ?? null);
  const save = () =>
    record.act(
      'save',
      async () => {
        if (newFacts) await updateDeal(id, dealFields(form));
        if (newOwner) await setDealOwner(id, form.owner);
      },
      close,
    );
  const pctFault = (isBad: boolean) => (isBad ? t('mobile.crm2.bad_pct') : null);
  return (
    <FormScreen
      record={record}
      saveLabel={t('crm.save')}
      onSave={save}
      disabled={
        (!(newFacts || newOwner) && !record.refusal) ||
        !form.title.trim() ||
        badProbability(form.probability) ||
        badPct(form.discount)
      }
    >
      <FormSection
        icon="handshake-outline"
        title={joined(deal?.doc_no, deal?.title)}
        subtitle={locked ? t(locked) : undefined}
      >
        <Field
          required
          label={t('crm.deal.title_f')}
          value={form.title}
          onChangeText={(title) => set({ title })}
          maxLength={200}
          editable={!lost}
        />
        <DateField
          label={t('crm.deal.expected_close')}
          value={form.expected_close}
          onChange={(expected_close) => set({ expected_close })}
          clearable
          disabled={lost}
        />
        <DigitField
          label={t('crm.deal.probability')}
          value={form.probability}
          onChange={(probability) => set({ probability })}
          fault={pctFault(badProbability(form.probability))}
          maxLength={3}
          editable={!closed}
        />
        <DecimalField
          label={t('crm.deal.discount')}
          value={form.discount}
          onChange={(discount) => set({ discount })}
          fault={pctFault(badPct(form.discount))}
          maxLength={6}
          editable={!closed}
        />
        <CustomerSearch
          label={t('crm.deal.customer')}
          value={form.customer}
          onPick={(customer) => set({ customer })}
          disabled={closed}
        />
        <Field
          label={t('crm.deal.note')}
          value={form.note}
          onChangeText={(note) => set({ note })}
          maxLength={4000}
          multiline
        />
      </FormSection>
      {meta?.can_assign && (
        <FormSection icon="account-outline" title={t('crm.owner')}>
          <SelectField
            captioned
            title={t('crm.owner')}
            options={[
              { id: null, label: t('crm.no_owner') },
              ...withOwn(
                meta.users.map(({ id, name }) => ({ id, label: name })),
                deal?.owner_id,
                deal?.owner_name,
              ),
            ]}
            selectedId={form.owner}
            onSelect={(owner) => set({ owner })}
          />
        </FormSection>
      )}
    </FormScreen>
  );
}
