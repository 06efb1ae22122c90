import { useTranslation } from 'react-i18next';
import { Figure, Figures } from '@/ui/figure';
import { decimal, money, NONE } from '@/ui/format';
import { numberOf } from '@/ui/numbers';
import { SectionLabel } from '@/ui/rows';
import { colors } from '@/ui/theme';
import type { AvtoDashboard, DashMetric } from '../figures';

type Props = {
  figures: AvtoDashboard;
  onOpen: (metric: DashMetric) => void;
  /** To what has to be ordered for customers. */
  onOrders: () => void;
};

const percent = (value: number | null | undefined) => (value == null ? NONE : `${value}%`);

/** The figures of a period, by line of business. */
export function FigureTiles({ figures: { cars, service, parts }, onOpen, onOrders }: Props) {
  const { t } = useTranslation();
  const opens = (metric: DashMetric) => () => onOpen(metric);
  return (
    <>
      <SectionLabel>{t('lifeA.c_cars')}</SectionLabel>
      <Figures across={2}>
        <Figure
          label={t('lifeA.sold_cars')}
          value={String(cars.sold)}
          sub={money(cars.revenue)}
          onPress={opens('cars')}
        />
        <Figure
          label={t('lifeA.total_margin')}
          value={money(cars.margin)}
          color={numberOf(cars.margin) < 0 ? colors.danger : undefined}
          onPress={opens('cars')}
        />
        <Figure label={t('lifeA.avg_margin')} value={percent(cars.avg_margin_pct)} onPress={opens('cars')} />
        <Figure
          label={t('lifeA.avg_days')}
          value={String(cars.avg_days_in_stock ?? NONE)}
          onPress={opens('stock_days')}
        />
        <Figure
          label={t('lifeA.aged', { d: cars.aged_days })}
          value={String(cars.aged)}
          sub={t('mobile.avto2.in_stock_n', { n: cars.in_stock })}
          color={cars.aged === 0 ? undefined : colors.warning}
          onPress={opens('aged')}
        />
      </Figures>

      <SectionLabel>{t('lifeA.c_service')}</SectionLabel>
      <Figures across={2}>
        <Figure
          label={t('lifeA.work_orders')}
          value={String(service.orders)}
          sub={money(service.income)}
          onPress={opens('orders')}
        />
        <Figure label={t('lifeA.hours_sold')} value={decimal(service.hours_sold)} onPress={opens('orders')} />
        <Figure label={t('lifeA.efficiency')} value={percent(service.efficiency_pct)} onPress={opens('efficiency')} />
        <Figure label={t('lifeA.avg_invoice')} value={money(service.avg_invoice)} onPress={opens('orders')} />
        <Figure
          label={t('lifeA.comebacks', { d: service.comeback_days })}
          value={String(service.comebacks)}
          sub={service.comeback_pct == null ? undefined : percent(service.comeback_pct)}
          color={service.comebacks === 0 ? undefined : colors.danger}
          onPress={opens('orders')}
        />
      </Figures>

      <SectionLabel>{t('lifeA.c_parts')}</SectionLabel>
      <Figures across={2}>
        <Figure
          label={t('lifeA.parts_sales')}
          value={money(parts.revenue)}
          sub={parts.margin_pct == null ? undefined : `${t('partsA.margin')} ${percent(parts.margin_pct)}`}
          onPress={opens('parts_sales')}
        />
        {parts.stock_value != null && (
          <Figure label={t('partsA.kpi_stock_value')} value={money(parts.stock_value)} onPress={opens('stock')} />
        )}
        {parts.dead_stock_value != null && (
          <Figure label={t('partsA.kpi_dead')} value={money(parts.dead_stock_value)} onPress={opens('stock')} />
        )}
        {parts.special_orders != null && (
          <Figure
            label={t('lifeA.special_waiting')}
            value={String(parts.special_orders)}
            color={parts.special_orders === 0 ? undefined : colors.warning}
            onPress={onOrders}
          />
        )}
      </Figures>
    </>
  );
}
