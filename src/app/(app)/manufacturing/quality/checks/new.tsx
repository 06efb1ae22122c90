import { useRouter } from 'expo-router';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import { codeText } from '@/i18n/codeText';
import { ChoiceChips, Field, FormSection } from '@/ui/form';
import { joined } from '@/ui/format';
import { FormScreen } from '@/ui/formScreen';
import { ListField } from '@/ui/listField';
import { QtyField } from '@/ui/numberField';
import { isBadQty, sendDec } from '@/ui/numbers';
import { kit } from '@/ui/styles';
import { useLeave } from '@/ui/useClose';
import { useFresh } from '@/ui/useFresh';
import { useParams } from '@/ui/useParams';
import { useForm } from '@/ui/useRecord';
import { ChoiceField } from '@/workspaces/manufacturing/choiceField';
import { mfgErr } from '@/workspaces/manufacturing/errors';
import { findOrder, type OrderChoice, OrderField } from '@/workspaces/manufacturing/orderField';
import { ProductChoice, ProductField } from '@/workspaces/manufacturing/productField';
import { specText } from '@/workspaces/manufacturing/quality/specs';
import { createQualityCheck } from '@/workspaces/manufacturing/qualityChecks';
import { fetchQualityPoints, POINT_TYPES, type PointType } from '@/workspaces/manufacturing/qualityPoints';

type Form = {
  point_id: string | null;
  type: PointType;
  product_id: string | null;
  /** Undefined until somebody has chosen: the one that the address names. */
  order: OrderChoice | null | undefined;
  supplier_id: string | null;
  lot: string;
  qty: string;
  note: string;
};
type Preset = { point_id?: string; product_id?: string; po_id?: string; lot_no?: string };

export default function NewQualityCheck() {
  const preset = useParams<Preset>();
  return <NewCheck key={JSON.stringify(preset)} preset={preset} />;
}

/** Begins an inspection, usually by a quality point. */
function NewCheck({ preset }: { preset: Preset }) {
  const { t } = useTranslation();
  const router = useRouter();
  const leave = useLeave();
  const points = useFresh(async () => (await fetchQualityPoints()).filter(({ active }) => active), {
    focus: false,
    errorText: mfgErr,
  });
  const { po_id } = preset;
  const named = useFresh(po_id ? () => findOrder(po_id) : null, { focus: false }).data;
  const [start] = useState<Form>({
    ...{ point_id: preset.point_id ?? null, type: 'final', product_id: preset.product_id ?? null, order: undefined },
    ...{ supplier_id: null, lot: preset.lot_no ?? '', qty: '', note: '' },
  });
  const record = useForm(null, () => start, start, { errorText: mfgErr });
  const { form, set } = record;
  const point = points.data?.find(({ id }) => id === form.point_id);
  const type = point?.point_type ?? form.type;
  const order = form.order === undefined ? (named ?? (po_id ? { id: po_id, name: null } : null)) : form.order;
  const product = form.product_id ?? point?.product_id ?? order?.product_id ?? null;
  const save = () => {
    if (isBadQty(form.qty)) return record.refuse(t('mobile.crm2.bad_number'));
    const incoming = type === 'incoming';
    return record.act(
      'save',
      () =>
        createQualityCheck({
          point_id: form.point_id,
          point_type: form.point_id ? null : form.type,
          po_id: incoming ? null : (order?.id ?? null),
          product_id: product,
          supplier_id: incoming ? form.supplier_id : null,
          lot_no: form.lot.trim() || null,
          qty: sendDec(form.qty),
          note: form.note.trim() || null,
        }),
      ({ id }) => leave(() => router.replace({ pathname: '/manufacturing/quality/checks/[id]', params: { id } })),
    );
  };
  return (
    <ProductChoice>
      <FormScreen record={record} saveLabel={t('mobile.mfg2.qual.create_check')} onSave={save}>
        <FormSection icon="check-decagram-outline" title={t('mobile.mfg2.qual.new_check_title')}>
          <ListField
            list={points}
            captioned
            icon="clipboard-check-outline"
            title={t('mobile.mfg2.qual.point')}
            placeholder={t('mobile.mfg2.qual.no_point')}
            options={[
              { id: null, label: t('mobile.mfg2.qual.no_point') },
              ...(points.data ?? []).map(({ id, name, point_type }) => ({
                id,
                label: joined(name, codeText('mobile.mfg2.qual.ptype.', point_type)),
              })),
            ]}
            selectedId={form.point_id}
            onSelect={(point_id) => {
              const chosen = points.data?.find(({ id }) => id === point_id);
              set({ point_id, product_id: product ?? chosen?.product_id ?? null });
            }}
          />
          {!point && (
            <ChoiceChips
              label={t('mobile.mfg2.qual.type')}
              options={POINT_TYPES}
              selected={form.type}
              onSelect={(type) => set({ type })}
              labelOf={(type) => t(`mobile.mfg2.qual.ptype.${type}`)}
            />
          )}
          {point && point.specs.length > 0 && (
            <Text style={kit.muted}>
              {`${t('mobile.mfg2.qual.will_measure')}: ${point.specs.map((spec) => specText(spec, [' (', ')'])).join(', ')}`}
            </Text>
          )}
          <ProductField
            title={t('mobile.mfg2.qual.product')}
            none="—"
            value={product}
            onChange={(product_id) => set({ product_id })}
          />
          {type === 'incoming' ? (
            <ChoiceField
              from="suppliers"
              title={t('mobile.mfg2.qual.supplier')}
              none="—"
              value={form.supplier_id}
              onChange={(supplier_id) => set({ supplier_id })}
            />
          ) : (
            <OrderField
              title={t('mobile.mfg2.qual.order')}
              value={order}
              onChange={(chosen) => set({ order: chosen, product_id: product ?? chosen?.product_id ?? null })}
            />
          )}
          <Field
            label={t('mobile.mfg2.qual.lot')}
            selectTextOnFocus
            autoCapitalize="characters"
            autoCorrect={false}
            value={form.lot}
            onChangeText={(lot) => set({ lot })}
          />
          <QtyField label={t('mobile.mfg2.qual.qty')} value={form.qty} onChange={(qty) => set({ qty })} />
          <Field
            multiline
            label={t('mobile.mfg2.qual.note')}
            value={form.note}
            onChangeText={(note) => set({ note })}
          />
        </FormSection>
      </FormScreen>
    </ProductChoice>
  );
}
