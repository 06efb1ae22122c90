import { UserForm } from '@/workspaces/admin/access/userForm';

export default function NewUserScreen() {
  return <UserForm />;
}
