/*
 * Switches between three lists by a strip of tabs. The selected key picks the list component, and
 * the strip is handed to that component as its head.
 */
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { ChipSet } from '@/ui/chipSet';
import { Components, Departments, Positions } from '@/workspaces/hr/org/lists';

/**
 * NAMES must have the same keys, since each tab's label is looked up there.
 */
const TABS = { departments: Departments, positions: Positions, components: Components };
type Tab = keyof typeof TABS;
const NAMES = {
  departments: 'mobile.hr2.w.departments',
  positions: 'mobile.hr2.w.positions',
  components: 'mobile.hr2.w.salary_components',
} as const;

/** What the company's staff is divided into, and what is paid besides the salary. */
export default function OrganisationScreen() {
  const { t } = useTranslation();
  const [tab, setTab] = useState<Tab>('departments');
  // JSX needs a capitalised name to treat a variable as a component. Changing tabs swaps the
  // component type, so the list left behind unmounts and loses its state.
  const Shown = TABS[tab];
  return (
    <Shown
      head={
        <ChipSet
          tabs
          look="segment"
          options={Object.keys(TABS) as Tab[]}
          value={tab}
          onChange={setTab}
          labelOf={(one) => t(NAMES[one])}
        />
      }
    />
  );
}
