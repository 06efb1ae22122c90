import { useState } from 'react';

/** Counts how often a sheet has been opened. As its key the number makes each opening begin afresh. */
export function useOpenings(visible: boolean): number {
  const [last, setLast] = useState({ visible, times: 0 });
  if (visible !== last.visible) setLast({ visible, times: last.times + Number(visible) });
  return last.times;
}
