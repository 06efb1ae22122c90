import { useRouter } from 'expo-router';
import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import { DateField } from '@/ui/dateField';
import { today } from '@/ui/days';
import { Field, FormSection, ToggleRow } from '@/ui/form';
import { decimal } from '@/ui/format';
import { FormScreen } from '@/ui/formScreen';
import { DigitField, MoneyField } from '@/ui/numberField';
import { isBadMoney, numberOf } from '@/ui/numbers';
import { Pair } from '@/ui/pair';
import { kit } from '@/ui/styles';
import { useClose, useLeave } from '@/ui/useClose';
import { useToday } from '@/ui/useDay';
import { useHeader } from '@/ui/useHeader';
import { useParams } from '@/ui/useParams';
import { useForm } from '@/ui/useRecord';
import { firstMonthly } from '@/workspaces/assets/act/rules';
import { createFaAsset, editFaAsset, type FixedAsset, fetchFaAsset } from '@/workspaces/assets/assets';
import { faErr } from '@/workspaces/assets/errors';
import {
  describedBy,
  type AssetForm as Form,
  formOf,
  NEW_ASSET,
  newAssetOf,
  withCategory,
} from '@/workspaces/assets/intakeRules';
import { FaField } from '@/workspaces/assets/kit';
import { useFaLists } from '@/workspaces/assets/lists';
import { amt, cardPath } from '@/workspaces/assets/texts';

export default function AssetFormScreen() {
  const { id = '' } = useParams();
  return <AssetForm key={id} id={id} />;
}

/** Writes an asset down by hand, or changes what describes one. */
function AssetForm({ id }: { id: string }) {
  const { t } = useTranslation();
  const router = useRouter();
  const leave = useLeave();
  const close = useClose(cardPath(id));
  const asset = useForm(id ? () => fetchFaAsset(id) : null, formOf, NEW_ASSET, { errorText: faErr });
  const { form, set, data } = asset;
  useHeader({ title: t(id ? 'mobile.fa3.edit_asset' : 'mobile.fa3.new_asset_title') });

  const create = () => {
    if (isBadMoney(form.cost, form.salvage)) return asset.refuse(t('mobile.crm2.bad_number'));
    return asset.act(
      'save',
      () => createFaAsset(newAssetOf(form, today())),
      (made) => leave(() => router.replace(cardPath(made.id))),
    );
  };
  const edit = () => asset.act('save', () => editFaAsset(id, describedBy(form)), close);
  const isComplete = !!id || (!!form.category && (numberOf(form.cost) === 0 || !!form.offset));
  return (
    <FormScreen
      saveLabel={t('common.save')}
      onSave={id ? edit : create}
      record={asset}
      disabled={!form.name.trim() || !isComplete}
    >
      <MainData form={form} set={set} asset={data} />
      <Value form={form} set={set} asset={data} />
    </FormScreen>
  );
}

/** `asset`: null for a new one. */
type PartProps = { form: Form; set: (change: Partial<Form>) => void; asset: FixedAsset | null };

function MainData({ form, set, asset }: PartProps) {
  const { t } = useTranslation();
  const { data: lists } = useFaLists();
  const now = useToday();
  return (
    <FormSection
      icon="card-text-outline"
      title={t('mobile.fa3.main_data')}
      subtitle={asset?.asset_no ?? t('mobile.fa3.manual_hint')}
    >
      <Field required label={t('mobile.fa3.name')} value={form.name} onChangeText={(name) => set({ name })} />
      {!asset && (
        <>
          <FaField
            required
            from="categories"
            title={t('mobile.fa3.category')}
            none=""
            value={form.category}
            onChange={(category) => set(withCategory(form, { category }, lists?.categories))}
          />
          <DateField
            sheet
            required
            label={t('mobile.fa3.acquisition_date')}
            value={form.date || now}
            onChange={(date) => set({ date })}
          />
        </>
      )}
      <Field
        label={t('mobile.fa3.serial_no')}
        selectTextOnFocus
        value={form.serial}
        onChangeText={(serial) => set({ serial })}
      />
      <Field
        label={t('mobile.fa3.vin')}
        autoCapitalize="characters"
        value={form.vin}
        onChangeText={(vin) => set({ vin })}
      />
      <Field
        label={t('mobile.fa3.plate_no')}
        autoCapitalize="characters"
        value={form.plate}
        onChangeText={(plate) => set({ plate })}
      />
      <FaField
        from="suppliers"
        title={t('mobile.fa3.supplier')}
        none=""
        own={asset?.supplier}
        value={form.supplier}
        onChange={(supplier) => set({ supplier })}
      />
      {!asset && (
        <>
          <FaField
            from="locations"
            title={t('mobile.fa3.location')}
            none=""
            value={form.location}
            onChange={(location) => set({ location })}
          />
          <FaField
            from="employees"
            title={t('mobile.fa3.responsible')}
            none=""
            value={form.responsible}
            onChange={(responsible) => set({ responsible })}
          />
        </>
      )}
      <Field multiline label={t('mobile.fa3.note')} value={form.note} onChangeText={(note) => set({ note })} />
    </FormSection>
  );
}

function Value({ form, set, asset }: PartProps) {
  const { t } = useTranslation();
  const { data: lists } = useFaLists();
  const category = lists?.categories.find(({ id }) => id === form.category);
  return (
    <FormSection icon="cash-multiple" title={t('mobile.fa3.value_block')}>
      {!asset && (
        <>
          <MoneyField
            required
            label={t('mobile.fa3.cost')}
            helper={t('mobile.fa3.cost_hint')}
            placeholder="0,00"
            value={form.cost}
            onChange={(cost) => set(withCategory(form, { cost }, lists?.categories))}
          />
          <MoneyField
            label={t('mobile.fa3.salvage')}
            helper={category && t('mobile.fa3.salvage_hint', { pct: decimal(numberOf(category.salvage_pct)) })}
            placeholder="0,00"
            value={form.salvage}
            onChange={(salvage) => set({ salvage, typed: { ...form.typed, salvage: true } })}
          />
          <DigitField
            required
            label={t('mobile.fa3.life_months')}
            value={form.life}
            onChange={(life) => set({ life, typed: { ...form.typed, life: true } })}
          />
          <Pair
            bold="value"
            label={t('mobile.fa3.monthly')}
            value={amt(firstMonthly({ cost: numberOf(form.cost), opening_accumulated: 0 }, form.salvage, form.life))}
          />
          <FaField
            from="accounts"
            required={numberOf(form.cost) > 0}
            title={t('mobile.fa3.offset_account')}
            none=""
            value={form.offset}
            onChange={(offset) => set({ offset })}
          />
          <Text style={kit.muted}>{t('mobile.fa3.offset_hint')}</Text>
        </>
      )}
      <FaField
        from="accounts"
        title={t('mobile.fa3.expense_account_override')}
        none={t('mobile.fa3.from_category')}
        own={asset?.expense_account}
        value={form.expense}
        onChange={(expense) => set({ expense })}
      />
      <FaField
        from="cost_centers"
        title={t('mobile.fa3.cost_center')}
        none=""
        own={asset?.cost_center}
        value={form.centre}
        onChange={(centre) => set({ centre })}
      />
      {!asset && (
        <DigitField label={t('mobile.fa3.quantity')} value={form.quantity} onChange={(quantity) => set({ quantity })} />
      )}
      <ToggleRow title={t('mobile.fa3.property_exempt')} value={form.exempt} onChange={(exempt) => set({ exempt })} />
    </FormSection>
  );
}
