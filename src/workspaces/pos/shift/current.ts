import { shiftSyncPending, useShiftStore } from '../shiftStore';
import { getCurrentShift, type Shift } from '../shifts';

/** The shift with what has been sold in it: the server's, or the phone's own while its opening waits to be sent. */
export async function shiftToClose(): Promise<Shift | null> {
  const { shift } = useShiftStore.getState();
  if (shift && (await shiftSyncPending())) return shift;
  try {
    return (await getCurrentShift()) ?? shift;
  } catch (e) {
    if (shift) return shift;
    throw e;
  }
}
