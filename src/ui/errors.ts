import { ApiError } from '@/core/api';
import { ToldError } from '@/core/sendOnce';
import { i18n, textOf } from '@/i18n/i18n';

export type Detail = Record<string, unknown>;

/** The record with which the server explains a refusal; empty when it sent a text, a list of issues or nothing. */
export function detailOf(e: unknown): Detail {
  const detail = e instanceof ApiError ? e.detail : null;
  return detail && typeof detail === 'object' && !Array.isArray(detail) ? detail : {};
}

type Rules = {
  /** The text keys for a refusal's code; the first that has a text counts. */
  keys?: (code: string) => string[];
  /** What fills the placeholders of such a text. */
  values?: (detail: Detail) => Record<string, unknown>;
  /** The text key for a status whose code has no text. */
  status?: Record<number, string>;
  /** The text key, or the text itself, for a failure that is no answer of the server. */
  none?: string | ((e: unknown) => string);
};

/** What a failure is called on the screen; without a rule that fits, the server's own message. */
export function errorText(e: unknown, { keys, values, status, none = 'mobile.mgmt.load_failed' }: Rules = {}): string {
  if (e instanceof ToldError) return e.message;
  if (!(e instanceof ApiError)) return typeof none === 'function' ? none(e) : textOf(none);
  const asked = [...(e.code && keys ? keys(e.code) : []), status?.[e.status] ?? ''];
  const filling = { ...values?.(detailOf(e)) };
  const key = asked.find((k) => k && i18n.exists(k, filling)); // a text with forms is only there with its count
  return key ? i18n.t(key as never, filling) : e.message;
}

/** What has failed when there was no answer: an action, or the load that names none. */
export const notDone = (action?: string) => {
  if (action === 'delete') return 'mobile.mgmt.delete_failed';
  return action ? 'mobile.mgmt.save_failed' : 'mobile.mgmt.load_failed';
};

/**
 * The text of a refusal's code in one of these sections of texts, else the server's own. A section may also be the beginning
 * of its keys ("….err_"). A load names no action; `none` is the text for no answer at all, where an action has one of its own.
 */
export const errorIn =
  (...sections: string[]) =>
  (e: unknown, action?: string, none = notDone(action)) =>
    errorText(e, {
      keys: (code) => sections.map((section) => (section.endsWith('_') ? section + code : `${section}.${code}`)),
      none,
    });

/** For actions and loads whose refusals have no texts of their own. */
export const anyError = errorIn();

/** What the phone itself says when there was no answer. */
export const ownText = (e: unknown) =>
  errorText(e, { none: (failure) => (failure instanceof Error ? failure.message : String(failure)) });
