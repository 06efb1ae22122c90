import { useRouter } from 'expo-router';
import { useTranslation } from 'react-i18next';
import { Text, View } from 'react-native';
import { codeText } from '@/i18n/codeText';
import { fmtDate, joined, minus, money, NONE, unbroken } from '@/ui/format';
import { Notice } from '@/ui/notice';
import { Pair } from '@/ui/pair';
import { Panel } from '@/ui/panel';
import { Pill } from '@/ui/rows';
import { kit } from '@/ui/styles';
import { Tap } from '@/ui/tap';
import { colors, fonts, TINT } from '@/ui/theme';
import type { VatDeclarationLine, VatDeposit, VatReport, VatReportRow } from '../vat';
import { behind, type Shown } from './registers';

const TAX = '/manage/finance/tax';

type DeclarationProps = { lines: VatDeclarationLine[]; onShow: (what: Shown) => void };

/** The lines of the declaration; each leads to the documents behind it. */
export function Declaration({ lines, onShow }: DeclarationProps) {
  const { t } = useTranslation();
  return (
    <Panel title={t('tax.by_declaration')} gap={0}>
      {lines.map(({ line_code, label, source_key, net, vat }) => {
        const what = behind(source_key);
        const payable = source_key === 'payable';
        return (
          <Tap
            key={line_code}
            onPress={() => {
              if (what) onShow(what);
            }}
            style={[kit.divided, { gap: 2, paddingVertical: 9 }]}
          >
            <Text style={payable ? kit.strong : kit.text}>
              <Text style={[kit.muted, fonts.mono]}>{line_code}</Text> {label}
            </Text>
            <View style={kit.row}>
              <Text style={[kit.muted, kit.fill]}>{unbroken(`${t('tax.net')}: ${money(net)}`)}</Text>
              <Text style={[kit.strong, payable && { color: colors.danger }]}>{`${t('tax.vat')}: ${money(vat)}`}</Text>
            </View>
          </Tap>
        );
      })}
    </Panel>
  );
}

export function Deposit({ deposit, period }: { deposit: VatDeposit; period: string }) {
  const { t } = useTranslation();
  const router = useRouter();
  return (
    <Panel title={t('tax.deposit_title')}>
      <Pair label={t('tax.dep.opening')} value={money(deposit.opening)} />
      <Pair label={t('tax.dep.received')} value={money(deposit.received)} />
      <Pair label={t('tax.dep.paid_suppliers')} value={minus(deposit.paid_suppliers)} />
      <Pair label={t('tax.dep.paid_budget')} value={minus(deposit.paid_budget)} />
      <Pair line="above" bold="both" label={t('tax.dep.closing')} value={money(deposit.closing)} />
      <Text style={kit.muted}>{t('tax.dep_hint')}</Text>
      <Tap role="link" onPress={() => router.navigate(`${TAX}/vat-deposit?period=${period}`)}>
        <Text style={kit.link}>{t('tax.manual_entries')}</Text>
      </Tap>
    </Panel>
  );
}

type WarningsProps = {
  warnings: NonNullable<VatReport['warnings']>;
  period: string;
  onShow: (what: Shown) => void;
};

/** What to put right before the month is filed, and where. */
export function Warnings({ warnings, period, onShow }: WarningsProps) {
  const { t } = useTranslation();
  const router = useRouter();
  const {
    purchases_without_eqaime: bought,
    customers_without_voen: nameless,
    lines_without_vat_type: untyped,
  } = warnings;
  if (bought.count + nameless.count + untyped.count <= 0) return null;
  const link = (text: string, onPress: () => void) => (
    <Tap role="link" onPress={onPress} style={{ minHeight: 32, justifyContent: 'center' }}>
      <Text style={[kit.text, { color: TINT.red.fg, textDecorationLine: 'underline' }]}>{unbroken(text)}</Text>
    </Tap>
  );
  return (
    <Notice tone="red" text={`${t('tax.check_before_filing')}:`}>
      {bought.count > 0 &&
        link(t('tax.warn_no_eqaime', { count: bought.count, vat: money(bought.vat) }), () =>
          onShow({ register: 'purchases', only: 'no' }),
        )}
      {nameless.count > 0 && (
        <Text style={[kit.text, { color: TINT.red.fg }]}>
          {`${t('tax.warn_no_voen', { count: nameless.count })}: ${nameless.names.join(', ')}`}
        </Text>
      )}
      {untyped.count > 0 &&
        link(t('tax.warn_no_vat_type', { count: untyped.count }), () =>
          router.navigate(`${TAX}/vat-untyped?period=${period}`),
        )}
    </Notice>
  );
}

type RowProps = { row: VatReportRow; register: Shown['register']; onPress?: () => void };

export function RegisterRow({ row, register, onPress }: RowProps) {
  const { t } = useTranslation();
  return (
    <Tap onPress={onPress} style={[kit.card, { padding: 14, gap: 3 }]}>
      <View style={kit.row}>
        <Text style={[kit.strong, fonts.mono, kit.fill]}>
          {row.doc_no ?? row.doc_id.slice(0, 8)}
          {row.is_return && <Text style={{ color: colors.danger }}>{` (${t('tax.return')})`}</Text>}
        </Text>
        <Text style={kit.muted}>{fmtDate(row.date)}</Text>
      </View>
      <Text style={kit.text} numberOfLines={1}>
        {joined(row.counterparty ?? t('tax.party.individual'), row.voen)}
      </Text>
      {register === 'purchases' && (
        <Text style={kit.muted}>
          {`${t('tax.eqaime_no')}: ${row.eqaime_no ? joined(row.eqaime_no, fmtDate(row.eqaime_date)) : NONE}`}
        </Text>
      )}
      <View style={kit.row}>
        <Text style={[kit.muted, kit.fill]}>{unbroken(`${t('tax.net')}: ${money(row.net)}`)}</Text>
        <Text style={kit.strong}>{`${t('tax.vat')}: ${money(row.vat)}`}</Text>
      </View>
      <Kind row={row} register={register} />
    </Tap>
  );
}

function Kind({ row, register }: Pick<RowProps, 'row' | 'register'>) {
  const { t } = useTranslation();
  if (register === 'purchases') {
    return row.recoverable ? (
      <Pill label={t('tax.recoverable')} tone="green" />
    ) : (
      <Pill label={t('tax.not_recoverable')} tone="red" />
    );
  }
  if (register === 'zero') return <Pill label={codeText('tax.vat_type.', row.vat_type ?? 'none')} tone="grey" />;
  const type = row.doc_type ?? 'none';
  return <Pill label={codeText('tax.doc_type_', type)} tone={type === 'eqaime' ? 'green' : 'grey'} />;
}
