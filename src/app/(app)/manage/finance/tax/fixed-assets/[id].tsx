import { useTranslation } from 'react-i18next';
import { codeText } from '@/i18n/codeText';
import { ChipSet } from '@/ui/chipSet';
import { DateField } from '@/ui/dateField';
import { Field, FieldLabel, FormSection, ToggleRow } from '@/ui/form';
import { MoneyField } from '@/ui/numberField';
import { dec, dotted, isBadMoney } from '@/ui/numbers';
import { SelectField } from '@/ui/picker';
import { TypedDateField } from '@/ui/typedDateField';
import { useClose } from '@/ui/useClose';
import { useToday } from '@/ui/useDay';
import { useParams } from '@/ui/useParams';
import { useForm } from '@/ui/useRecord';
import { deleteTaxAsset, fetchTaxAsset, saveTaxAsset, type TaxAsset } from '@/workspaces/tax/assets';
import { taxErr } from '@/workspaces/tax/errors';
import { useTaxLists } from '@/workspaces/tax/lists';
import { useYear } from '@/workspaces/tax/periodPage';
import { yearOf } from '@/workspaces/tax/periods';
import { PlaceField } from '@/workspaces/tax/placeField';
import { RegisterForm } from '@/workspaces/tax/registerForm';

const toForm = (asset: TaxAsset) => ({
  name: asset.name,
  inventory: asset.inventory_no ?? '',
  group: asset.depr_group,
  place: asset.location_id,
  year: asset.year,
  /** Null while what is typed is no day. */
  acquired: asset.acquisition_date as string | null,
  cost: dec(asset.acquisition_value),
  start: dec(asset.value_start_year),
  end: dec(asset.value_end_year),
  exempt: asset.exempt,
  disposed: asset.disposed_at ?? '',
  note: asset.note ?? '',
});
const startOf = (year: number): ReturnType<typeof toForm> => ({
  name: '',
  inventory: '',
  group: 'depr.buildings',
  place: null,
  year,
  acquired: `${year}-01-01`,
  cost: '',
  start: '',
  end: '',
  exempt: false,
  disposed: '',
  note: '',
});

/** The next year, this one and the three before it, with the asset's own: the latest first. */
const yearsWith = (own: number, now: number) =>
  [...new Set([own, now + 1, now, now - 1, now - 2, now - 3])].sort((a, b) => b - a);

export default function AssetScreen() {
  const { id } = useParams();
  return <Asset key={id} id={id === 'new' ? undefined : id} />;
}

function Asset({ id }: { id?: string }) {
  const { t } = useTranslation();
  const [year] = useYear();
  const now = useToday();
  const codes = useTaxLists();
  const close = useClose('/manage/finance/tax/fixed-assets');
  const asset = useForm(id ? () => fetchTaxAsset(id) : null, toForm, startOf(year), { errorText: taxErr });
  const { data, form, set } = asset;

  const save = () => {
    const { name, inventory, acquired, cost, start, end, disposed, note } = form;
    if (!acquired) return asset.refuse(t('mobile.pur2.bad_date'));
    if (isBadMoney(cost, start, end)) return asset.refuse(t('mobile.crm2.bad_number'));
    const body = {
      name: name.trim(),
      inventory_no: inventory.trim() || null,
      depr_group: form.group,
      location_id: form.place,
      year: form.year,
      acquisition_date: acquired,
      acquisition_value: dotted(cost) || '0',
      value_start_year: dotted(start) || '0',
      value_end_year: dotted(end) || '0',
      exempt: form.exempt,
      disposed_at: disposed || null,
      note: note.trim() || null,
    };
    return asset.act('save', () => saveTaxAsset(id, body), close);
  };
  const amount = (label: string, field: 'cost' | 'start' | 'end') => (
    <MoneyField label={label} value={form[field]} onChange={(text) => set({ [field]: text })} />
  );
  return (
    <RegisterForm
      record={asset}
      title={t('tax.new_asset')}
      onSave={save}
      onDelete={({ id }) => asset.act('delete', () => deleteTaxAsset(id), close)}
    >
      <FormSection icon="office-building-outline" title={t('tax.asset')}>
        <Field required label={t('tax.name')} value={form.name} onChangeText={(name) => set({ name })} />
        <Field label={t('tax.inventory_no')} value={form.inventory} onChangeText={(inventory) => set({ inventory })} />
        <SelectField
          captioned
          title={t('tax.depr_group')}
          options={codes('depr_groups', form.group).map((code) => ({ id: code, label: codeText('tax.depr.', code) }))}
          selectedId={form.group}
          onSelect={(group) => group && set({ group })}
        />
        <PlaceField value={form.place} onChange={(place) => set({ place })} />
        <FieldLabel>{t('tax.report_year')}</FieldLabel>
        <ChipSet
          options={yearsWith(data?.year ?? year, yearOf(now))}
          value={form.year}
          onChange={(chosen) => set({ year: chosen })}
        />
      </FormSection>
      <FormSection icon="cash" title={t('mobile.tax4.values')}>
        <TypedDateField
          required
          label={t('tax.acquired')}
          value={form.acquired}
          onChange={(acquired) => set({ acquired })}
          invalidText={t('mobile.pur2.bad_date')}
        />
        {amount(t('tax.acq_value'), 'cost')}
        <DateField
          sheet
          clearable
          label={t('tax.disposed_at')}
          value={form.disposed}
          onChange={(disposed) => set({ disposed })}
        />
        {amount(t('tax.value_start'), 'start')}
        {amount(t('tax.value_end'), 'end')}
        <ToggleRow title={t('tax.exempt_property')} value={form.exempt} onChange={(exempt) => set({ exempt })} />
      </FormSection>
      <FormSection>
        <Field multiline label={t('tax.note')} value={form.note} onChangeText={(note) => set({ note })} />
      </FormSection>
    </RegisterForm>
  );
}
