import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { codeText } from '@/i18n/codeText';
import { ChipSet } from '@/ui/chipSet';
import { FitText } from '@/ui/fitText';
import { FieldLabel, FormSection } from '@/ui/form';
import { joined, money, NONE, serverQty } from '@/ui/format';
import { numberOf } from '@/ui/numbers';
import { kit } from '@/ui/styles';
import { colors } from '@/ui/theme';
import type { DamageAction, SettlementDetail, SettlementLine } from '@/workspaces/distribution/settlements';
import { type Actions, isHarmed, lineAmount } from './rules';

const ACTIONS: readonly DamageAction[] = ['write_off', 'bill'];

type Props = {
  settlement: SettlementDetail;
  actions: Actions;
  /** Missing when there is nothing for this user to decide. */
  onChange?: (actions: Actions) => void;
};

/** What has become of each product, and who bears what was damaged or lost. */
export function SettlementLines({ settlement, actions, onChange }: Props) {
  const { t } = useTranslation();
  const harms = (line: SettlementLine) => {
    const both = [
      { key: 'damaged', qty: line.damaged_qty },
      { key: 'lost', qty: line.shrinkage_qty },
    ] as const;
    return both.filter(({ qty }) => numberOf(qty) > 0).map(({ key }) => key);
  };
  const decided = (line: SettlementLine) =>
    harms(line)
      .filter((key) => actions[line.id][key])
      .map((key) => `${t(`dist.count.${key}`)}: ${codeText('dist.action.', actions[line.id][key] ?? '')}`);
  return (
    <FormSection icon="package-variant" title={t('mobile.mgr.ap_lines')}>
      {settlement.lines.map((line, i) => (
        <View key={line.id} style={[styles.line, i > 0 && kit.divided]}>
          <View style={kit.row}>
            <Text style={[kit.title, kit.fill]} numberOfLines={2}>
              {line.product_name || NONE}
            </Text>
            <Text style={kit.amount}>{money(lineAmount(settlement, line, actions))}</Text>
          </View>
          <Cells
            cells={[
              [t('cons.sa.shelf_before'), line.expected_qty],
              [t('cons.sa.counted'), line.counted_qty],
              [t('dist.count.sold'), line.sold_qty, true],
              [t('cons.sa.extra'), line.extra_qty],
            ]}
          />
          {(isHarmed(line) || numberOf(line.returned_qty) > 0) && (
            <Cells
              cells={[
                [t('dist.count.returned'), line.returned_qty],
                [t('dist.count.damaged'), line.damaged_qty, true],
                [t('dist.count.lost'), line.shrinkage_qty, true],
                [t('cons.sa.new_balance'), line.new_balance ?? null],
              ]}
            />
          )}
          {numberOf(line.returned_qty) > 0 && line.return_reason && (
            <Text style={kit.muted}>{`${t('dist.count.reason')}: ${line.return_reason}`}</Text>
          )}
          {onChange
            ? harms(line).map((key) => (
                <View key={key} style={styles.choice}>
                  <FieldLabel>{t(`dist.count.${key}`)}</FieldLabel>
                  <ChipSet
                    options={ACTIONS}
                    value={actions[line.id][key] ?? undefined}
                    onChange={(action) => onChange({ [line.id]: { ...actions[line.id], [key]: action } })}
                    labelOf={(action) => codeText('dist.action.', action)}
                  />
                </View>
              ))
            : isHarmed(line) && <Text style={kit.muted}>{joined(...decided(line))}</Text>}
        </View>
      ))}
    </FormSection>
  );
}

type Cell = [label: string, qty: SettlementLine['sold_qty'], strong?: boolean];

const Cells = ({ cells }: { cells: Cell[] }) => (
  <View style={styles.cells}>
    {cells.map(([label, qty, strong]) => (
      <View key={label} style={kit.fill}>
        <Text style={[kit.strong, strong && numberOf(qty) > 0 && { color: colors.primary }]}>
          {serverQty(numberOf(qty))}
        </Text>
        <FitText style={styles.label}>{label}</FitText>
      </View>
    ))}
  </View>
);

const styles = StyleSheet.create({
  line: { gap: 8, paddingVertical: 10 },
  cells: { flexDirection: 'row', gap: 8 },
  label: { ...kit.muted, fontSize: 12.5 },
  choice: { gap: 6 },
});
