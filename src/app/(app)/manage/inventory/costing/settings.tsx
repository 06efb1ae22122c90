import { useRouter } from 'expo-router';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import { fetchPostableAccounts } from '@/core/company/ledgerAccounts';
import { hasPerm, useAuthStore } from '@/core/session';
import { Button } from '@/ui/button';
import { ChipSet } from '@/ui/chipSet';
import { FieldLabel, FormSection, ToggleRow } from '@/ui/form';
import { FormScreen } from '@/ui/formScreen';
import { Pair } from '@/ui/pair';
import { SelectField } from '@/ui/picker';
import { kit } from '@/ui/styles';
import { useFresh } from '@/ui/useFresh';
import { useForm } from '@/ui/useRecord';
import { CategoryMethods } from '@/workspaces/costing/categoryMethods';
import {
  type CostingCategory,
  type CostingSettings,
  type CostMethod,
  fetchCostCategories,
  fetchCostSettings,
  saveCostSettings,
  setCategoryMethod,
} from '@/workspaces/costing/costing';
import { costErr } from '@/workspaces/costing/format';
import { Amber, MethodPill } from '@/workspaces/costing/pieces';

const ONCE = { focus: false };
const START = {
  level: 'company',
  negative_cost: 'current',
  negative_autofix: false,
  allow_negative_stock: false,
} as CostingSettings;

export default function CostSettingsScreen() {
  const { t } = useTranslation();
  const router = useRouter();
  const claims = useAuthStore((session) => session.claims);
  const may = hasPerm(claims, 'cost.settings');
  const mayChange = hasPerm(claims, 'cost.method.change');
  const record = useForm(fetchCostSettings, (loaded) => loaded, START, { errorText: costErr });
  const { form, set } = record;
  const list = useFresh(fetchCostCategories, ONCE);
  const categories = list.data ?? [];
  const accounts = useFresh(may ? fetchPostableAccounts : null, ONCE).data ?? [];
  const [saved, setSaved] = useState(false);

  const edit = (change: Partial<CostingSettings>) => {
    if (!may) return;
    set(change);
    setSaved(false);
  };
  const save = () =>
    record.act(
      'save',
      () => saveCostSettings(form),
      (stored) => {
        record.setData(stored);
        record.reset();
        setSaved(true);
      },
    );
  const pickCategory = async (category: CostingCategory, method: CostMethod | null) => {
    await record.act('category', () => setCategoryMethod(category.id, method));
    await list.reload(); // also after a lost answer
  };
  const account = (field: 'variance' | 'revaluation') => ({
    options: [
      { id: null, label: t('mobile.inv2.cost.settings.pick') },
      ...accounts.map(({ id, code, name }) => ({ id, label: `${code} ${name}` })),
    ],
    id: form[`${field}_account_id`] || null,
    text: form[`${field}_account`],
    onSelect: (id: string | null) => edit({ [`${field}_account_id`]: id }),
    may,
  });
  const { default_method, allow_negative_stock, negative_cost } = form;
  return (
    <FormScreen
      saveLabel={saved ? t('mobile.inv2.cost.saved') : t('common.save')}
      onSave={save}
      record={record}
      disabled={!may}
    >
      <FormSection
        icon="calculator-variant-outline"
        title={t('mobile.inv2.cost.settings.default_method')}
        subtitle={t('mobile.inv2.cost.settings.default_hint')}
      >
        <MethodPill m={default_method} />
        <Text style={kit.muted}>{t(`mobile.inv2.cost.m_hint.${default_method}`)}</Text>
        {mayChange && (
          <Button
            look="soft"
            leads
            icon="swap-horizontal"
            label={t('mobile.inv2.cost.settings.change_btn')}
            onPress={() =>
              router.navigate({ pathname: '/manage/inventory/costing/changes/new', params: { scope: 'company' } })
            }
          />
        )}
      </FormSection>

      <FormSection
        icon="layers-outline"
        title={t('mobile.inv2.cost.settings.level')}
        subtitle={t('mobile.inv2.cost.settings.level_locked')}
      >
        <Text style={kit.text}>{t(`mobile.inv2.cost.settings.level_${form.level}`)}</Text>
        <Text style={kit.muted}>
          {`${t('mobile.inv2.cost.settings.level_warehouse')} · ${t('mobile.inv2.cost.settings.soon')}`}
        </Text>
      </FormSection>

      <FormSection icon="minus-circle-outline" title={t('mobile.inv2.cost.settings.negative')}>
        <FieldLabel>{t('mobile.inv2.cost.settings.negative_sale')}</FieldLabel>
        <ChipSet
          options={[false, true]}
          value={allow_negative_stock}
          onChange={(allowed) => edit({ allow_negative_stock: allowed })}
          labelOf={(allowed) => t(`mobile.inv2.cost.settings.neg_${allowed ? 'allow' : 'block'}`)}
        />
        <FieldLabel>{t('mobile.inv2.cost.settings.negative_cost')}</FieldLabel>
        <ChipSet
          options={['last_purchase', 'current'] as const}
          value={negative_cost}
          onChange={(rule) => edit({ negative_cost: rule })}
          labelOf={(rule) => t(`mobile.inv2.cost.settings.neg_${rule}`)}
        />
        <ToggleRow
          title={t('mobile.inv2.cost.settings.autofix')}
          value={form.negative_autofix}
          onChange={(negative_autofix) => edit({ negative_autofix })}
          disabled={!may}
        />
      </FormSection>

      <FormSection
        icon="book-outline"
        title={t('mobile.inv2.cost.settings.accounts')}
        subtitle={t('mobile.inv2.cost.settings.accounts_hint')}
      >
        <Pair stacked none="—" label={t('mobile.inv2.cost.settings.acc_inventory')} value={form.inventory_account} />
        <Pair stacked none="—" label={t('mobile.inv2.cost.settings.acc_cogs')} value={form.cogs_account} />
        <Account title={t('mobile.inv2.cost.settings.acc_variance')} {...account('variance')} />
        <Account title={t('mobile.inv2.cost.settings.acc_reval')} {...account('revaluation')} />
        {form.standard_in_use && !form.variance_account_id && (
          <Amber>{t('mobile.inv2.cost.settings.variance_missing')}</Amber>
        )}
        {!(form.variance_account_id && form.revaluation_account_id) && (
          <Amber>{t('mobile.inv2.cost.settings.accounts_empty')}</Amber>
        )}
      </FormSection>

      <CategoryMethods categories={categories} maySet={may} mayChange={mayChange} onPick={pickCategory} />
    </FormScreen>
  );
}

type AccountProps = {
  title: string;
  options: { id: string | null; label: string }[];
  id: string | null;
  /** The server's name for it, as long as the accounts to choose from are not there. */
  text: string | null;
  onSelect: (id: string | null) => void;
  may: boolean;
};

function Account({ title, options, id, text, onSelect, may }: AccountProps) {
  const { t } = useTranslation();
  if (!may) return <Pair stacked none="—" label={title} value={text} />;
  return (
    <SelectField
      title={title}
      captioned
      options={options}
      selectedId={id}
      onSelect={onSelect}
      placeholder={text || t('mobile.inv2.cost.settings.pick')}
    />
  );
}
