import { type ComponentProps, useState } from 'react';
import { joined } from '@/ui/format';
import { Rows } from '@/ui/longPage';
import type { InPlace } from '../stock';
import { Kpi, Kpis } from './kpis';
import { LocationPick } from './pick';
import { ReportPage } from './reportPage';
import { FactRow } from './rows';
import { useReport } from './useReport';

type Props<R extends InPlace> = {
  title: string;
  load: (location_id: string | null) => Promise<R[]>;
  /** The figures of a row. */
  figures: (one: R) => Pick<ComponentProps<typeof FactRow>, 'value' | 'tone' | 'facts'>;
};

/** The products, at one place or all, whose stock is not as it should be, and how many they are. */
export function StockReport<R extends InPlace>({ title, load, figures }: Props<R>) {
  const [location_id, setLocation] = useState<string | null>(null);
  const report = useReport({ location_id }, ({ location_id }) => load(location_id));
  const { data } = report;
  return (
    <ReportPage report={report} filters={<LocationPick value={location_id} onChange={setLocation} />}>
      {data && (
        <>
          <Kpis>
            <Kpi wide label={title} value={String(data.length)} tone="out" />
          </Kpis>
          <Rows
            rows={data}
            row={(one, first) => (
              <FactRow
                first={first}
                title={one.name_az}
                sub={joined(one.barcode, one.location_name)}
                {...figures(one)}
              />
            )}
          />
        </>
      )}
    </ReportPage>
  );
}
