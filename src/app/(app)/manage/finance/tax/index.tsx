import { type Href, useRouter } from 'expo-router';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { hasPerm, useAuthStore } from '@/core/session';
import { codeText } from '@/i18n/codeText';
import { fmtDate, joined, money } from '@/ui/format';
import { Icon } from '@/ui/icon';
import { Notice } from '@/ui/notice';
import { Panel } from '@/ui/panel';
import { RecordPage } from '@/ui/recordPage';
import { MenuGroup, MenuRow, Pill, SectionLabel } from '@/ui/rows';
import { kit } from '@/ui/styles';
import { colors, fonts, TINT, toneOf } from '@/ui/theme';
import { useFresh } from '@/ui/useFresh';
import { filingRoute } from '@/workspaces/tax/centre';
import { fetchTaxCalendar, TAX_TONE, type TaxFiling } from '@/workspaces/tax/filings';
import { periodLabel } from '@/workspaces/tax/periods';

const keyOf = ({ tax_code, period }: TaxFiling) => `${tax_code}-${period}`;

/** What has to be filed and paid next, and what is done this month. */
export default function TaxCalendar() {
  const { t } = useTranslation();
  const router = useRouter();
  const edits = useAuthStore(({ claims }) => hasPerm(claims, 'finance.tax_reports.edit'));
  const calendar = useFresh(fetchTaxCalendar);
  const open = (path: string) => () => router.navigate(path as Href);
  return (
    <RecordPage record={calendar}>
      {({ upcoming, done_this_month: done, due_in_3_days }) => {
        const soon = new Set(due_in_3_days.map(keyOf));
        return (
          <>
            <MenuGroup>
              <MenuRow
                first
                icon="bank-outline"
                tint="purple"
                title={t('tax.centre_title')}
                subtitle={t('mobile.acc3.hub.tax_centre_sub')}
                onPress={open('/manage/finance/tax/centre')}
              />
              <MenuRow
                icon="cog-outline"
                tint="grey"
                title={t('tax.settings_title')}
                onPress={open('/manage/finance/tax/settings')}
              />
            </MenuGroup>
            <SectionLabel>{t('tax.upcoming')}</SectionLabel>
            {upcoming.length === 0 && <Text style={kit.muted}>{t('tax.nothing_due')}</Text>}
            {upcoming.map((row) => (
              <Deadline
                key={keyOf(row)}
                row={row}
                soon={soon.has(keyOf(row))}
                onPress={edits ? open(filingRoute(row)) : undefined}
              />
            ))}
            <SectionLabel>{t('tax.done_this_month')}</SectionLabel>
            {done.length === 0 && <Text style={kit.muted}>—</Text>}
            {done.map((row) => (
              <View key={keyOf(row)} style={kit.row}>
                <Icon name="check-circle" size={22} color={TINT.green.fg} />
                <View style={kit.fill}>
                  <Text style={kit.text}>{joined(codeText('tax.code.', row.tax_code), periodLabel(row.period))}</Text>
                  <Text style={kit.muted}>{joined(fmtDate(row.paid_at ?? row.filed_at), row.receipt_no)}</Text>
                </View>
                <Text style={kit.amount}>{money(row.amount)}</Text>
              </View>
            ))}
            <Notice tone="grey" icon="bell-outline" text={`${t('tax.reminder')}: ${t('tax.reminder_text')}`} />
          </>
        );
      }}
    </RecordPage>
  );
}

type Props = { row: TaxFiling; soon: boolean; onPress?: () => void };

function Deadline({ row, soon, onPress }: Props) {
  const { due, tax_code, period, status, locked, amount } = row;
  const [, month, day] = due?.split('-').map(Number) ?? [];
  return (
    <Panel edge={soon ? TINT.orange.fg : undefined} onPress={onPress} title={codeText('tax.code.', tax_code)}>
      <View style={kit.row}>
        <View style={styles.day}>
          {day !== undefined && <Text style={styles.number}>{day}</Text>}
          {month !== undefined && <Text style={kit.muted}>{codeText('tax.month_short.', String(month))}</Text>}
        </View>
        <View style={kit.fill}>
          <Text style={kit.muted}>{periodLabel(period)}</Text>
          <View style={[kit.row, styles.state]}>
            <Pill label={codeText('tax.status.', status)} tone={toneOf(TAX_TONE, status)} />
            {locked && <Icon name="lock" size={16} color={colors.textMuted} />}
          </View>
        </View>
        <Text style={kit.amount}>{money(amount)}</Text>
      </View>
    </Panel>
  );
}

const styles = StyleSheet.create({
  day: {
    width: 52,
    minHeight: 48,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 12,
    backgroundColor: colors.well,
  },
  number: { ...fonts.bodyBold, fontSize: 18, color: colors.text },
  state: { gap: 6 },
});
