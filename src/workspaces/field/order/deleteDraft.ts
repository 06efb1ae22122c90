/*
 * Asks whether a draft order is to be deleted and returns what ask gives; the deleting itself is
 * left to the caller.
 */
import { i18n } from '@/i18n/i18n';
import { ask } from '@/ui/dialog';
import type { SalesOrder } from '@/workspaces/sales/orderRecord';

export const askDeleteDraft = ({ doc_no }: SalesOrder) =>
  ask({
    title: i18n.t('mobile.field.delete_draft_q', { doc: doc_no ?? '' }),
    message: i18n.t('mobile.field.delete_draft_body'),
    no: i18n.t('mobile.field.delete_draft_no'),
    yes: i18n.t('mobile.field.delete_draft_yes'),
    danger: true,
  });
