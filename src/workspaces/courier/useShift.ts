import { useEffect, useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { tell } from '@/ui/dialog';
import { ownText } from '@/ui/errors';
import { type CourierShift, fetchShift, setShift as postShift } from './calls';
import {
  hasBackgroundPermission,
  isTracking,
  resumeTracking,
  startHeartbeat,
  startTracking,
  stopTracking,
} from './tracking';

/** The courier's shift with the reports of his position. `asking` waits for his answer to what is collected. */
export function useShift() {
  const { t } = useTranslation();
  const [shift, setShift] = useState<CourierShift | null>(null);
  const [busy, setBusy] = useState(false);
  const [asking, setAsking] = useState(false);
  const asked = useRef<{ answer: Promise<boolean>; give: (agreed: boolean) => void }>(null);

  const changes = useRef(0);
  const load = async () => {
    const before = changes.current;
    const now = await fetchShift().catch(() => null);
    if (!now || before !== changes.current) return; // he has begun or ended it meanwhile
    setShift(now);
    if (now.on_shift) resumeTracking().catch(() => {});
    else if (await isTracking()) stopTracking();
  };
  const on = shift?.on_shift ?? false;
  useEffect(() => (on ? startHeartbeat() : undefined), [on]);

  const disclose = async () => {
    if (await hasBackgroundPermission()) return true;
    if (!asked.current) {
      let give = (_: boolean) => {};
      const answer = new Promise<boolean>((resolve) => {
        give = resolve;
      });
      asked.current = { answer, give };
      setAsking(true);
    }
    return asked.current.answer; // the shift's start and a departure with everything may both wait for it
  };
  const answer = (agreed: boolean) => {
    setAsking(false);
    asked.current?.give(agreed);
    asked.current = null;
  };

  /** Starts the reports; false when the phone gives no position at all. `started` runs before the hint about the rest. */
  const track = async (started: () => Promise<unknown> = async () => {}) => {
    const result = await startTracking({ askBackground: await disclose() });
    if (result === 'denied') {
      tell(t('mobile.courier.loc_denied', { context: 'android' }));
      return false;
    }
    await started();
    if (result === 'background_denied') tell(t('mobile.courier.loc_background', { context: 'android' }));
    return true;
  };

  const toggle = async () => {
    if (!shift || busy) return;
    changes.current++;
    setBusy(true);
    try {
      if (shift.on_shift) {
        await stopTracking();
        setShift(await postShift(false));
      } else await track(async () => setShift(await postShift(true)));
    } catch (e) {
      tell(ownText(e));
    }
    changes.current++;
    setBusy(false);
  };
  return { shift, busy, load, toggle, track, asking, answer };
}
