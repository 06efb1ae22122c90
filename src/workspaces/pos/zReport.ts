import { useState } from 'react';
import { i18n } from '@/i18n/i18n';
import { tell } from '@/ui/dialog';
import { shareZReport } from './shifts';

/** Hands on a shift's Z report, and says so when that fails. */
export function useZReport() {
  const [sharing, setSharing] = useState(false);
  const share = async (id: string) => {
    setSharing(true);
    await shareZReport(id).catch((e) => {
      tell(i18n.t('mobile.pos2.shifts.z_report'), (e as Error).message || i18n.t('mobile.pos2.offline_error'));
    });
    setSharing(false);
  };
  return { sharing, share };
}
