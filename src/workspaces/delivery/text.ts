import { useTranslation } from 'react-i18next';
import { i18n } from '@/i18n/i18n';

type Values = Record<string, unknown>;
type AnyText = (key: string, values?: Values) => string;

/** The delivery texts by their short names. Read through `t`, so that they follow the language. */
export function useDeliveryText() {
  const t = useTranslation().t as unknown as AnyText;
  return {
    /** A text of the office's, which a text of the phone's own replaces where there is one. */
    dl: (name: string, values?: Values) =>
      t(i18n.exists(`mobile.deliv2.dl.${name}`) ? `mobile.deliv2.dl.${name}` : `delivery.${name}`, values),
    rt: (name: string, values?: Values) => t(`mobile.deliv2.route.${name}`, values),
    m: (name: string, values?: Values) => t(`mobile.deliv2.${name}`, values),
  };
}
