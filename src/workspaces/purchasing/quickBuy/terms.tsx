import { useTranslation } from 'react-i18next';
import { PAY_ACCOUNTS, type PayAccount } from '@/core/company/payAccounts';
import type { StockLocation } from '@/core/company/places';
import { codeText } from '@/i18n/codeText';
import { ChoiceChips, Field, FormSection } from '@/ui/form';
import { PlaceField } from '@/ui/placeField';

export type Terms = { place: string | null; payNow: boolean; account: PayAccount; invoiceNo: string };
export const UNPAID = { payNow: false, account: 'cash', invoiceNo: '' } as const;

type Props = { terms: Terms; onChange: (change: Partial<Terms>) => void; places: StockLocation[] };

/** How a purchase is paid, and where the goods go. */
export function TermsSection({ terms, onChange, places }: Props) {
  const { t } = useTranslation();
  return (
    <FormSection icon="cash" title={t('mobile.misc4.qb.payment')}>
      <ChoiceChips
        options={['later', 'now'] as const}
        selected={terms.payNow ? 'now' : 'later'}
        onSelect={(when) => onChange({ payNow: when === 'now' })}
        labelOf={(when) => t(`mobile.misc4.qb.pay_${when}`)}
      />
      {terms.payNow && (
        <ChoiceChips
          label={t('mobile.misc4.qb.cash_source')}
          options={PAY_ACCOUNTS}
          selected={terms.account}
          onSelect={(account) => onChange({ account })}
          labelOf={(one) => codeText('accounts.', one)}
        />
      )}
      {places.length > 1 && (
        <PlaceField
          title={t('mobile.misc4.qb.location')}
          captioned
          places={places}
          value={terms.place}
          onChange={(place) => place && onChange({ place })}
        />
      )}
      <Field
        label={t('mobile.misc4.qb.invoice_no')}
        placeholder={t('mobile.misc4.qb.invoice_no_placeholder')}
        value={terms.invoiceNo}
        onChangeText={(invoiceNo) => onChange({ invoiceNo })}
      />
    </FormSection>
  );
}
