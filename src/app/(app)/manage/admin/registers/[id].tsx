import { useLocalSearchParams } from 'expo-router';
import { RegisterForm } from '@/workspaces/admin/reference/placeForms';

export default function EditRegisterScreen() {
  const { id } = useLocalSearchParams<{ id: string }>();
  return <RegisterForm key={id} id={id} />;
}
