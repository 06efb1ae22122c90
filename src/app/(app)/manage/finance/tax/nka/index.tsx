import { useRouter } from 'expo-router';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import { hasPerm, useAuthStore } from '@/core/session';
import { tell } from '@/ui/dialog';
import { money } from '@/ui/format';
import { AddButton } from '@/ui/listKit';
import { MonthStepper } from '@/ui/monthPicker';
import { Notice } from '@/ui/notice';
import { Pair } from '@/ui/pair';
import { Panel } from '@/ui/panel';
import { Pill } from '@/ui/rows';
import { kit } from '@/ui/styles';
import { Tap } from '@/ui/tap';
import { colors, fonts } from '@/ui/theme';
import { useFresh } from '@/ui/useFresh';
import { ReceiptsField } from '@/workspaces/tax/cashRegister/receiptsField';
import { fetchNka, type NkaRow, type NkaUploadResult, nkaPath, nkaUploadPath } from '@/workspaces/tax/cashRegisters';
import { PeriodPage, useMonth } from '@/workspaces/tax/periodPage';
import { UploadButton } from '@/workspaces/tax/uploadButton';

const HERE = '/manage/finance/tax/nka';

/** What each cash register has sold in a month, by the books and by its own receipts. */
export default function CashRegisterReconciliation() {
  const { t } = useTranslation();
  const [period, setPeriod] = useMonth();
  const edits = useAuthStore(({ claims }) => hasPerm(claims, 'finance.tax_reports.edit'));
  const report = useFresh(() => fetchNka(period), { question: period });
  const [unknown, setUnknown] = useState({ period, names: [] as string[] });
  const uploaded = ({ rows, unknown_registers: names }: NkaUploadResult) => {
    setUnknown({ period, names });
    tell(t('mobile.tax4.nka_loaded', { count: rows }));
  };
  return (
    <PeriodPage
      report={report}
      above={edits && <AddButton label={t('mobile.hubu.nka_new')} to={`${HERE}/new`} />}
      stepper={<MonthStepper period={period} onChange={setPeriod} />}
      files={{ path: nkaPath(period), name: `nka-${period}` }}
      head={
        <>
          {edits && (
            <UploadButton
              label={t('tax.upload_receipts')}
              path={nkaUploadPath(period)}
              reload={report.reload}
              onDone={uploaded}
            />
          )}
          <Text style={kit.muted}>{t('tax.nka_hint')}</Text>
          {unknown.period === period && unknown.names.length > 0 && (
            <Notice tone="orange" text={`${t('tax.unknown_registers')}: ${unknown.names.join(', ')}`} />
          )}
        </>
      }
    >
      {(rows) => (
        <>
          {rows.length === 0 && <Text style={[kit.muted, { textAlign: 'center' }]}>{t('tax.no_registers')}</Text>}
          {rows.map((row) => (
            <Register
              key={`${period} ${row.register_id}`}
              row={row}
              period={period}
              edits={edits}
              reload={report.reload}
            />
          ))}
        </>
      )}
    </PeriodPage>
  );
}

type Props = { row: NkaRow; period: string; edits: boolean; reload: () => Promise<unknown> };

function Register({ row, period, edits, reload }: Props) {
  const { t } = useTranslation();
  const router = useRouter();
  const { register_id, name, nka_serial, difference } = row;
  return (
    <Panel>
      <Tap onPress={() => router.navigate(`${HERE}/${encodeURIComponent(register_id)}`)}>
        <Text style={[kit.title, { color: colors.primary }]}>{name}</Text>
        {nka_serial && <Text style={[kit.muted, fonts.mono]}>{nka_serial}</Text>}
      </Tap>
      <Pair bold="value" label={t('tax.tarquen_sales')} value={money(row.tarquen)} />
      {edits ? (
        <ReceiptsField row={row} period={period} reload={reload} />
      ) : (
        <Pair bold="value" label={t('tax.nka_receipts')} value={money(row.nka)} />
      )}
      <Pair
        label={t('mobile.acc3.tax4.diff')}
        value={
          <Pill label={money(difference)} tone={difference !== null && Number(difference) === 0 ? 'green' : 'red'} />
        }
      />
    </Panel>
  );
}
