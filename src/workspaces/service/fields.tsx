import { useTranslation } from 'react-i18next';
import { type ChoiceProps, SearchField } from '@/ui/listField';
import { searchServiceCustomers, searchServiceProducts } from './lists';

// Choices from what is too long to load: the server finds at most thirty. `value` and `onChange` have the id and the name;
// with `none`, such as "—", the choice can be taken back.

type Props = Omit<ChoiceProps, 'title'> & { title?: string };

export function CustomerField(field: Props) {
  const { t } = useTranslation();
  return (
    <SearchField
      title={t('mobile.svc2.wo.customer')}
      placeholder={t('mobile.svc2.pick')}
      {...field}
      search={searchServiceCustomers}
    />
  );
}

export function ProductField(field: Props) {
  const { t } = useTranslation();
  return (
    <SearchField
      title={t('mobile.svc2.mat.product')}
      placeholder={t('mobile.svc2.pick')}
      {...field}
      search={searchServiceProducts}
      asTyped
    />
  );
}
