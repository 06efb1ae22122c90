import { workspaceCalls } from '@/core/workspaceCalls';
import { isTracking, stopTracking } from './courier/tracking';

Object.assign(workspaceCalls, { isTracking, stopTracking });
