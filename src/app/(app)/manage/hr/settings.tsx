import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { hasPerm, useAuthStore } from '@/core/session';
import { ChipSet } from '@/ui/chipSet';
import { useParams } from '@/ui/useParams';
import { Calculator } from '@/workspaces/payroll/rule/calculator';
import { RatesTab, useRates } from '@/workspaces/payroll/rule/ratesTab';
import { RulesTab } from '@/workspaces/payroll/rule/rulesTab';
import { SettingsTab, useSettings } from '@/workspaces/payroll/rule/settingsTab';

const TABS = {
  calculator: 'mobile.hr2.w.calculator',
  rates: 'mobile.hr2.w.statutory_rates',
  rules: 'mobile.hr2.w.pr.pay_rules',
  settings: 'mobile.hr2.w.settings',
} as const;
type Tab = keyof typeof TABS;

export default function PayrollSettingsScreen() {
  const { tab } = useParams();
  return <PayrollSettings key={tab} start={tab === 'rates' ? 'rates' : 'calculator'} />;
}

/** By what the payroll reckons. What is typed on a tab stays while another one shows. */
function PayrollSettings({ start }: { start: Tab }) {
  const { t } = useTranslation();
  const edits = useAuthStore(({ claims }) => hasPerm(claims, 'hr.settings'));
  const [tab, setTab] = useState<Tab>(start);
  const rates = useRates(tab === 'rates');
  const settings = useSettings(tab === 'settings');
  const open = (next: Tab) => {
    rates.refuse(null);
    settings.refuse(null);
    setTab(next);
  };
  const head = (
    <ChipSet
      tabs
      look="tint"
      options={Object.keys(TABS) as Tab[]}
      value={tab}
      onChange={open}
      labelOf={(one) => t(TABS[one])}
      disabled={rates.busy !== null || settings.busy !== null}
    />
  );
  if (tab === 'rates') return <RatesTab head={head} record={rates} edits={edits} />;
  if (tab === 'settings') return <SettingsTab head={head} record={settings} edits={edits} />;
  return tab === 'rules' ? <RulesTab head={head} edits={edits} /> : <Calculator head={head} />;
}
