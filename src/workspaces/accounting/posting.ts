import { codeText } from '@/i18n/codeText';
import { i18n, textOf } from '@/i18n/i18n';
import { detailOf } from '@/ui/errors';

/** Why the server does not post an entry, or one of its lines. */
export type PostingError = {
  code: string;
  message: string;
  line?: number | null;
  account_code?: string | null;
  dimension?: string | null;
  accounts?: string[] | null;
  /** What the text of the code needs besides. */
  [field: string]: unknown;
};

export function postingErrorText(error: PostingError): string {
  const { code, message, line, account_code, dimension, accounts } = error;
  const text = textOf(`mobile.acc3.gl.err.${code}`, {
    ...error,
    account: account_code ?? '',
    dimension: dimension ?? '',
    defaultValue: codeText('mobile.acc3.tax4.err.', code, message), // such as a locked VAT month
    accounts: Array.isArray(accounts) ? accounts.join(', ') : '',
  });
  return line ? `${i18n.t('mobile.fin2.gl.line')} ${line}: ${text}` : text;
}

/** Why a posting was refused. Any other failure is thrown on. */
export function refusedFor(e: unknown): PostingError[] {
  const detail = detailOf(e);
  if (!detail.code) throw e;
  return Array.isArray(detail.errors) ? detail.errors : [detail as PostingError];
}
