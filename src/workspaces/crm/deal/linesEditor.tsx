import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import type { Amount } from '@/core/amount';
import { codeText } from '@/i18n/codeText';
import { Bin } from '@/ui/bin';
import { Button } from '@/ui/button';
import { Across, ChoiceChips, Field, FieldLabel } from '@/ui/form';
import { money } from '@/ui/format';
import { DecimalField, MoneyField } from '@/ui/numberField';
import { SelectField } from '@/ui/picker';
import { kit } from '@/ui/styles';
import { colors } from '@/ui/theme';
import { badLineDiscount, badPrice, badQty, blankLine, dealPreview, lineFromPlan } from '../dealLines';
import { CYCLES, type Cycle, PLAN_KINDS, type PricePlan } from '../meta';
import type { DealLine } from '../records';
import { DealTotals } from './totals';

type Props = {
  lines: readonly DealLine[];
  setLines: (lines: DealLine[]) => void;
  /** Of the whole deal, in percent. */
  discount: string;
  plans: readonly PricePlan[];
  readOnly?: boolean;
};

const priced = (amount: Amount, cycle: Cycle) =>
  cycle === 'once' ? money(amount) : `${money(amount)} / ${codeText('crm.deal.per.', cycle)}`;

/** What a deal sells, from the price plans or by hand, with what it will bring. */
export function DealLinesEditor({ lines, setLines, discount, plans, readOnly = false }: Props) {
  const { t } = useTranslation();
  const { mrr, once, fy, amt } = dealPreview(lines, discount);
  const offered = plans.filter((plan) => plan.is_active);
  return (
    <>
      {lines.length === 0 && <Text style={kit.muted}>{t('crm.deal.no_lines')}</Text>}
      {lines.map((line, i) => (
        <Line
          key={i}
          no={i + 1}
          line={line}
          amount={priced(amt(line), line.cycle)}
          readOnly={readOnly}
          set={(change) => setLines(lines.map((one, at) => (at === i ? { ...one, ...change } : one)))}
          onRemove={() => setLines(lines.filter((_, at) => at !== i))}
        />
      ))}
      {!readOnly && offered.length > 0 && (
        <SelectField
          title={t('crm.deal.from_plan')}
          placeholder={`${t('crm.deal.from_plan')}…`}
          options={offered.map(({ id, name, price, cycle }) => ({ id, label: `${name} · ${priced(price, cycle)}` }))}
          onSelect={(id) => {
            const plan = offered.find((one) => one.id === id);
            if (plan) setLines([...lines, lineFromPlan(plan)]);
          }}
        />
      )}
      {!readOnly && (
        <Button
          look="line"
          icon="plus"
          label={t('crm.deal.custom')}
          onPress={() => setLines([...lines, blankLine()])}
        />
      )}
      <DealTotals month={mrr} once={once} year={fy} />
    </>
  );
}

type LineProps = {
  no: number;
  line: DealLine;
  amount: string;
  readOnly: boolean;
  set: (change: Partial<DealLine>) => void;
  onRemove: () => void;
};

function Line({ no, line, amount, readOnly, set, onRemove }: LineProps) {
  const { t } = useTranslation();
  const editable = !readOnly;
  return (
    <View style={s.line}>
      <View style={kit.row}>
        <Text style={kit.title}>{`#${no}`}</Text>
        <Text style={[kit.amount, kit.fill, s.amount]}>{amount}</Text>
        {editable && <Bin name={t('common.delete')} onPress={onRemove} />}
      </View>
      <Field
        required
        label={t('crm.deal.l_name')}
        value={line.name}
        onChangeText={(name) => set({ name })}
        maxLength={200}
        editable={editable}
      />
      <FieldLabel>{t('crm.deal.l_kind')}</FieldLabel>
      <ChoiceChips
        options={PLAN_KINDS}
        selected={line.kind}
        onSelect={(kind) => set({ kind })}
        labelOf={(kind) => codeText('crm.deal.kind.', kind)}
        disabled={readOnly}
      />
      <FieldLabel>{t('crm.deal.l_cycle')}</FieldLabel>
      <ChoiceChips
        options={CYCLES}
        selected={line.cycle}
        onSelect={(cycle) => set({ cycle })}
        labelOf={(cycle) => codeText('crm.deal.cycle.', cycle)}
        disabled={readOnly}
      />
      <Across>
        <DecimalField
          label={t('crm.deal.l_qty')}
          value={line.qty}
          onChange={(qty) => set({ qty })}
          isBad={badQty}
          maxLength={10}
          editable={editable}
        />
        <Field
          label={t('crm.deal.l_unit')}
          value={line.unit ?? ''}
          onChangeText={(unit) => set({ unit: unit || null })}
          maxLength={30}
          editable={editable}
        />
      </Across>
      <Across>
        <MoneyField
          label={t('crm.deal.l_price')}
          value={line.unit_price}
          onChange={(unit_price) => set({ unit_price })}
          isBad={badPrice}
          maxLength={14}
          editable={editable}
        />
        <DecimalField
          label={t('crm.deal.l_disc')}
          value={line.discount_pct}
          onChange={(discount_pct) => set({ discount_pct })}
          isBad={badLineDiscount}
          maxLength={6}
          editable={editable}
        />
      </Across>
    </View>
  );
}

const s = StyleSheet.create({
  line: { gap: 10, padding: 12, borderWidth: 1, borderColor: colors.border, borderRadius: 14 },
  amount: { textAlign: 'right' },
});
