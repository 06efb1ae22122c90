import type { ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import type { Amount } from '@/core/amount';
import { codeText } from '@/i18n/codeText';
import { Bin } from '@/ui/bin';
import { Button } from '@/ui/button';
import { Across, ChoiceChips, Field } from '@/ui/form';
import { DecimalField, MoneyField } from '@/ui/numberField';
import { SelectField } from '@/ui/picker';
import { kit } from '@/ui/styles';
import { colors } from '@/ui/theme';
import { badLineDiscount, badPrice, badQty } from './dealLines';
import { CYCLES, type Cycle, PLAN_KINDS, type PricePlan } from './meta';
import type { DealLine } from './records';

/** What differs between the documents that sell price plans. */
export type LinesOf<L extends DealLine> = {
  /** The section of the texts. */
  texts: 'crm.deal' | 'mobile.subs4';
  /** What the button says that adds a line by hand. */
  add: string;
  blank: () => L;
  fromPlan: (plan: PricePlan) => L;
  /** How a line's amount is written, and a plan's price. */
  priced: (amount: Amount, cycle: Cycle) => string;
  planPrice?: (price: Amount, cycle: Cycle) => string;
  unitHint?: string;
  /** A line that is billed already stays, with its cycle. */
  isBilled?: (line: L) => boolean;
  isOff?: (line: L) => boolean;
  /** Below the fields of a line. */
  more?: (line: L, set: (change: Partial<L>) => void, readOnly: boolean) => ReactNode;
};
type Props<L extends DealLine> = {
  of: LinesOf<L>;
  lines: readonly L[];
  setLines: (lines: L[]) => void;
  /** What a line comes to in its cycle. */
  amountOf: (line: L) => number;
  plans: readonly PricePlan[];
  readOnly?: boolean;
};

/** What is sold, from the price plans or by hand. */
export function LinesEditor<L extends DealLine>({ of, lines, setLines, amountOf, plans, readOnly = false }: Props<L>) {
  const { t } = useTranslation();
  const { texts, priced, planPrice = priced } = of;
  const offered = plans.filter((plan) => plan.is_active);
  return (
    <>
      {lines.length === 0 && <Text style={kit.muted}>{t(`${texts}.no_lines`)}</Text>}
      {lines.map((line, i) => (
        <Line
          key={i}
          of={of}
          no={i + 1}
          line={line}
          amount={priced(amountOf(line), line.cycle)}
          readOnly={readOnly}
          set={(change) => setLines(lines.map((one, at) => (at === i ? { ...one, ...change } : one)))}
          onRemove={() => setLines(lines.filter((_, at) => at !== i))}
        />
      ))}
      {!readOnly && offered.length > 0 && (
        <SelectField
          title={t(`${texts}.from_plan`)}
          icon="book-open-variant"
          placeholder={`${t(`${texts}.from_plan`)}…`}
          options={offered.map(({ id, name, price, cycle }) => ({ id, label: `${name} · ${planPrice(price, cycle)}` }))}
          onSelect={(id) => {
            const plan = offered.find((one) => one.id === id);
            if (plan) setLines([...lines, of.fromPlan(plan)]);
          }}
        />
      )}
      {!readOnly && <Button look="line" icon="plus" label={of.add} onPress={() => setLines([...lines, of.blank()])} />}
    </>
  );
}

type LineProps<L extends DealLine> = {
  of: LinesOf<L>;
  no: number;
  line: L;
  amount: string;
  readOnly: boolean;
  set: (change: Partial<L>) => void;
  onRemove: () => void;
};

function Line<L extends DealLine>({ of, no, line, amount, readOnly, set: change, onRemove }: LineProps<L>) {
  const { t } = useTranslation();
  const { texts } = of;
  const set = (fields: Partial<DealLine>) => change(fields as Partial<L>);
  const editable = !readOnly;
  const isBilled = of.isBilled?.(line) ?? false;
  return (
    <View style={[s.line, of.isOff?.(line) && s.off]}>
      <View style={kit.row}>
        <Text style={kit.title}>{`#${no}`}</Text>
        <Text style={[kit.amount, kit.fill, s.amount]}>{amount}</Text>
        {editable && !isBilled && <Bin name={`${line.name || `#${no}`}: ${t('common.delete')}`} onPress={onRemove} />}
      </View>
      <Field
        required
        label={t(`${texts}.l_name`)}
        value={line.name}
        onChangeText={(name) => set({ name })}
        maxLength={200}
        editable={editable}
      />
      <ChoiceChips
        label={t(`${texts}.l_kind`)}
        options={PLAN_KINDS}
        selected={line.kind}
        onSelect={(kind) => set({ kind })}
        labelOf={(kind) => codeText(`${texts}.kind.`, kind)}
        disabled={readOnly}
      />
      <ChoiceChips
        label={t(`${texts}.l_cycle`)}
        options={CYCLES}
        selected={line.cycle}
        onSelect={(cycle) => set({ cycle })}
        labelOf={(cycle) => codeText(`${texts}.cycle.`, cycle)}
        disabled={readOnly || isBilled}
      />
      {editable && isBilled && <Text style={kit.muted}>{t('mobile.subs4.cycle_locked')}</Text>}
      <Across>
        <DecimalField
          label={t(`${texts}.l_qty`)}
          value={line.qty}
          onChange={(qty) => set({ qty })}
          isBad={badQty}
          maxLength={10}
          editable={editable}
        />
        <Field
          label={t(`${texts}.l_unit`)}
          value={line.unit ?? ''}
          onChangeText={(unit) => set({ unit: unit || null })}
          placeholder={of.unitHint}
          maxLength={30}
          editable={editable}
        />
      </Across>
      <Across>
        <MoneyField
          label={t(`${texts}.l_price`)}
          value={line.unit_price}
          onChange={(unit_price) => set({ unit_price })}
          isBad={badPrice}
          maxLength={14}
          editable={editable}
        />
        <DecimalField
          label={t(`${texts}.l_disc`)}
          value={line.discount_pct}
          onChange={(discount_pct) => set({ discount_pct })}
          isBad={badLineDiscount}
          maxLength={6}
          editable={editable}
        />
      </Across>
      {of.more?.(line, change, readOnly)}
    </View>
  );
}

const s = StyleSheet.create({
  line: { gap: 10, padding: 12, borderWidth: 1, borderColor: colors.border, borderRadius: 14 },
  off: { opacity: 0.6 },
  amount: { textAlign: 'right' },
});
