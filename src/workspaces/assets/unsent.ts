import { textOf } from '@/i18n/i18n';
import { type Kinds, refusalText } from '@/ui/toldJobs';
import { faErr } from './errors';
import type { ScanWrite } from './scans';
import { countPath } from './texts';

/** What somebody has counted without a network. */
export const ASSET_WRITES: Kinds = {
  fa_count_scan: ({ count_id, code }: ScanWrite, refused) => ({
    name: `${textOf('mobile.fa.scan_of')}: ${code}`,
    reason: refusalText(refused, faErr),
    action: { label: textOf('mobile.fa.open_count'), opens: countPath(count_id) },
  }),
};
