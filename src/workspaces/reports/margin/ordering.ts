import { useTranslation } from 'react-i18next';
import type { Amount } from '@/core/amount';
import { ApiError } from '@/core/api';
import { ask, tell } from '@/ui/dialog';
import { NONE } from '@/ui/format';
import { useAction } from '@/ui/useAction';
import { useStay } from '@/ui/useStay';
import { useOpenDocument } from '../openDocument';
import { fetchDraftsWith, orderProduct } from '../productMargin';

type Draft = Awaited<ReturnType<typeof orderProduct>>;

/**
 * Asks before a product is ordered, with a `question` or when a draft has it already: the advice may not count that. While
 * the drafts are looked through, `asks` names the product.
 */
export function useMayOrder() {
  const { t } = useTranslation();
  const { busy: asks, run } = useAction();
  useStay(asks !== null);
  const mayOrder = async (product_id: string, question?: string): Promise<boolean> => {
    let may = false;
    await run(product_id, async () => {
      const drafts = await fetchDraftsWith(product_id).catch(() => []); // the order itself tells why there is no answer
      const no = drafts.map(({ doc_no }) => doc_no ?? NONE).join(', ');
      const message = [question, no && t('mobile.rep3.pm.in_draft', { no })].filter(Boolean).join('\n');
      const title = t('mobile.rep3.pm.po_create');
      may = !message || (await ask({ title, message, yes: title }));
    });
    return may;
  };
  return { asks, mayOrder };
}

/** Orders a product as a draft; null when somebody has to say first from whom. */
export async function draftOrder(product_id: string, qty: Amount, supplier_id?: string): Promise<Draft | null> {
  try {
    return await orderProduct(product_id, qty, supplier_id);
  } catch (e) {
    if (e instanceof ApiError && e.code === 'no_supplier') return null;
    throw e;
  }
}

/** What comes after `draftOrder`: the draft opens, or `noSupplier` lets the user choose a vendor. */
export function useDrafted(noSupplier: () => void) {
  const { t } = useTranslation();
  const open = useOpenDocument();
  return (draft: Draft | null) => {
    if (!draft) {
      tell(t('mobile.rep3.pm.need_supplier'));
      return noSupplier();
    }
    tell(t('mobile.rep3.pm.po_done', { no: draft.doc_no ?? NONE }));
    open('purchase_order', draft.id)?.();
  };
}
