import type { ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { dmy } from '@/ui/days';
import { FormSection } from '@/ui/form';
import { joined, money, unbroken } from '@/ui/format';
import { PageState } from '@/ui/pageState';
import { Pair } from '@/ui/pair';
import { Pill } from '@/ui/rows';
import { kit } from '@/ui/styles';
import { Tap } from '@/ui/tap';
import { colors, TINT } from '@/ui/theme';
import { TickBox } from '@/ui/tickBox';
import { toggledSet } from '@/ui/toggled';
import type { PartnerOpenCredit } from './calls';
import { shortId } from './dayReport';
import type { compare } from './settlement';

type Props = {
  /** Null until they have been loaded. */
  rows: readonly PartnerOpenCredit[] | null;
  error: string | null;
  onRetry: () => void;
  unticked: ReadonlySet<string>;
  onTick: (unticked: ReadonlySet<string>) => void;
  sums: ReturnType<typeof compare>;
};

/** The sales that a partner has not paid yet: those that a payment is for are ticked. */
export function OpenSales({ rows, error, onRetry, unticked, onTick, sums }: Props) {
  const { t } = useTranslation();
  const toggle = (id: string) => onTick(toggledSet(unticked, id));
  return (
    <FormSection icon="receipt-text-outline" title={t('mobile.kredit4.st.open_title')}>
      {!rows && <PageState inline error={error} onRetry={onRetry} />}
      {rows?.length === 0 && <Text style={kit.muted}>{t('mobile.kredit4.st.nothing_open')}</Text>}
      {rows && rows.length > 0 && (
        <Tick on={sums.all} onPress={() => onTick(new Set(sums.all ? rows.map((row) => row.sale_credit_id) : []))}>
          <Text style={kit.title}>{t('mobile.kredit4.st.tick_all')}</Text>
        </Tick>
      )}
      {rows?.map((row) => {
        const on = !unticked.has(row.sale_credit_id);
        return (
          <Tick key={row.sale_credit_id} card on={on} onPress={() => toggle(row.sale_credit_id)}>
            <OpenSale row={row} />
          </Tick>
        );
      })}
      {rows && rows.length > 0 && (
        <View>
          <Pair bold="both" label={t('mobile.kredit4.st.expected')} value={money(sums.expected)} />
          <Pair bold="both" label={t('mobile.kredit4.st.came')} value={money(sums.received)} />
          <Pair
            bold="both"
            label={t('mobile.kredit4.st.diff')}
            value={money(sums.difference)}
            color={sums.difference === 0 ? TINT.green.fg : colors.danger}
          />
        </View>
      )}
    </FormSection>
  );
}

function OpenSale({ row }: { row: PartnerOpenCredit }) {
  const { t } = useTranslation();
  const contract = row.contract_no && `${t('mobile.kredit4.pay.contract_no')} ${row.contract_no}`;
  return (
    <>
      <View style={kit.row}>
        <Text style={[kit.strong, kit.fill]}>{row.doc_no || shortId(row.sale_id)}</Text>
        <Text style={[kit.amount, Number(row.expected) < 0 && { color: colors.danger }]}>{money(row.expected)}</Text>
      </View>
      <Text style={kit.muted}>{joined(dmy(row.sale_date), contract)}</Text>
      <Text style={kit.muted}>
        {unbroken(
          joined(
            `${t('mobile.kredit4.res.credit')} ${money(row.credit_amount)}`,
            `${t('mobile.kredit4.day.commission')} ${money(row.commission)}`,
          ),
        )}
      </Text>
      {row.returned && <Pill tone="orange" label={t('mobile.kredit4.st.returned')} />}
    </>
  );
}

type TickProps = { on: boolean; onPress: () => void; card?: boolean; children: ReactNode };

const Tick = ({ on, onPress, card, children }: TickProps) => (
  <Tap role="checkbox" on={on} onPress={onPress} style={[s.tick, card && s.card, card && on && s.on]}>
    <TickBox on={on} />
    <View style={s.texts}>{children}</View>
  </Tap>
);

const s = StyleSheet.create({
  tick: { flexDirection: 'row', alignItems: 'center', gap: 10, minHeight: 44 },
  card: { ...kit.card, borderRadius: 14, padding: 11 },
  on: { borderColor: colors.primary },
  texts: { flex: 1, gap: 2 },
});
