import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { hasPerm, useAuthStore } from '@/core/session';
import { ChipSet } from '@/ui/chipSet';
import { YearStepper } from '@/ui/monthPicker';
import { useToday } from '@/ui/useDay';
import { YearDays } from '@/workspaces/hr/year/days';
import { Holidays } from '@/workspaces/hr/year/holidays';
import { Norms } from '@/workspaces/hr/year/norms';

const TABS = { calendar: YearDays, holidays: Holidays, norm_hours: Norms };
type Tab = keyof typeof TABS;

/** Which days are worked in a year, and how many hours that makes. */
export default function WorkingCalendarScreen() {
  const { t } = useTranslation();
  const thisYear = Number(useToday().slice(0, 4));
  const [chosen, setYear] = useState<number | null>(null); // null: this year
  const [tab, setTab] = useState<Tab>('calendar');
  const edits = useAuthStore(({ claims }) => hasPerm(claims, 'hr.settings'));
  const year = chosen ?? thisYear;
  const Shown = TABS[tab];
  return (
    <Shown
      year={year}
      edits={edits}
      head={
        <>
          <YearStepper year={year} onChange={setYear} />
          <ChipSet
            tabs
            look="segment"
            options={Object.keys(TABS) as Tab[]}
            value={tab}
            onChange={setTab}
            labelOf={(one) => t(`mobile.hr2.w.${one}`)}
          />
        </>
      }
    />
  );
}
