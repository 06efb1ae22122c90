import { useTranslation } from 'react-i18next';
import { Text, View } from 'react-native';

import { codeText } from '@/i18n/codeText';
import { Across, ChoiceChips, Field, FormSection, ToggleRow } from '@/ui/form';
import { joined, NONE, serverQty } from '@/ui/format';
import { Notice } from '@/ui/notice';
import { DecimalField, QtyField } from '@/ui/numberField';
import { Pair } from '@/ui/pair';
import { Panel } from '@/ui/panel';
import { Pill } from '@/ui/rows';
import { kit } from '@/ui/styles';
import { toneOf } from '@/ui/theme';
import { BOM_TYPES, type Bom } from '../boms';
import { ProductField } from '../productField';
import { BOM_TONE, bomStatusText } from '../texts';
import type { BomForm } from './form';
import { type Products, UnitField } from './line';
import { unitCode, unitLabel } from './units';

const typeText = (type: string) => codeText('mobile.mfg2.bomtype.', type);

/** The state of a recipe, and that it can't be changed any more. */
export function BomState({ bom, locked }: { bom: Bom; locked: boolean }) {
  const { t } = useTranslation();
  const status = bomStatusText(bom.status);
  return (
    <>
      <View style={kit.wrap}>
        <Pill label={status} tone={toneOf(BOM_TONE, bom.status)} />
        {bom.is_default && <Pill label={t('mobile.mfg2.bom.default')} tone="purple" />}
      </View>
      {locked && (
        <Notice
          tone="orange"
          icon="lock-outline"
          text={`${t('mobile.mfg2.pln.bom.lock.title', { status })} ${t('mobile.mfg2.pln.bom.lock.text')}`}
        />
      )}
    </>
  );
}

type FieldsProps = {
  form: BomForm;
  set: (change: Partial<BomForm>) => void;
  /** The saved recipe. */
  bom: Bom | null;
  products: Products;
};

export function HeadFields({ form, set, bom, products }: FieldsProps) {
  const { t } = useTranslation();
  const choose = (product_id: string | null) => {
    const unit = products?.get(product_id ?? '')?.unit;
    set({ product_id, ...(!bom && unit && { uom: unitCode(unit) || 'pcs' }) });
  };
  return (
    <FormSection icon="file-tree-outline" title={t('mobile.mfg2.bom.one')}>
      <ProductField
        required
        title={t('mobile.mfg2.m1.bom.product')}
        value={form.product_id}
        own={form.product_id === bom?.product_id ? bom?.product_name : null}
        onChange={choose}
      />
      <Field
        required
        label={t('mobile.mfg2.m1.bom.name')}
        placeholder={t('mobile.mfg2.m1.bom.name_ph')}
        value={form.name}
        onChangeText={(name) => set({ name })}
      />
      <Field
        label={t('mobile.mfg2.bom.category')}
        placeholder={t('mobile.mfg2.m1.bom.category_ph')}
        value={form.category}
        onChangeText={(category) => set({ category })}
      />
      <ChoiceChips
        label={t('mobile.mfg2.bom.type')}
        options={BOM_TYPES}
        selected={form.bom_type}
        onSelect={(bom_type) => set({ bom_type })}
        labelOf={typeText}
      />
      <Across>
        <QtyField
          label={t('mobile.mfg2.bom.output_qty')}
          value={form.output_qty}
          onChange={(output_qty) => set({ output_qty })}
        />
        <UnitField value={form.uom} onChange={(uom) => set({ uom })} />
      </Across>
      <DecimalField
        label={t('mobile.mfg2.bom.scrap_pct')}
        value={form.expected_scrap_pct}
        onChange={(expected_scrap_pct) => set({ expected_scrap_pct })}
      />
      <ToggleRow
        title={t('mobile.mfg2.m1.bom.set_default')}
        value={form.is_default}
        onChange={(is_default) => set({ is_default })}
      />
      <Field label={t('mobile.mfg2.w3.notes')} value={form.notes} onChangeText={(notes) => set({ notes })} multiline />
    </FormSection>
  );
}

export function HeadFacts({ bom }: { bom: Bom }) {
  const { t } = useTranslation();
  return (
    <Panel title={bom.product_name || NONE}>
      <Text style={kit.muted}>{joined(bom.name, `v${bom.version}`)}</Text>
      <Pair label={t('mobile.mfg2.bom.type')} value={typeText(bom.bom_type)} />
      <Pair
        label={t('mobile.mfg2.bom.output_qty')}
        value={`${serverQty(bom.output_qty)} ${unitLabel(unitCode(bom.uom))}`}
      />
      <Pair label={t('mobile.mfg2.bom.scrap_pct')} value={`${serverQty(bom.expected_scrap_pct)} %`} />
      <Pair label={t('mobile.mfg2.bom.category')} value={bom.category} none="hide" />
      {bom.notes && <Text style={kit.muted}>{bom.notes}</Text>}
    </Panel>
  );
}
