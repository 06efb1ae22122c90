import { useParams } from '@/ui/useParams';
import { sectionOf } from '@/workspaces/hr/employee/forms';
import { RecordForm } from '@/workspaces/hr/employee/recordForm';

export default function EmployeeRecordScreen() {
  const { id = '', section: named, rowId } = useParams();
  const section = sectionOf(named);
  return <RecordForm key={`${id} ${section} ${rowId}`} id={id} section={section} rowId={rowId} />;
}
