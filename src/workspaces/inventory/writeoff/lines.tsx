import type { TFunction } from 'i18next';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { hasPerm, useAuthStore } from '@/core/session';
import { FormSection } from '@/ui/form';
import { joined, money, qty, unbroken, uom } from '@/ui/format';
import { num, numberOf } from '@/ui/numbers';
import { QtyLine } from '@/ui/qtyLine';
import { kit } from '@/ui/styles';
import { colors } from '@/ui/theme';
import { LinePicker, type OnPick, type Scans } from '../linePicker';
import { isUnreadable } from '../pickedLines';
import type { WriteOff } from '../writeoffs';
import { costOf, totalOf, type WriteOffFormLine } from './form';

type Props = {
  /** What the server has of the document, once it is no longer a draft. */
  closed: WriteOff | null;
  lines: readonly WriteOffFormLine[];
  onLines: (lines: readonly WriteOffFormLine[]) => void;
  onPick: OnPick;
  onScans: (scans: Scans) => void;
  editable: boolean;
  locked: boolean;
};

/** The goods that are written off, and what they cost. */
export function DocLines({ closed, lines, onLines, onPick, onScans, editable, locked }: Props) {
  const { t } = useTranslation();
  const seesCost = useAuthStore((session) => hasPerm(session.claims, 'inventory.cost.view'));
  const total = closed ? (closed.total ?? 0) : totalOf(lines);
  return (
    <FormSection icon="format-list-bulleted" title={t('mobile.inv2.wo.lines_title')}>
      {editable && <LinePicker onPick={onPick} onScans={onScans} disabled={locked} />}
      {lines.length === 0 && <Text style={kit.muted}>{t('mobile.inv2.wo.no_lines')}</Text>}
      <View>
        {lines.map((line, i) =>
          editable ? (
            <QtyLine
              key={line.key}
              name={line.name}
              sub={subOf(line, t)}
              first={i === 0}
              value={line.qty}
              unit={uom(line.unit)}
              onChange={(text) => onLines(lines.map((one) => (one.key === line.key ? { ...one, qty: text } : one)))}
              onRemove={() => onLines(lines.filter(({ key }) => key !== line.key))}
              removeLabel={t('mobile.inv2.wo.remove_line')}
            >
              {seesCost && <Cost line={line} />}
              <Wrong line={line} />
            </QtyLine>
          ) : (
            <View key={line.key} style={[s.line, i > 0 && kit.divided]}>
              <View style={kit.fill}>
                <Text style={kit.title} numberOfLines={2}>
                  {line.name}
                </Text>
                <Text style={kit.muted}>{subOf(line, t)}</Text>
                {seesCost && <Cost line={line} />}
                {!closed && <Wrong line={line} />}
              </View>
              <Text style={kit.amount}>{`${qty(numberOf(line.qty))} ${uom(line.unit)}`}</Text>
            </View>
          ),
        )}
      </View>
      <View style={kit.row}>
        <Text style={[kit.strong, kit.fill]}>{t('mobile.inv2.wo.total')}</Text>
        <Text style={kit.amount}>{unbroken(money(seesCost ? total : null))}</Text>
      </View>
      <Text style={kit.muted}>{t(closed ? 'mobile.inv2.wo.cost_hint_posted' : 'mobile.inv2.wo.cost_hint_draft')}</Text>
    </FormSection>
  );
}

const subOf = ({ sub, inStock }: WriteOffFormLine, t: TFunction): string =>
  joined(sub, inStock !== null && t('mobile.inv2.wo.in_stock', { qty: qty(inStock) }));

function Cost({ line }: { line: WriteOffFormLine }) {
  if (line.cost === null) return null;
  const text = `${money(line.cost)} × ${qty(numberOf(line.qty))} = ${money(costOf(line))}`;
  return <Text style={kit.muted}>{unbroken(text)}</Text>;
}

function Wrong({ line }: { line: WriteOffFormLine }) {
  const { t } = useTranslation();
  if (isUnreadable(line)) return <Text style={kit.error}>{t('mobile.crm2.bad_number')}</Text>;
  if (line.inStock === null || !(line.inStock < num(line.qty))) return null;
  return <Text style={s.short}>{t('mobile.inv2.wo.short')}</Text>;
}

const s = StyleSheet.create({
  line: { flexDirection: 'row', alignItems: 'center', gap: 10, paddingVertical: 10 },
  short: { ...kit.muted, color: colors.warning },
});
