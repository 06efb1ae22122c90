import { up } from '@/core/up';
import { isTracking, stopTracking } from './courier/tracking';

Object.assign(up, { isTracking, stopTracking });
