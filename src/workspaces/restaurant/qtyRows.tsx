import { useTranslation } from 'react-i18next';
import { type ProductLine, ProductQtyLines } from '@/workspaces/manufacturing/productField';

type Props = { rows: readonly ProductLine[]; onChange: (rows: ProductLine[]) => void };

/**
 * Products with their quantities, at least one row. It stands within `<ProductChoice codes>`, as a `ProductField` does; new
 * rows are made by `productLine()`.
 */
export function QtyRows({ rows, onChange }: Props) {
  const { t } = useTranslation();
  return (
    <ProductQtyLines
      lines={rows}
      onChange={onChange}
      productLabel={t('mobile.rest2.bo.product')}
      qtyLabel={t('mobile.rest2.bo.qty')}
      addLabel={t('mobile.rest2.bo.add_line')}
      removeLabel={t('mobile.rest2.bo.remove_line')}
      units
      keepsOne
    />
  );
}
