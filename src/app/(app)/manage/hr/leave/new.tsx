/*
 * Mounts the shared leave request form in its "hr" mode and holds no state itself.
 */
import { LeaveRequestForm } from '@/workspaces/hr/leave/requestForm';

export default function NewLeaveForEmployee() {
  return <LeaveRequestForm mode="hr" />;
}
