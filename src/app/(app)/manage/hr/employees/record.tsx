import { useTranslation } from 'react-i18next';
import { codeText } from '@/i18n/codeText';
import { fmtDate, joined } from '@/ui/format';
import { PageState } from '@/ui/pageState';
import { useFresh } from '@/ui/useFresh';
import { useParams } from '@/ui/useParams';
import { type Section, type Side, sectionOf } from '@/workspaces/hr/employee/forms';
import { RecordForm } from '@/workspaces/hr/employee/recordForm';
import { fetchEmployee } from '@/workspaces/hr/employees';
import { hrErr } from '@/workspaces/hr/errors';
import { fetchLeaveTypes } from '@/workspaces/hr/leaveTypes';
import { fetchSalaryComponents } from '@/workspaces/hr/organisation';
import { type Contract, fetchRecords } from '@/workspaces/hr/records';

type Loaded = Side & { contract?: Contract };
/** The employee, and what this form chooses from: a list that did not come is not an empty one. */
async function load(id: string, section: Section, rowId?: string): Promise<Loaded> {
  const [employee, components, leaveTypes, contracts] = await Promise.all([
    fetchEmployee(id),
    section === 'components' ? fetchSalaryComponents() : [],
    section === 'unused-vacation' ? fetchLeaveTypes() : [],
    section === 'terminate' ? fetchRecords('contracts', id).catch(() => []) : [],
  ]);
  return { employee, components, leaveTypes, contract: contracts.find((one) => one.id === rowId) };
}

/** A new dated record of an employee. */
export default function EmployeeRecordScreen() {
  const { t } = useTranslation();
  const { id = '', section: named, rowId } = useParams();
  const section = sectionOf(named);
  const question = `${id} ${section} ${rowId}`;
  const { data, error, reload } = useFresh(() => load(id, section, rowId), {
    question,
    focus: false,
    errorText: hrErr,
  });
  if (!data) return <PageState error={error} onRetry={() => reload()} />;
  const { contract, employee } = data;
  const until = contract && (contract.end_date ? fmtDate(contract.end_date) : t('mobile.hr2.w.open_ended'));
  const about = {
    terminate:
      contract &&
      joined(
        contract.contract_no,
        codeText('mobile.hr2.w.types.', contract.contract_type),
        `${fmtDate(contract.start_date)} → ${until}`,
      ),
    status: `${t('mobile.hr2.w.status')}: ${codeText('mobile.hr2.w.statuses.', employee.employment_status)}`,
    components: data.components.length === 0 ? t('mobile.hr2.w.no_components_hint') : null,
  }[section as string];
  return <RecordForm key={question} section={section} side={data} rowId={rowId} about={about} />;
}
