/*
 * Opens the register form with no id, for a new register.
 */
import { RegisterForm } from '@/workspaces/admin/reference/placeForms';

export default function NewRegisterScreen() {
  return <RegisterForm />;
}
