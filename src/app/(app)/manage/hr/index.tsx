import type { ParseKeys } from 'i18next';
import { useTranslation } from 'react-i18next';
import { MENU_PERMS } from '@/core/accessTables';
import { Hub, type HubItem } from '@/ui/hub';

const TILES: [page: string, icon: HubItem['icon'], title: ParseKeys][] = [
  ['my', 'account-circle-outline', 'mobile.hr2.hub.my'],
  ['employees', 'badge-account-horizontal-outline', 'mobile.mgmt.hub_hr_employees'],
  ['org', 'sitemap-outline', 'mobile.hr2.w.nav.organization'],
  ['calendar', 'calendar-month-outline', 'mobile.hr2.w.nav.calendar'],
  ['settings', 'cog-outline', 'mobile.hr2.w.nav.settings'],
  ['attendance', 'account-check-outline', 'mobile.hr2.x.att.title'],
  ['timesheets', 'calendar-check-outline', 'mobile.hr2.w.nav.timesheets'],
  ['leave', 'beach', 'mobile.hr2.hub.leave'],
  ['trips', 'airplane', 'mobile.hr2.w.nav.trips'],
  ['earnings', 'chart-line', 'mobile.hr2.w.nav.earnings'],
  ['payroll', 'calculator-variant-outline', 'mobile.hr2.w.nav.payroll'],
  ['payslips', 'file-document-outline', 'mobile.hr2.x.ps.title'],
  ['salary', 'cash-multiple', 'mobile.mgmt.hub_hr_salary'],
  ['advances', 'hand-coin-outline', 'mobile.hr2.hub.advances'],
  ['salary-dashboard', 'view-dashboard-outline', 'mobile.hr2.x.sd.title'],
  ['tax-payroll', 'bank-outline', 'mobile.hr2.x.tax.title'],
];

/** A tile for each area of staff and payroll that the user may open. */
export default function HrHub() {
  const { t } = useTranslation();
  const items = TILES.map(([page, icon, title]) => {
    const href = `/manage/hr/${page}` as HubItem['href'];
    return { href, icon, title: t(title), perms: MENU_PERMS[href] };
  });
  return <Hub items={items} />;
}
