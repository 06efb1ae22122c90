import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { useUiHidden } from '@/core/uiLayout';
import { OneChip } from '@/ui/chipSet';
import { Field, FormSection } from '@/ui/form';
import { decimal, fmtDateTime, money, moneyWhole, writeNumber } from '@/ui/format';
import { MoneyField } from '@/ui/numberField';
import { amountOf, isBadAmount } from '@/ui/numbers';
import { PageState } from '@/ui/pageState';
import { Pair } from '@/ui/pair';
import { Panel } from '@/ui/panel';
import { kit } from '@/ui/styles';
import type { Press } from '@/ui/tap';
import { colors, TINT } from '@/ui/theme';
import { useNow } from '@/ui/useDay';
import type { Shift } from '../shifts';
import { type Closing, type closingFigures, PLACES, runningFor, totalSales } from './closing';

export function ShiftSummary({ shift, error, retry }: { shift: Shift | null; error: string | null; retry: Press }) {
  const { t } = useTranslation();
  const hidden = useUiHidden('pos');
  const now = useNow();
  if (!shift) {
    return (
      <Panel>
        <PageState inline error={error} onRetry={retry} />
      </Panel>
    );
  }
  const { d, h, m } = runningFor(shift.started_at, now);
  return (
    <Panel gap={2}>
      <Pair label={t('mobile.shift.opened')} value={fmtDateTime(shift.started_at)} />
      <Pair label={t('mobile.shift.current_time')} value={fmtDateTime(new Date(now).toISOString())} />
      <Pair
        label={t('mobile.shift.duration')}
        value={d > 0 ? t('mobile.shift.duration_days', { d, h }) : t('mobile.shift.duration_value', { h, m })}
      />
      {!hidden('field.sales_count') && (
        <Pair label={t('mobile.shift.transactions')} value={String(shift.sales_count ?? 0)} />
      )}
      <Pair label={t('mobile.shift.total_sales')} value={money(totalSales(shift))} bold="both" />
    </Panel>
  );
}

type Props = { closing: Closing; set: (change: Partial<Closing>) => void; figures: ReturnType<typeof closingFigures> };

const QUICK = [100, 200, 500, 1000];
/** Green when the count agrees, amber when there is more, red when there is less. */
const colorOf = (difference: number) =>
  difference === 0 ? TINT.green.fg : difference > 0 ? TINT.orange.fg : colors.danger;

export function CountedCash({ closing, set, figures: { counted, difference } }: Props) {
  const { t } = useTranslation();
  const sign = difference === null || difference === 0 ? '' : difference > 0 ? '+' : '-';
  return (
    <FormSection icon="cash" title={t('mobile.shift.counted_cash')}>
      <View style={[kit.row, s.top]}>
        <View style={kit.fill}>
          <MoneyField
            accessibilityLabel={t('mobile.shift.counted_cash')}
            comma="all"
            decimals={99}
            isBad={() => isBadAmount(closing.counted)} // in the field a comma may stand for its point
            value={decimal(closing.counted)}
            onChange={(counted) => set({ counted })}
            placeholder={decimal('0.00')}
            style={s.counted}
          />
        </View>
        <Text style={s.currency}>₼</Text>
      </View>
      <View style={kit.wrap}>
        {QUICK.map((amount) => (
          <OneChip
            key={amount}
            look="pill"
            label={moneyWhole(amount)}
            onPress={() => set({ counted: writeNumber(counted + amount, { decimals: 2 }) })}
          />
        ))}
      </View>
      <Pair
        label={t('mobile.shift.difference')}
        value={sign + money(Math.abs(difference ?? 0))}
        color={difference === null ? undefined : colorOf(difference)}
        bold="both"
        none="hide"
      />
    </FormSection>
  );
}

export function Allocation({ closing, set, figures: { keep, over } }: Props) {
  const { t } = useTranslation();
  const { places, otherNote } = closing;
  const red = over && { color: colors.danger };
  return (
    <FormSection icon="call-split" title={t('mobile.pos2.alloc.title')} subtitle={t('mobile.pos2.alloc.hint')}>
      {PLACES.map((place) => (
        <View key={place} style={kit.row}>
          <Text style={[kit.text, kit.fill]}>{t(`mobile.pos2.alloc.${place}`)}</Text>
          <View style={s.amount}>
            <MoneyField
              accessibilityLabel={t(`mobile.pos2.alloc.${place}`)}
              comma="all"
              decimals={99}
              value={places[place]}
              onChange={(text) => set({ places: { ...places, [place]: text } })}
              placeholder="0.00"
              style={s.right}
            />
          </View>
        </View>
      ))}
      {amountOf(places.other) > 0 && (
        <Field
          accessibilityLabel={t('mobile.pos2.alloc.other_note')}
          placeholder={t('mobile.pos2.alloc.other_note')}
          value={otherNote}
          onChangeText={(text) => set({ otherNote: text })}
        />
      )}
      <View style={[kit.row, s.keep]}>
        <Text style={[kit.strong, kit.fill, red]}>{t('mobile.pos2.alloc.keep')}</Text>
        <Text style={[kit.amount, red]}>{money(keep)}</Text>
      </View>
      {over && <Text style={kit.error}>{t('mobile.pos2.alloc.over')}</Text>}
    </FormSection>
  );
}

const s = StyleSheet.create({
  top: { alignItems: 'flex-start' },
  counted: { ...kit.amount, minHeight: 56, fontSize: 24, textAlign: 'right' },
  currency: { ...kit.heading, fontSize: 22, lineHeight: 56, color: colors.textMuted },
  amount: { width: 132 },
  right: { textAlign: 'right', fontVariant: ['tabular-nums'] },
  keep: { ...kit.divided, paddingTop: 10 },
});
