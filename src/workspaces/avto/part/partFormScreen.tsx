import { type Href, useRouter } from 'expo-router';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { codeText } from '@/i18n/codeText';
import { Across, Field, FormSection } from '@/ui/form';
import { NONE, uom } from '@/ui/format';
import { FormScreen } from '@/ui/formScreen';
import { ListField } from '@/ui/listField';
import { QtyField } from '@/ui/numberField';
import { useClose, useLeave } from '@/ui/useClose';
import { useFresh } from '@/ui/useFresh';
import { useForm } from '@/ui/useRecord';
import { fetchSuppliers } from '@/workspaces/purchasing/suppliers';
import { PriceField } from '../numbers';
import { fetchPart, PART_UNITS, type PartKind, savePart } from '../parts';
import { avtoPartsErr } from '../partsErrors';
import { Choice } from '../sale/choice';
import { NewFitment, NewNumbers, StoredFitment, StoredNumbers } from './belongings';
import {
  isCar,
  isMaxBelowMin,
  isUnreadable,
  NEW_PART,
  NO_FIT,
  NO_NUMBER,
  type PartForm,
  partForm,
  partOfForm,
} from './partForm';

const KINDS: readonly PartKind[] = ['oem', 'aftermarket', 'used'];

/** A part: a new one, or the one with this id. An empty id is that of a broken link, and names none. */
export function PartFormScreen({ id }: { id?: string }) {
  const { t } = useTranslation();
  const isNew = id === undefined;
  const router = useRouter();
  const leave = useLeave();
  const cardOf = (part: string): Href => `/avto/parts/${encodeURIComponent(part)}`;
  const close = useClose(cardOf(id ?? ''));
  const record = useForm(isNew ? null : () => fetchPart(id), partForm, NEW_PART, { errorText: avtoPartsErr });
  const { form, set } = record;
  const [number, setNumber] = useState(NO_NUMBER);
  const [fit, setFit] = useState(NO_FIT);
  const whole = isNew ? form : { ...form, numbers: [number], fitment: [fit].filter(isCar) };
  const save = async () => {
    if (isUnreadable(form)) return record.refuse(t('mobile.crm2.bad_number'));
    if (isMaxBelowMin(form)) return record.refuse(t('avto.err_max_below_min'));
    if (whole.fitment.some((one) => isCar(one) && !one.make.trim())) return record.refuse(t('partsA.make_required'));
    await record.act(
      'save',
      () => savePart(id, partOfForm(whole)),
      (part) => (isNew ? leave(() => router.replace(cardOf(part.id))) : close()),
    );
  };
  const units = PART_UNITS.some((unit) => unit === form.unit) ? PART_UNITS : [...PART_UNITS, form.unit];
  const price = (name: 'cost' | 'retail' | 'service' | 'wholesale', label: string) => (
    <PriceField label={label} value={form[name]} onChange={(text) => set({ [name]: text } as Partial<PartForm>)} />
  );
  return (
    <FormScreen record={record} saveLabel={t('avto.save')} onSave={save} disabled={!form.name.trim()}>
      <FormSection icon="cog-outline" title={t('partsA.part')}>
        <Field required label={t('partsA.name')} value={form.name} onChangeText={(name) => set({ name })} />
        <Field label={t('partsA.part_brand')} value={form.brand} onChangeText={(brand) => set({ brand })} />
        <Choice
          label={t('partsA.kind')}
          options={KINDS}
          value={form.kind}
          onChange={(kind) => kind && set({ kind })}
          labelOf={(kind) => t(`partsA.k_${kind}`)}
        />
        <Choice
          label={t('partsA.unit')}
          options={units}
          value={form.unit}
          onChange={(unit) => unit && set({ unit })}
          labelOf={(unit) => codeText('partsA.u_', unit, uom(unit))}
        />
        <Field
          label={t('partsA.barcode')}
          selectTextOnFocus
          autoCapitalize="none"
          autoCorrect={false}
          value={form.barcode}
          onChangeText={(barcode) => set({ barcode })}
        />
        <SupplierField value={form.supplier} own={record.data?.preferred_supplier} set={set} />
      </FormSection>
      <FormSection icon="cash-multiple" title={t('partsA.prices')}>
        {isNew && price('cost', t('partsA.cost'))}
        {price('retail', t('partsA.retail'))}
        {price('service', t('partsA.service_price_ph'))}
        {price('wholesale', t('partsA.wholesale_ph'))}
        <Across>
          <QtyField label={t('partsA.min')} value={form.min} onChange={(min) => set({ min })} />
          <QtyField label={t('partsA.max')} value={form.max} onChange={(max) => set({ max })} />
        </Across>
        {!isNew && <Field multiline label={t('avto.note')} value={form.note} onChangeText={(note) => set({ note })} />}
      </FormSection>
      {isNew && (
        <>
          <NewNumbers rows={form.numbers} onChange={(numbers) => set({ numbers })} />
          <NewFitment rows={form.fitment} onChange={(fitment) => set({ fitment })} />
        </>
      )}
      {record.data && (
        <>
          <StoredNumbers part={record.data} record={record} row={number} onChange={setNumber} />
          <StoredFitment part={record.data} record={record} row={fit} onChange={setFit} />
        </>
      )}
    </FormScreen>
  );
}

type SupplierProps = {
  value: string | null;
  /** The part's own, which shows until the list has come. */
  own?: { id: string; name?: string } | null;
  set: (change: Partial<PartForm>) => void;
};

function SupplierField({ value, own, set }: SupplierProps) {
  const { t } = useTranslation();
  const list = useFresh(fetchSuppliers, { focus: false, errorText: avtoPartsErr });
  const known = list.data?.filter((one) => one.status !== 'inactive') ?? (own ? [own] : []);
  return (
    <ListField
      captioned
      title={t('partsA.supplier')}
      list={list}
      options={[{ id: null, label: NONE }, ...known.map(({ id, name }) => ({ id, label: name ?? NONE }))]}
      selectedId={value}
      placeholder={NONE}
      onSelect={(supplier) => set({ supplier })}
    />
  );
}
