import { useEffect } from 'react';
import { fetchSettings } from '@/core/company/settings';
import { remembered } from './memory';

const settings = remembered('pos_settings', fetchSettings);

/** The till's settings: the server's, else the last known ones; null on a phone that never had any. */
export const loadPosSettings = settings.load;

/** The same for a screen, which asks for them once when it opens. */
export function usePosSettings() {
  useEffect(() => void loadPosSettings(), []);
  return settings.useCopy((s) => s.data);
}
