import type { Refused } from '@/core/outbox';
import { textOf } from '@/i18n/i18n';
import { fmtDateTime, serverQty } from '@/ui/format';
import { numberOf } from '@/ui/numbers';
import { type Kinds, refusalText } from '@/ui/toldJobs';
import { mfgErr } from './errors';
import type { FloorAction } from './shopfloor';

function reasonOf(refused: Refused, operator?: string): string | undefined {
  if (typeof refused === 'string') return undefined;
  // Only the operator's pass is refused, and his next one serves it.
  if (refused.code.startsWith('operator_pass_')) return textOf('mobile.mfg2.floor3.waits_for_pin', { operator });
  return refusalText(refused, mfgErr);
}

type Write = FloorAction & { wo_id: string; operator?: string };
type Lot = { lot_no: string; qty: string };
/** What operators have done at this terminal, so that it can be entered anew: what, how much, who and when. */
export const FLOOR_WRITES: Kinds = {
  floor_action: ({ wo_id, action, body, operator }: Write, refused) => {
    const { qty_good: good, qty_scrap: scrap, minutes, occurred_at } = body as Record<string, string>;
    const some = (label: string, n: string | null) => numberOf(n) > 0 && `${label} ${serverQty(n)}`;
    return {
      name: textOf(`mobile.mfg2.floor.${action}`),
      reason: reasonOf(refused, operator),
      more: [
        some(textOf('mobile.mfg2.floor.good'), good),
        some(textOf('mobile.mfg2.floor.scrap'), scrap),
        some(textOf('mobile.mfg2.floor.actual_minutes'), minutes),
        ...((body.lots as Lot[] | undefined) ?? []).map(({ lot_no, qty }) => `${lot_no}: ${serverQty(qty)}`),
        operator,
        fmtDateTime(occurred_at),
      ],
      action: {
        label: textOf('mobile.mfg2.floor3.open_op'),
        opens: { pathname: '/manufacturing/shopfloor/[woId]', params: { woId: wo_id } },
      },
    };
  },
};
