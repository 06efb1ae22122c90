import type { Href } from 'expo-router';
import { useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { type FlatList, Text, View } from 'react-native';
import { query } from '@/core/paths';
import { sameRows } from '@/core/sameFields';
import { ChipSet } from '@/ui/chipSet';
import { NONE } from '@/ui/format';
import { ListFrame } from '@/ui/listFrame';
import { MonthStepper } from '@/ui/monthPicker';
import { kit } from '@/ui/styles';
import { Tap } from '@/ui/tap';
import { useFresh } from '@/ui/useFresh';
import { useLink } from '@/ui/useLink';
import { OfficialFormButton } from '@/workspaces/tax/officialFormButton';
import { PeriodHead, useMonth } from '@/workspaces/tax/periodPage';
import { TaxLock } from '@/workspaces/tax/taxLock';
import { fetchVatReport, type VatReportRow, vatReportPath } from '@/workspaces/tax/vat';
import { Declaration, Deposit, RegisterRow, Warnings } from '@/workspaces/tax/vatReport/cards';
import { REGISTERS, rowsOf, type Shown } from '@/workspaces/tax/vatReport/registers';

const HERE = '/manage/finance/tax/vat';

/** The VAT of a month: its declaration, the deposit account, and the documents behind them. */
export default function VatReportScreen() {
  const { t } = useTranslation();
  const link = useLink();
  const [period, setPeriod] = useMonth();
  const [shown, setShown] = useState<Shown>({ register: 'sales', only: null });
  const { register, only } = shown;
  const report = useFresh(() => fetchVatReport(period), { question: period });
  const { data } = report;
  const list = useRef<FlatList>(null);
  const top = useRef(0);
  const lead = (what: Shown) => {
    setShown(what);
    list.current?.scrollToOffset({ offset: top.current }); // the documents stand far below what leads to them
  };
  const open = ({ doc_id }: VatReportRow) => {
    const back = query({ back: `${HERE}?period=${period}` });
    const id = encodeURIComponent(doc_id);
    return link(
      (register === 'purchases' ? `/manage/finance/tax/purchase/${id}${back}` : `/manage/sales/${id}`) as Href,
    );
  };
  return (
    <ListFrame
      ref={list}
      items={data && rowsOf(data, shown)}
      keyOf={(row, i) => `${row.doc_id} ${i}`}
      row={(row) => <RegisterRow row={row} register={register} onPress={open(row)} />}
      head={
        <>
          <PeriodHead
            stepper={<MonthStepper period={period} onChange={setPeriod} />}
            files={{ path: vatReportPath(period), name: `edv-${period}` }}
            head={<OfficialFormButton form="EDV" period={period} />}
          />
          {data && (
            <>
              <TaxLock
                tax="vat"
                period={period}
                report={data}
                reload={report.reload}
                still={async () => sameRows((await fetchVatReport(period)).declaration, data.declaration)}
              />
              {data.locked && <Text style={kit.muted}>{t('tax.locked_snapshot')}</Text>}
              <Declaration lines={data.declaration} onShow={lead} />
              <Deposit deposit={data.deposit} period={period} />
              {data.warnings && <Warnings warnings={data.warnings} period={period} onShow={lead} />}
              <View style={{ gap: 10 }} onLayout={(e) => (top.current = e.nativeEvent.layout.y)}>
                <ChipSet
                  tabs
                  look="segment"
                  options={REGISTERS}
                  value={register}
                  onChange={(one) => setShown({ register: one, only: null })}
                  labelOf={(one) => t(`tax.reg.${one}`)}
                />
                {only && (
                  <Tap onPress={() => setShown({ register, only: null })}>
                    <Text style={kit.link}>{`✕ ${t('tax.clear_filter')}`}</Text>
                  </Tap>
                )}
              </View>
            </>
          )}
        </>
      }
      error={report.error}
      errorAbove
      empty={NONE}
      refreshing={report.refreshing}
      onRefresh={() => report.reload(true)}
    />
  );
}
