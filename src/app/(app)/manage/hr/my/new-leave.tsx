/*
 * Mounts the shared leave request form in its "self" mode, with nothing taken from the route.
 */
import { LeaveRequestForm } from '@/workspaces/hr/leave/requestForm';

export default function NewOwnLeave() {
  return <LeaveRequestForm mode="self" />;
}
