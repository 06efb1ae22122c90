import { useParams } from '@/ui/useParams';
import { EmployeeForm } from '@/workspaces/hr/employee/masterForm';

export default function EditEmployee() {
  const { id } = useParams<{ id: string }>();
  return <EmployeeForm key={id} id={id} />;
}
