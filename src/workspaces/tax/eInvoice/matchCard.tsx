import { type Href, useRouter } from 'expo-router';
import type { ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import { Text, View } from 'react-native';
import { useMenuAllowed } from '@/core/access';
import { codeText } from '@/i18n/codeText';
import { fmtDate, joined, money, NONE, unbroken } from '@/ui/format';
import { Panel } from '@/ui/panel';
import { Pill } from '@/ui/rows';
import { kit } from '@/ui/styles';
import { Tap } from '@/ui/tap';
import { fonts, type Tone, toneOf } from '@/ui/theme';
import type { EqaimeMatchRow } from '../eInvoices';

export const MATCH_TONE: Record<string, Tone> = {
  matched: 'green',
  different: 'orange',
  only_etaxes: 'red',
  only_tarquen: 'red',
};

type Props = {
  row: EqaimeMatchRow;
  tones?: Record<string, Tone>;
  /** What can be done about it. */
  children?: ReactNode;
};

/** An e-invoice of a vendor beside the company's own purchase. */
export function MatchCard({ row, tones = MATCH_TONE, children }: Props) {
  const { t } = useTranslation();
  const router = useRouter();
  const allowed = useMenuAllowed();
  const { result, difference, expense_id, vat_amount } = row;
  const expense = `/manage/finance/expenses/${encodeURIComponent(expense_id ?? '')}`;
  return (
    <Panel gap={4}>
      <View style={kit.row}>
        <Text style={[kit.strong, kit.fill]} numberOfLines={2}>
          {row.supplier_name ?? NONE}
        </Text>
        {row.issue_date && <Text style={kit.muted}>{fmtDate(row.issue_date)}</Text>}
      </View>
      <Text style={kit.muted}>
        <Text style={fonts.mono}>{row.eqaime_no ?? NONE}</Text>
        {row.voen && ` · VÖEN ${row.voen}`}
      </Text>
      <Text style={kit.text}>
        {unbroken(joined(`${t('tax.portal')}: ${money(row.net_amount)}`, `Tarquen: ${money(row.tarquen_net)}`))}
      </Text>
      {vat_amount != null && <Text style={kit.muted}>{unbroken(`${t('tax.vat')}: ${money(vat_amount)}`)}</Text>}
      <View style={[kit.wrap, { alignItems: 'center' }]}>
        <Pill
          label={
            result === 'different' && Number(difference)
              ? t('tax.recon.diff', { amount: money(difference) })
              : codeText('tax.recon.', result)
          }
          tone={toneOf(tones, result)}
        />
        {row.po_no && <Text style={[kit.muted, fonts.mono]}>{row.po_no}</Text>}
      </View>
      {expense_id && allowed(expense) && (
        <Tap role="link" onPress={() => router.navigate(expense as Href)}>
          <Text style={kit.link}>{t('mobile.acc3.tax4.open_expense')}</Text>
        </Tap>
      )}
      {children}
    </Panel>
  );
}
