import { type Href, useRouter } from 'expo-router';
import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import { hasPerm, useAuthStore } from '@/core/session';
import { codeText } from '@/i18n/codeText';
import { fmtDate, inCurrency, joined, money, useStatusLabel } from '@/ui/format';
import type { IconName } from '@/ui/icon';
import { numberOf, roundMoney } from '@/ui/numbers';
import { Pair } from '@/ui/pair';
import { Panel } from '@/ui/panel';
import { ListRow, SectionLabel } from '@/ui/rows';
import { kit } from '@/ui/styles';
import { colors, statusTone, TINT, type Tone } from '@/ui/theme';
import type { Payable } from '../payables';
import type { SupplierLedgerEntry } from '../suppliers';

export function OpenDebts({ debts }: { debts: readonly Payable[] }) {
  const { t } = useTranslation();
  const router = useRouter();
  const statusLabel = useStatusLabel();
  const opens = useAuthStore(({ claims }) => hasPerm(claims, 'ap.read', 'ap.write'));
  if (debts.length === 0) return null;
  return (
    <>
      <SectionLabel>{t('mobile.pur2.vendor.open_debts')}</SectionLabel>
      {debts.map((debt) => {
        const status = debt.display_status || debt.status;
        const left = roundMoney(numberOf(debt.amount) - numberOf(debt.paid_amount));
        return (
          <ListRow
            key={debt.id}
            icon="file-document-outline"
            tint="red"
            title={debt.doc_no ?? debt.ref_type}
            subtitle={joined(debt.ref_doc_no, debt.due_date && t('mobile.mgmt.due', { date: fmtDate(debt.due_date) }))}
            badge={{ label: statusLabel(status), tone: statusTone(status) }}
            value={inCurrency(left, debt.currency_code)}
            valueColor={colors.danger}
            onPress={
              opens
                ? () => router.navigate({ pathname: '/manage/purchasing/payables/[id]', params: { id: debt.id } })
                : undefined
            }
          />
        );
      })}
    </>
  );
}

const MOST = 30;
const TINTS: Record<string, Tone> = {
  po: 'purple',
  return: 'green',
  payment: 'blue',
  advance: 'teal',
  refund: 'orange',
};
const ICONS: Record<string, IconName> = { po: 'package-down', return: 'keyboard-return' };
const PAGES: Record<string, string> = { po: 'orders', return: 'returns' };

/** What was owed and what was paid, the newest first. */
export function Ledger({ entries }: { entries: readonly SupplierLedgerEntry[] }) {
  const { t } = useTranslation();
  const router = useRouter();
  const opens = useAuthStore(({ claims }) => hasPerm(claims, 'po.read', 'po.write', 'po.approve'));
  const newest = entries.slice(-MOST).reverse();
  return (
    <>
      <SectionLabel>{t('mobile.pur2.vendor.ledger')}</SectionLabel>
      {entries.length === 0 && <Text style={kit.muted}>{t('mobile.pur2.vendor.ledger_empty')}</Text>}
      {newest.map((entry, i) => {
        const owed = numberOf(entry.debit) > 0;
        const page = opens ? PAGES[entry.type] : undefined;
        return (
          <ListRow
            key={`${entry.type} ${entry.id} ${i}`}
            icon={ICONS[entry.type] ?? 'cash-minus'}
            tint={TINTS[entry.type] ?? 'grey'}
            title={codeText('mobile.pur2.ledger.', entry.type)}
            subtitle={joined(fmtDate(entry.date), entry.doc_no || entry.description)}
            value={owed ? money(entry.debit) : `−${money(entry.credit)}`}
            valueColor={owed ? colors.text : TINT.green.fg}
            onPress={page ? () => router.navigate(`/manage/purchasing/${page}/${entry.id}` as Href) : undefined}
          />
        );
      })}
      {newest.length > 0 && (
        <Panel>
          <Pair label={t('mobile.pur2.vendor.closing')} value={money(newest[0].balance ?? 0)} bold="both" />
          {entries.length > MOST && (
            <Text style={kit.muted}>{t('mobile.pur2.vendor.ledger_more', { count: MOST })}</Text>
          )}
        </Panel>
      )}
    </>
  );
}
