/*
 * Mounts the shared trip form with its own flag set, the one input it gets here.
 */
import { TripForm } from '@/workspaces/hr/trip/tripForm';

export default function NewOwnTrip() {
  return <TripForm own />;
}
