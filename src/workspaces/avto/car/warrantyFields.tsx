import { useTranslation } from 'react-i18next';
import { Across } from '@/ui/form';
import { DigitField } from '@/ui/numberField';
import { KmField } from '../numbers';

type Warranty = { warranty_months: string; warranty_km: string };
type Props = { form: Warranty; set: (change: Partial<Warranty>) => void };

export function WarrantyFields({ form, set }: Props) {
  const { t } = useTranslation();
  return (
    <Across>
      <DigitField
        label={t('avto.warranty_months')}
        value={form.warranty_months}
        onChange={(warranty_months) => set({ warranty_months })}
      />
      <KmField
        label={t('avto.warranty_km')}
        value={form.warranty_km}
        onChange={(warranty_km) => set({ warranty_km })}
      />
    </Across>
  );
}
