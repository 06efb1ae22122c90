/*
 * Passes the route's id to the leave type form and keys the form by it, so another id starts with
 * fresh state.
 */
import { useParams } from '@/ui/useParams';
import { LeaveTypeForm } from '@/workspaces/hr/leave/typeForm';

export default function LeaveTypeScreen() {
  const { id } = useParams();
  return <LeaveTypeForm key={id} id={id} />;
}
