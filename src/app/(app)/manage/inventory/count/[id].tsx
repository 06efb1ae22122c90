import { useLocalSearchParams } from 'expo-router';
import { CountScreen } from '@/workspaces/inventory/count/countScreen';

export default function CountSessionScreen() {
  const { id } = useLocalSearchParams<{ id: string }>();
  return <CountScreen key={id} id={id} />; // another count never gets the rows of this one
}
