import { useParams } from '@/ui/useParams';
import { CountScreen } from '@/workspaces/inventory/count/countScreen';

export default function CountSessionScreen() {
  const { id } = useParams<{ id: string }>();
  return <CountScreen key={id} id={id} />; // another count never gets the rows of this one
}
