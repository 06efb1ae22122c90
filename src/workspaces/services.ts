import { jobCare } from '@/core/outbox';
import { useAuthStore } from '@/core/session';
import { workspaceCalls } from '@/core/workspaceCalls';
import { scanIsSettled } from '@/workspaces/assets/scans';
import { findingIsOvertaken, mechanicActionIsSettled } from '@/workspaces/avto/mechanicActions';
import { actionIsSettled } from '@/workspaces/courier/actions';
import { isTracking, stopTracking } from '@/workspaces/courier/tracking';
import { requestIsSettled } from '@/workspaces/field/newCustomer';
import { movementIsBooked } from '@/workspaces/pos/moveCash';
import { closingIsSettled, openingIsSettled } from '@/workspaces/pos/shiftStore';
import { namesOf } from '@/workspaces/unsent';

// Each module is read when its function is first called: nothing of it is needed at the start.
jobCare.shift_open = { isSettled: (...asked) => openingIsSettled(...asked) };
jobCare.shift_close = { isSettled: (write) => closingIsSettled(write) };
jobCare.cash_adjustment = { isBooked: (...asked) => movementIsBooked(...asked) };
jobCare.create_customer_request = { isSettled: (request) => requestIsSettled(request) };
jobCare.fa_count_scan = { isSettled: (scan) => scanIsSettled(scan) };
for (const kind of ['courier_depart', 'courier_delivered', 'courier_returned']) {
  jobCare[kind] = { isSettled: (...asked) => actionIsSettled(kind, ...asked) };
}
for (const kind of ['avto_timer', 'avto_inspection']) {
  jobCare[kind] = {
    isSettled: (write) => mechanicActionIsSettled(kind, write),
    isOvertaken: (write, saw) => findingIsOvertaken(write, saw),
  };
}

Object.assign(workspaceCalls, {
  isTracking, // read now: its module defines the task for which the system may start the app
  stopTracking,
  namesOf: (...jobs: Parameters<typeof namesOf>) => namesOf(...jobs),
} satisfies typeof workspaceCalls);

// However a session ends: nobody's way is recorded who has not signed in.
useAuthStore.subscribe((now, before) => {
  if (before.accessToken && !now.accessToken) stopTracking().catch(() => {});
});
