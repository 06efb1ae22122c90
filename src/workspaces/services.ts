import { jobCare } from '@/core/outbox';
import { workspaceCalls } from '@/core/workspaceCalls';
import { actionIsSettled } from './courier/actions';
import { isTracking, stopTracking } from './courier/tracking';
import { requestIsSettled } from './field/toOffice/newCustomer';
import { movementIsBooked } from './pos/shift/moveCash';
import { closingIsSettled, openingIsSettled } from './pos/shiftStore';

// Each module is read when its function is first called: nothing of it is needed at the start.
jobCare.shift_open = { isSettled: (...asked) => openingIsSettled(...asked) };
jobCare.shift_close = { isSettled: (write) => closingIsSettled(write) };
jobCare.cash_adjustment = { isBooked: (...asked) => movementIsBooked(...asked) };
jobCare.create_customer_request = { isSettled: (request) => requestIsSettled(request) };
for (const kind of ['courier_depart', 'courier_delivered', 'courier_returned']) {
  jobCare[kind] = { isSettled: (write) => actionIsSettled(kind, write) };
}

Object.assign(workspaceCalls, { isTracking, stopTracking });
