import { EmployeeForm } from '@/workspaces/hr/employee/masterForm';

export default function NewEmployee() {
  return <EmployeeForm />;
}
