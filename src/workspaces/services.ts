import { jobCare } from '@/core/outbox';
import { workspaceCalls } from '@/core/workspaceCalls';
import { isTracking, stopTracking } from './courier/tracking';
import { movementCare } from './pos/shift/moveCash';
import { closingCare, openingCare } from './pos/shiftStore';

// Each module is read when its function is first called: nothing of it is needed at the start.
jobCare.shift_open = { isSettled: (job) => openingCare.isSettled(job) };
jobCare.shift_close = { isSettled: (job) => closingCare.isSettled(job) };
jobCare.cash_adjustment = { send: (job) => movementCare.send(job) };

Object.assign(workspaceCalls, { isTracking, stopTracking });
