import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import type { PickProduct } from '@/core/catalog';
import { Bin } from '@/ui/bin';
import { Across, ChoiceChips, ToggleRow } from '@/ui/form';
import { decimal, joined, NONE } from '@/ui/format';
import { InnerRow } from '@/ui/innerRow';
import { DecimalField, DigitField, QtyField } from '@/ui/numberField';
import { isBadCost, numberOf } from '@/ui/numbers';
import { SelectField, withOwn } from '@/ui/picker';
import { kit } from '@/ui/styles';
import { COMPONENT_TYPES, type ComponentType, ISSUE_METHODS } from '../boms';
import { ProductField } from '../productField';
import { componentTypeText } from '../texts';
import { type LineForm, ownCost, seqOf } from './form';
import { unitCode, unitLabel, unitOptions } from './units';

export type Products = ReadonlyMap<string, PickProduct> | undefined;
/** An operation that can be chosen, by its number. */
export type OperationOption = { id: string; label: string };

type Props = {
  line: LineForm;
  no: number;
  products: Products;
  operations: readonly OperationOption[];
  onChange: (key: string, change: Partial<LineForm>) => void;
  /** Missing for the only one. */
  onRemove?: (key: string) => void;
};

/** A component of a recipe as it is edited. */
export function LineFields({ line, no, products, operations, onChange, onRemove }: Props) {
  const { t } = useTranslation();
  const set = (change: Partial<LineForm>) => onChange(line.key, change);
  const number = (name: 'qty' | 'wastage_pct' | 'unit_cost') => ({
    value: line[name],
    onChange: (text: string) => set({ [name]: text }),
  });
  const cost = ownCost(line, products);
  return (
    <View style={s.line}>
      <View style={kit.row}>
        <Text style={[kit.strong, kit.fill]}>{`${no}. ${t('mobile.mfg2.m1.bom.component')}`}</Text>
        {onRemove && <Bin name={t('common.delete')} onPress={() => onRemove(line.key)} />}
      </View>
      <ProductField
        title={t('mobile.mfg2.m1.bom.component')}
        captioned={false}
        value={line.component_product_id}
        own={line.component_name}
        none={t('mobile.mfg2.m1.bom.flat_line')}
        onChange={(component_product_id) => {
          const unit = unitCode(products?.get(component_product_id ?? '')?.unit) || line.uom;
          set({ component_product_id, component_name: null, uom: unit });
        }}
      />
      <SelectField
        captioned
        title={t('mobile.mfg2.m1.bom.ctype')}
        options={COMPONENT_TYPES.map((id) => ({ id, label: componentTypeText(id) }))}
        selectedId={line.component_type}
        onSelect={(type) => set({ component_type: type as ComponentType })}
      />
      <Across>
        <QtyField label={t('mobile.mfg2.m1.bom.qty')} {...number('qty')} />
        <UnitField value={line.uom} onChange={(uom) => set({ uom })} />
      </Across>
      <Across>
        <DecimalField label={`${t('mobile.mfg2.bom.wastage')}, %`} {...number('wastage_pct')} />
        <DecimalField
          isBad={isBadCost}
          label={t('mobile.mfg2.m1.bom.unit_cost')}
          placeholder={cost === 0 ? '0' : decimal(cost, 4)}
          {...number('unit_cost')}
        />
      </Across>
      <ToggleRow
        title={t('mobile.mfg2.m1.bom.incl')}
        value={line.cost_included}
        onChange={(cost_included) => set({ cost_included })}
      />
      <ToggleRow
        title={t('mobile.mfg2.bom.optional')}
        value={line.is_optional}
        onChange={(is_optional) => set({ is_optional })}
      />
      {line.component_product_id && (
        <>
          <ProductField
            title={t('mobile.mfg2.pln.bom.line.substitute')}
            none={t('mobile.mfg2.pln.bom.line.no_substitute')}
            value={line.substitute_product_id}
            onChange={(substitute_product_id) => set({ substitute_product_id })}
          />
          <ChoiceChips
            label={t('mobile.mfg2.pln.bom.line.issue_method')}
            options={ISSUE_METHODS}
            selected={line.issue_method}
            onSelect={(issue_method) => set({ issue_method })}
            labelOf={(method) => t(`mobile.mfg2.pln.bom.issue.${method}`)}
          />
          <OperationField
            value={line.operation_seq}
            operations={operations}
            onChange={(operation_seq) => set({ operation_seq })}
          />
        </>
      )}
    </View>
  );
}

/** The unit of a recipe or of a component. */
export function UnitField({ value, onChange }: { value: string; onChange: (code: string) => void }) {
  const { t } = useTranslation();
  return (
    <SelectField
      captioned
      title={t('mobile.mfg2.m1.bom.uom')}
      options={unitOptions(value)}
      selectedId={value}
      onSelect={(code) => onChange(code ?? value)}
    />
  );
}

type OperationProps = Pick<Props, 'operations'> & { value: number | null; onChange: (seq: number | null) => void };

/** The operation that needs the component: one of the routing's, or any number as long as there is no routing. */
function OperationField({ value, operations, onChange }: OperationProps) {
  const { t } = useTranslation();
  const title = t('mobile.mfg2.pln.bom.line.operation');
  const own = value === null ? null : String(value);
  if (operations.length === 0) {
    return (
      <DigitField
        label={title}
        placeholder={t('mobile.mfg2.pln.bom.line.op_seq_ph')}
        selectTextOnFocus
        value={own ?? ''}
        onChange={(text) => onChange(seqOf(text))}
      />
    );
  }
  return (
    <SelectField
      captioned
      title={title}
      options={[{ id: null, label: t('mobile.mfg2.pln.bom.line.op_any') }, ...withOwn(operations, own, own)]}
      selectedId={own}
      onSelect={(seq) => onChange(seq === null ? null : Number(seq))}
    />
  );
}

/** The same for somebody who may only read it, or of a recipe that is locked. */
export function LineFacts({ line, products, first }: Pick<Props, 'line' | 'products'> & { first: boolean }) {
  const { t } = useTranslation();
  const nameOf = (id: string | null) => products?.get(id ?? '')?.name_az;
  const type = componentTypeText(line.component_type);
  return (
    <InnerRow
      first={first}
      title={nameOf(line.component_product_id) ?? line.component_name ?? type}
      subLines={6}
      sub={joined(
        type,
        `${line.qty} ${unitLabel(line.uom)}`,
        numberOf(line.wastage_pct) > 0 && `${t('mobile.mfg2.bom.wastage')} ${line.wastage_pct} %`,
        line.unit_cost && `${decimal(line.unit_cost, 4)} ₼`,
        line.is_optional && t('mobile.mfg2.bom.optional'),
        !line.cost_included && t('mobile.mfg2.bom.not_in_cost'),
        line.issue_method === 'backflush' && t('mobile.mfg2.pln.bom.issue.backflush'),
        line.operation_seq !== null && `${t('mobile.mfg2.pln.bom.line.operation')} ${line.operation_seq}`,
        line.substitute_product_id !== null &&
          `${t('mobile.mfg2.pln.bom.line.substitute')}: ${nameOf(line.substitute_product_id) ?? NONE}`,
      )}
    />
  );
}

const s = StyleSheet.create({
  line: { gap: 10, paddingVertical: 14 },
});
