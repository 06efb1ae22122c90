import { useLocalSearchParams } from 'expo-router';
import { CostDocView } from '@/workspaces/costing/doc/docView';

export default function MethodChangeScreen() {
  const { id } = useLocalSearchParams<{ id: string }>();
  return <CostDocView key={id} id={id} kind="method" />;
}
