import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { ChipSet } from '@/ui/chipSet';
import { Board } from '@/workspaces/hr/timesheet/board';
import { Corrections } from '@/workspaces/hr/timesheet/corrections';

const TABS = ['control_board', 'corrections'] as const;

/** The working time of all employees: a month's timesheets, and what they want changed in them. */
export default function Timesheets() {
  const { t } = useTranslation();
  const [tab, setTab] = useState<(typeof TABS)[number]>(TABS[0]);
  const Tab = tab === 'corrections' ? Corrections : Board;
  return (
    <Tab
      tabs={
        <ChipSet
          tabs
          look="tint"
          options={TABS}
          value={tab}
          onChange={setTab}
          labelOf={(one) => t(`mobile.hr2.w.ts.${one}`)}
        />
      }
    />
  );
}
