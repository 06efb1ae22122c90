import { useRouter } from 'expo-router';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import { Field, FormSection } from '@/ui/form';
import { FormScreen } from '@/ui/formScreen';
import { PageState } from '@/ui/pageState';
import { SelectField } from '@/ui/picker';
import { kit } from '@/ui/styles';
import { useAction } from '@/ui/useAction';
import { useLeave } from '@/ui/useClose';
import { useFresh } from '@/ui/useFresh';
import { useStay } from '@/ui/useStay';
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

export default function NewStoreScreen() {
  const { t } = useTranslation();
  const router = useRouter();
  const leave = useLeave();
  const manages = useManagesDeposits();
  const customers = useFresh(load, { focus: false });
  const [name, setName] = useState('');
  const [code, setCode] = useState('');
  const [customer, setCustomer] = useState<string | null>(null);
  const { busy, error, setError, run } = useAction();
  const locked = busy !== null;
  useStay(locked);

  const pick = (id: string | null) => {
    setCustomer(id);
    if (id) createStore.prepare(id);
  };
  const save = () => {
    if (!name.trim()) return setError(t('cons.store.err_name'));
    if (!customer) return setError(t('cons.store.err_customer'));
    return run('save', async () => {
      const { id } = await createStore({ name: name.trim(), customer_id: customer, code: code || null });
      leave(() => router.replace({ pathname: '/manage/distribution/store/[id]', params: { id } }));
    });
  };
  return (
    <FormScreen
      saveLabel={t('mobile.dist.create_store')}
      onSave={save}
      saving={locked}
      disabled={!manages}
      error={error}
    >
      <FormSection icon="storefront-outline" title={t('cons.store.title')} subtitle={t('mobile.dist.store_sub')}>
        <Field
          label={t('cons.store.name')}
          required
          placeholder={t('cons.store.name_ph')}
          autoCapitalize="sentences"
          value={name}
          onChangeText={setName}
          editable={!locked}
        />
        <Field
          label={t('mobile.locations_form.code')}
          autoCapitalize="characters"
          autoCorrect={false}
          value={code}
          onChangeText={(text) => setCode(storeCode(text))}
          editable={!locked}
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
            disabled={locked}
          />
        )}
      </FormSection>
    </FormScreen>
  );
}
