import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import { Field, FormSection, ToggleRow } from '@/ui/form';
import { joined } from '@/ui/format';
import { FormScreen } from '@/ui/formScreen';
import { DecimalField, DigitField } from '@/ui/numberField';
import { kit } from '@/ui/styles';
import { useClose } from '@/ui/useClose';
import { useHeader } from '@/ui/useHeader';
import { useParams } from '@/ui/useParams';
import { useForm } from '@/ui/useRecord';
import { faErr } from '@/workspaces/assets/errors';
import { FaField } from '@/workspaces/assets/kit';
import { useFaLists } from '@/workspaces/assets/lists';
import { fetchFaCategory, saveFaCategory } from '@/workspaces/assets/settings';
import {
  ACCOUNT_NAMES,
  type AccountName,
  categoryOf,
  formOf,
  isBadCategory,
  isComplete,
  NEW_CATEGORY,
  REQUIRED,
  usualAccounts,
} from '@/workspaces/assets/setup/category';
import { Choice } from '@/workspaces/assets/setup/choice';
import { FA, methodText } from '@/workspaces/assets/texts';

export default function CategoryScreen() {
  const { id } = useParams();
  return <Category key={id} id={id} />;
}

/** By which rules the assets of a kind are depreciated, and to which accounts that goes. */
function Category({ id }: { id?: string }) {
  const { t } = useTranslation();
  const close = useClose(`${FA}/settings`);
  const lists = useFaLists();
  const record = useForm(id ? () => fetchFaCategory(id) : null, formOf, NEW_CATEGORY, { errorText: faErr });
  const { form, set } = record;
  useHeader({ title: id ? joined(t('mobile.fa3.category'), form.code) : t('mobile.fa3.new_category') });

  const accounts = { ...usualAccounts(lists.data?.accounts), ...form.accounts };
  const choose = (name: AccountName, account: string) =>
    set({
      // Without a cost account the form of a new category begins anew with the usual ones.
      accounts: !id && name === 'cost' && !account ? {} : { ...form.accounts, [name]: account },
    });
  const save = () => {
    if (isBadCategory(form)) return record.refuse(t('mobile.crm2.bad_number'));
    return record.act('save', () => saveFaCategory(id, categoryOf(form, accounts)), close);
  };
  return (
    <FormScreen saveLabel={t('common.save')} onSave={save} record={record} disabled={!isComplete(form, accounts)}>
      <FormSection title={t('mobile.fa3.main_data')}>
        <Field
          required
          label={t('mobile.fa3.code')}
          value={form.code}
          onChangeText={(code) => set({ code })}
          autoCapitalize="characters"
          autoCorrect={false}
        />
        <ToggleRow title={t('mobile.fa3.active')} value={form.active} onChange={(active) => set({ active })} />
        <Field
          required
          label={`${t('mobile.fa3.name')} (AZ)`}
          value={form.name}
          onChangeText={(name) => set({ name })}
        />
        <Field
          label={`${t('mobile.fa3.name')} (EN)`}
          value={form.name_en}
          onChangeText={(name_en) => set({ name_en })}
        />
        <Field
          label={`${t('mobile.fa3.name')} (RU)`}
          value={form.name_ru}
          onChangeText={(name_ru) => set({ name_ru })}
        />
        <FaField
          from="tax_groups"
          title={t('mobile.fa3.tax_group')}
          none={t('mobile.fa3.none')}
          value={form.tax_group}
          onChange={(tax_group) => set({ tax_group })}
        />
        <Choice
          title={t('mobile.fa3.method_col')}
          options={['straight_line', 'declining']}
          labelOf={methodText}
          value={form.method}
          onChange={(method) => set({ method })}
        />
        {form.method === 'declining' && (
          <DecimalField
            label={t('mobile.fa3.declining_factor')}
            placeholder="2"
            value={form.factor}
            onChange={(factor) => set({ factor })}
          />
        )}
        <DigitField required label={t('mobile.fa3.life_months')} value={form.life} onChange={(life) => set({ life })} />
        <DecimalField
          label={t('mobile.fa3.salvage_pct')}
          placeholder="0"
          value={form.salvage}
          onChange={(salvage) => set({ salvage })}
        />
      </FormSection>
      <FormSection title={t('mobile.fa3.accounts')}>
        {ACCOUNT_NAMES.map((name) => (
          <FaField
            key={name}
            from="accounts"
            title={t(`mobile.fa3.acc.${name}`)}
            required={REQUIRED.includes(name)}
            none=""
            value={accounts[name]}
            onChange={(account) => choose(name, account)}
          />
        ))}
        <Text style={kit.muted}>{t('mobile.fa3.accounts_hint')}</Text>
      </FormSection>
    </FormScreen>
  );
}
