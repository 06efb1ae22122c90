import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { KeyboardRoom } from '@/platform/keyboard';
import { ChipSet } from '@/ui/chipSet';
import { kit } from '@/ui/styles';
import { useWorking } from '@/ui/working';
import { Amounts } from '@/workspaces/payroll/input/amounts';
import { Loans } from '@/workspaces/payroll/input/loans';
import { Retros } from '@/workspaces/payroll/input/retros';

const TABS = { variable_inputs: Amounts, loans: Loans, retro: Retros };
type Tab = keyof typeof TABS;

/** What the office enters between two payroll runs. */
export default function PayrollInputsScreen() {
  const { t } = useTranslation();
  const [tab, setTab] = useState<Tab>('variable_inputs');
  const working = useWorking();
  const Shown = TABS[tab];
  return (
    <KeyboardRoom style={kit.page}>
      <Shown
        tabs={
          <ChipSet
            tabs
            look="segment"
            options={Object.keys(TABS) as Tab[]}
            value={tab}
            onChange={setTab}
            labelOf={(one) => t(`mobile.hr2.w.pr.${one}`)}
            disabled={working}
          />
        }
      />
    </KeyboardRoom>
  );
}
