import { useRouter } from 'expo-router';
import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import { Field, FormSection } from '@/ui/form';
import { FormScreen } from '@/ui/formScreen';
import { PageState } from '@/ui/pageState';
import { SelectField } from '@/ui/picker';
import { kit } from '@/ui/styles';
import { useLeave } from '@/ui/useClose';
import { useFresh } from '@/ui/useFresh';
import { useForm } from '@/ui/useRecord';
import { fetchCustomers } from '@/workspaces/customers/customers';
import { useManagesDeposits } from '@/workspaces/distribution/rights';
import { createStore } from '@/workspaces/distribution/stores';

/** There may be 50,000 of them: only what the choice shows is kept. */
const load = () => fetchCustomers((rows) => rows.map(({ id, name, phone }) => ({ id, label: name || phone || '—' })));

/** Capitals by the plain rules, whatever the language: "ticaret" gives TICARET in Azerbaijani, too. */
const storeCode = (text: string) =>
  text
    .toUpperCase()
    .replace(/[^A-Z0-9-]/g, '')
    .slice(0, 32);

const START = { name: '', code: '', customer: null as string | null };

export default function NewStoreScreen() {
  const { t } = useTranslation();
  const router = useRouter();
  const leave = useLeave();
  const manages = useManagesDeposits();
  const customers = useFresh(load, { focus: false });
  const record = useForm(null, (typed: typeof START) => typed, START);
  const { form, set, refuse } = record;
  const { name, code, customer } = form;

  const pick = (id: string | null) => {
    set({ customer: id });
    if (id) createStore.prepare(id);
  };
  const save = () => {
    if (!name.trim()) return refuse(t('cons.store.err_name'));
    if (!customer) return refuse(t('cons.store.err_customer'));
    return record.act(
      'save',
      () => createStore({ name: name.trim(), customer_id: customer, code: code || null }),
      ({ id }) => leave(() => router.replace({ pathname: '/manage/distribution/store/[id]', params: { id } })),
    );
  };
  return (
    <FormScreen saveLabel={t('mobile.dist.create_store')} onSave={save} record={record} disabled={!manages}>
      <FormSection icon="storefront-outline" title={t('cons.store.title')} subtitle={t('mobile.dist.store_sub')}>
        <Field
          label={t('cons.store.name')}
          required
          placeholder={t('cons.store.name_ph')}
          autoCapitalize="sentences"
          value={name}
          onChangeText={(text) => set({ name: text })}
        />
        <Field
          label={t('mobile.locations_form.code')}
          autoCapitalize="characters"
          autoCorrect={false}
          value={code}
          onChangeText={(text) => set({ code: storeCode(text) })}
        />
      </FormSection>
      <FormSection icon="account-outline" title={t('cons.store.customer')} subtitle={t('mobile.dist.customer_sub')}>
        {customers.error && <PageState inline error={customers.error} onRetry={() => customers.reload()} />}
        {customers.data?.length === 0 ? (
          <Text style={kit.muted}>{t('mobile.mgmt.empty_customers')}</Text>
        ) : (
          <SelectField
            title={t('cons.store.customer')}
            captioned
            required
            placeholder={t('mobile.dist.pick_customer')}
            options={customers.data ?? []}
            selectedId={customer ?? undefined}
            onSelect={pick}
          />
        )}
      </FormSection>
    </FormScreen>
  );
}
