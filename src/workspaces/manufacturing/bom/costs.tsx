import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import { FormSection } from '@/ui/form';
import { decimal, money, NONE, serverQty } from '@/ui/format';
import { Pair } from '@/ui/pair';
import { kit } from '@/ui/styles';
import { colors } from '@/ui/theme';
import type { BomTree } from '../boms';
import { type BomForm, materialCost } from './form';
import type { Products } from './line';
import { unitCode, unitLabel } from './units';

type Props = { form: BomForm; products: Products; tree: BomTree | null; editable: boolean };

/** What the materials cost as they stand on the screen, and the whole as it was saved. */
export function Costs({ form, products, tree, editable }: Props) {
  const { t } = useTranslation();
  const material = products && materialCost(form, products);
  const each = (amount: number | string) => `${decimal(amount, 4)} ₼`;
  return (
    <FormSection icon="cash" title={t('mobile.mfg2.bom.cost_per_unit')}>
      <Pair label={t('mobile.mfg2.pln.bom.cost.material_batch')} value={material ? money(material.batch) : NONE} />
      <Pair
        label={t('mobile.mfg2.pln.bom.cost.material_unit', { uom: unitLabel(form.uom) })}
        value={material ? each(material.unit) : NONE}
      />
      {tree && (
        <>
          <Pair label={t('mobile.mfg2.pln.bom.cost.labor')} value={money(tree.labor_cost)} />
          <Pair label={t('mobile.mfg2.pln.bom.cost.machine')} value={money(tree.machine_cost)} />
          <Pair
            label={t('mobile.mfg2.pln.bom.cost.overhead', { pct: serverQty(tree.overhead_pct) })}
            value={money(tree.overhead_cost)}
          />
          <Pair bold="both" label={t('mobile.mfg2.pln.bom.cost.total_batch')} value={money(tree.total_cost)} />
          <Pair
            label={t('mobile.mfg2.pln.bom.cost.total_unit', { uom: unitLabel(unitCode(tree.uom)) })}
            value={tree.unit_cost === null ? NONE : each(tree.unit_cost)}
            color={colors.primary}
          />
          {editable && <Text style={kit.muted}>{t('mobile.mfg2.pln.bom.cost.saved_note')}</Text>}
        </>
      )}
    </FormSection>
  );
}
