import { textOf } from '@/i18n/i18n';
import type { Kinds } from '@/ui/toldJobs';
import type { ScanWrite } from './scans';
import { countPath } from './texts';

/** What somebody has counted without a network. */
export const ASSET_WRITES: Kinds = {
  fa_count_scan: ({ count_id, code }: ScanWrite) => ({
    name: `${textOf('mobile.fa.scan_of')}: ${code}`,
    action: { label: textOf('mobile.fa.open_count'), opens: countPath(count_id) },
  }),
};
