import { useTranslation } from 'react-i18next';
import { codeText } from '@/i18n/codeText';
import { Note } from '@/ui/cards';
import { fmtDate, fmtDateTime, money } from '@/ui/format';
import { Notice } from '@/ui/notice';
import { Pair } from '@/ui/pair';
import { Panel } from '@/ui/panel';
import type { OpeningAdvance, OpeningAdvancePreview } from '../accounts';

/** What the server says about one fault or risk of a document. */
export const toldText = ({ code, message }: { code: string; message: string }) =>
  codeText('mobile.cust3.oa.err.', code, message);

/** What posting the document would change. */
export function CheckCard({ preview }: { preview: OpeningAdvancePreview }) {
  const { t } = useTranslation();
  const [item] = preview.items;
  if (!item) return null;
  return (
    <Panel title={t('mobile.cust3.oa.check_title')} gap={2}>
      <Pair
        label={t('mobile.cust3.oa.balance')}
        value={`${money(item.balance_before)} → ${money(item.balance_after)}`}
      />
      <Pair label={t('mobile.cust3.oa.shelf')} value={money(item.shelf_value)} />
      <Pair
        label={t('mobile.cust3.oa.net')}
        value={`${money(item.net_before)} → ${money(item.net_after)}`}
        bold="both"
      />
      {preview.warnings.map((warning) => (
        <Notice key={warning.code} tone="orange" icon="alert-outline" text={toldText(warning)} />
      ))}
    </Panel>
  );
}

/** How much of a posted advance has been used, and where the customer stands now. */
export function FiguresCard({ doc }: { doc: OpeningAdvance }) {
  const { t } = useTranslation();
  const now = doc.customer_now;
  return (
    <Panel gap={2}>
      <Pair label={t('mobile.cust3.oa.applied')} value={money(doc.applied ?? 0)} bold="both" />
      <Pair label={t('mobile.cust3.oa.balance')} value={money(now?.balance)} />
      <Pair label={t('mobile.cust3.oa.shelf')} value={money(now?.shelf)} />
      <Pair label={t('mobile.cust3.oa.net')} value={money(now?.net)} />
      <Pair label={t('mobile.cust3.oa.gl')} value={t('mobile.cust3.oa.gl_text', { v: money(doc.amount) })} stacked />
    </Panel>
  );
}

export function HistoryCard({ doc }: { doc: OpeningAdvance }) {
  const { t } = useTranslation();
  const by = (at: string, name: string | null) => ({ at: fmtDateTime(at), by: name || '—' });
  const receipt = doc.payment_doc_no && ` · ${t('mobile.cust3.oa.receipt', { no: doc.payment_doc_no })}`;
  const made = doc.journals.map((one) => `${one.doc_no || '—'} (${fmtDate(one.date)})`).join(', ');
  const entries = made && `${t('mobile.cust3.oa.journals')}: ${made}`;
  return (
    <Panel title={t('mobile.cust3.oa.history')}>
      {doc.created_at && <Note>{t('mobile.cust3.oa.h_created', by(doc.created_at, doc.created_by_name))}</Note>}
      {doc.posted_at && (
        <Note>{t('mobile.cust3.oa.h_posted', by(doc.posted_at, doc.posted_by_name)) + (receipt || '')}</Note>
      )}
      {doc.reversed_at && (
        <Note tint="red">
          {t('mobile.cust3.oa.reversed_note', {
            ...by(doc.reversed_at, doc.reversed_by_name),
            reason: doc.reversal_reason ?? '',
          })}
        </Note>
      )}
      {!!entries && <Note>{entries}</Note>}
    </Panel>
  );
}
