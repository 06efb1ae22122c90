import type { TFunction } from 'i18next';
import { IdError } from '@/core/paths';
import { codeText } from '@/i18n/codeText';
import { i18n } from '@/i18n/i18n';
import { detailOf, errorText } from '@/ui/errors';

/** What keeps a car from being put on sale; "doc_missing:title" names the paper. */
export function blockerText(t: TFunction, code: string): string {
  const [kind, doc] = code.split(':');
  return kind === 'doc_missing' && doc !== undefined
    ? t('avto.blk_doc_missing', { doc: codeText('avto.doc_', doc) })
    : codeText('avto.blk_', code);
}

/** An address without an id names nothing that there could be. */
const unanswered = (e: unknown) => (e instanceof IdError ? i18n.t('avto.not_found') : String(e));

/** What a failure is called on every screen of the dealership. */
export function avtoErr(e: unknown): string {
  const { code, blockers } = detailOf(e);
  if (code === 'sale_not_ready' && Array.isArray(blockers) && blockers.length > 0) {
    const why = blockers.map((blocker) => blockerText(i18n.t, String(blocker))).join(', ');
    return `${i18n.t('avto.err_sale_not_ready')}: ${why}`;
  }
  return errorText(e, { keys: (name) => [`avto.err_${name}`], none: unanswered });
}
