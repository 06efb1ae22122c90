import type { ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { codeText } from '@/i18n/codeText';
import { ChoiceChips, Field } from '@/ui/form';
import { joined, money, qty, uom } from '@/ui/format';
import { numberOf, sumMoney } from '@/ui/numbers';
import { Panel } from '@/ui/panel';
import { Stepper } from '@/ui/stepper';
import { kit } from '@/ui/styles';
import { colors } from '@/ui/theme';
import type { SettlementLine } from '../settlements';
import { type LineDraft, type Mode, split } from './lines';

const REASONS = ['reason_slow', 'reason_expiry', 'reason_pack', 'reason_wrong'] as const;

type Props = {
  line: SettlementLine;
  draft: LineDraft;
  mode: Mode;
  editable: boolean;
  /** The office decides what becomes of damaged goods. */
  approval: boolean;
  onChange: (id: string, change: Partial<LineDraft>) => void;
};

function figuresOf(line: SettlementLine, draft: LineDraft, mode: Mode, editable: boolean) {
  if (editable) return split(line, draft, mode);
  const sold = numberOf(line.sold_qty);
  return {
    expected: numberOf(line.expected_qty),
    counted: numberOf(line.counted_qty ?? line.expected_qty),
    sold,
    returned: numberOf(line.returned_qty),
    damaged: numberOf(line.damaged_qty),
    lost: numberOf(line.shrinkage_qty),
    billed: sold,
    over: false,
  };
}

/** One product of the shelf: what became of it since the last count. */
export function LineCard({ line, draft, mode, editable, approval, onChange }: Props) {
  const { t } = useTranslation();
  const now = figuresOf(line, draft, mode, editable);
  const name = line.product_name || '—';
  const units = (n: number) =>
    line.unit ? `${qty(n)} ${uom(line.unit)}` : t('mobile.dist.units', { count: n, qty: qty(n) });
  const price = money(line.unit_price);
  const value = editable ? sumMoney([now.billed * numberOf(line.unit_price)]) : numberOf(line.line_total);
  const set = (change: Partial<LineDraft>) => onChange(line.id, change);
  const row = (field: 'sold' | 'counted' | 'returned' | 'damaged' | 'lost', label: string, sub?: string) => (
    <StepRow label={label} sub={sub}>
      {editable ? (
        <Stepper
          name={`${name}: ${label}`}
          value={draft[field]}
          placeholder="0"
          wrong={now.over}
          onChange={(text) => set({ [field]: text })}
        />
      ) : (
        <Text style={kit.amount}>{units(now[field])}</Text>
      )}
    </StepRow>
  );
  const decided = [
    now.damaged > 0 && `${t('dist.count.damaged')}: ${codeText('dist.action.', line.damaged_action ?? 'write_off')}`,
    now.lost > 0 && `${t('dist.count.lost')}: ${codeText('dist.action.', line.shrinkage_action ?? 'write_off')}`,
  ];
  return (
    <Panel edge={now.over ? colors.danger : undefined}>
      <View style={kit.row}>
        <View style={kit.fill}>
          <Text style={kit.title}>{name}</Text>
          <Text style={kit.muted}>
            {line.unit ? `${price} / ${uom(line.unit)}` : t('mobile.dist.per_unit', { price })}
          </Text>
        </View>
        <View style={s.expected}>
          <Text style={kit.muted}>{t('cons.settle.expected')}</Text>
          <Text style={kit.amount}>{units(now.expected)}</Text>
        </View>
      </View>
      {mode === 'sold' || !editable ? row('sold', t('dist.count.sold')) : row('counted', t('mobile.dist.on_shelf'))}
      {row(
        'returned',
        t('dist.count.returned'),
        editable && now.returned > 0 && !draft.reason.trim() ? t('mobile.dist.reason_pick') : undefined,
      )}
      {now.returned > 0 && editable && <Reason draft={draft} onChange={set} />}
      {now.returned > 0 && !editable && line.return_reason && (
        <Text style={kit.muted}>{`${t('dist.count.reason')}: ${line.return_reason}`}</Text>
      )}
      {row('damaged', t('dist.count.damaged'), approval ? t('mobile.dist.not_sale') : undefined)}
      {row('lost', t('dist.count.lost'))}
      {!editable && joined(...decided) !== '' && <Text style={kit.muted}>{joined(...decided)}</Text>}
      {now.over && <Text style={kit.error}>{t('mobile.dist.line_over', { n: qty(now.expected) })}</Text>}
      <View style={s.cells}>
        <Cell value={units(now.sold)} label={`${t('dist.count.sold')} · ${money(value)}`} />
        <Cell value={units(now.counted)} label={t('mobile.dist.on_shelf')} />
        <Cell value={units(now.returned)} label={t('dist.count.returned')} />
      </View>
    </Panel>
  );
}

type StepRowProps = { label: string; sub?: string; children: ReactNode };

/** What is counted on the left, how much on the right. */
export const StepRow = ({ label, sub, children }: StepRowProps) => (
  <View style={kit.row}>
    <View style={kit.fill}>
      <Text style={kit.text}>{label}</Text>
      {sub && <Text style={kit.muted}>{sub}</Text>}
    </View>
    {children}
  </View>
);

const Cell = ({ value, label }: { value: string; label: string }) => (
  <View style={kit.fill}>
    <Text style={kit.amount}>{value}</Text>
    <Text style={kit.muted}>{label}</Text>
  </View>
);

type ReasonProps = { draft: LineDraft; onChange: (change: Partial<LineDraft>) => void };

/** Why goods come back: stored as a text, so one written in another language counts as typed. */
function Reason({ draft, onChange }: ReasonProps) {
  const { t } = useTranslation();
  const chosen = draft.other ? undefined : REASONS.find((code) => t(`mobile.dist.${code}`) === draft.reason);
  const typed = draft.other || (draft.reason.trim() !== '' && !chosen);
  return (
    <>
      <ChoiceChips
        options={[...REASONS, 'reason_other'] as const}
        selected={typed ? 'reason_other' : chosen}
        labelOf={(code) => t(`mobile.dist.${code}`)}
        onSelect={(code) => {
          if (code !== 'reason_other') return onChange({ reason: t(`mobile.dist.${code}`), other: false });
          onChange({ other: true, reason: typed ? draft.reason : '' });
        }}
      />
      {typed && (
        <Field
          accessibilityLabel={t('dist.count.reason')}
          placeholder={t('dist.count.reason')}
          value={draft.reason}
          onChangeText={(reason) => onChange({ reason, other: true })}
          maxLength={500}
          autoFocus={draft.reason === ''}
        />
      )}
    </>
  );
}

const s = StyleSheet.create({
  expected: { alignItems: 'flex-end' },
  cells: { ...kit.divided, flexDirection: 'row', gap: 8, paddingTop: 10 },
});
