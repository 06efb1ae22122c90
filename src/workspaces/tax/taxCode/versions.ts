import { inAzOrder } from '@/ui/azOrder';
import { fmtDate, NONE } from '@/ui/format';
import { numberOf } from '@/ui/numbers';
import { TAX_TYPES, type TaxCode } from '../taxCodes';

const isValid = ({ valid_from, valid_to }: TaxCode, day: string) => valid_from <= day && (!valid_to || valid_to >= day);

/** Each code once, by the version that is valid, with the number of its versions. */
export function codesOf(versions: readonly TaxCode[], today: string) {
  const codes = [...new Set(versions.map(({ code }) => code))].map((code) => {
    const own = versions.filter((one) => one.code === code);
    return { version: own.find((one) => isValid(one, today)) ?? own[0], count: own.length };
  });
  const placeOf = ({ version }: (typeof codes)[number]) => TAX_TYPES.indexOf(version.tax_type);
  return inAzOrder(codes, ({ version }) => version.code).sort((a, b) => placeOf(a) - placeOf(b));
}

export const rateLabel = ({ rate }: Pick<TaxCode, 'rate'>): string => (rate === null ? NONE : `${numberOf(rate)}%`);

export const validity = ({ valid_from, valid_to }: TaxCode): string =>
  `${fmtDate(valid_from)} – ${valid_to ? fmtDate(valid_to) : '…'}`;
