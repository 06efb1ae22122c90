import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import type { Amount } from '@/core/amount';
import { DateField } from '@/ui/dateField';
import { ChoiceChips } from '@/ui/form';
import { joined } from '@/ui/format';
import { useToday } from '@/ui/useDay';
import { useFresh } from '@/ui/useFresh';
import { faErr } from '@/workspaces/assets/errors';
import { DrillReport } from '@/workspaces/assets/report/drill';
import type { Part } from '@/workspaces/assets/report/slices';
import { fetchFaForecast, forecastPath, HORIZONS, type Horizon } from '@/workspaces/assets/reports';
import { catLabel } from '@/workspaces/assets/texts';

/** What will be depreciated in the next months or years, by category. */
export default function ForecastScreen() {
  const { t } = useTranslation();
  const today = useToday();
  const [day, setDay] = useState('');
  const [horizon, setHorizon] = useState<Horizon>('12m');
  const start = day || `${today.slice(0, 7)}-01`;
  const path = forecastPath(start, horizon);
  const answer = useFresh(() => fetchFaForecast(start, horizon), { question: path, focus: false, errorText: faErr });
  const { periods = [], rows = [], totals = {}, total = 0, details = [] } = answer.data ?? {};

  const partOf = (id: string, title: string, values: Record<string, Amount>, rest: Pick<Part, 'total' | 'assets'>) => ({
    id,
    title,
    groups: [{ figures: periods.map((period) => ({ id: period, label: period, value: values[period] ?? 0 })) }],
    ...rest,
  });
  const ofAll = () => Object.fromEntries(periods.map((one) => [one, rows.flatMap(({ assets }) => assets[one] ?? [])]));
  return (
    <DrillReport
      hint={t('mobile.fa3.rep_forecast_hint')}
      filters={
        <>
          <DateField sheet required label={t('mobile.fa3.from_month')} value={start} onChange={setDay} />
          <ChoiceChips
            options={HORIZONS}
            selected={horizon}
            onSelect={setHorizon}
            labelOf={(one) => t(`mobile.fa3.h${one}`)}
          />
        </>
      }
      path={path}
      file="amortizasiya-proqnozu"
      answer={answer}
      parts={[
        ...rows.map((row) => partOf(row.category_id ?? 'none', joined(row.code, catLabel(row)), row.values, row)),
        ...(rows.length > 0 ? [partOf('total', t('mobile.fa3.total'), totals, { total, assets: ofAll() })] : []),
      ]}
      details={details}
      figuresOf={(asset, period) => [
        { label: t('mobile.fa3.depreciation'), value: asset.values[period] },
        { label: t('mobile.fa3.total'), value: asset.total },
      ]}
    />
  );
}
