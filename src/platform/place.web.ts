import type { HostInstance } from 'react-native';
import type { Place } from './place';

export const placeOf = (element: HostInstance): Place | null => (element as unknown as Element).getBoundingClientRect();
