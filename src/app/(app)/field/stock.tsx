import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { ChipSet } from '@/ui/chipSet';
import { CarStockList } from '@/workspaces/field/stock/carStock';
import { WarehouseStock } from '@/workspaces/field/stock/warehouseStock';

const TABS = ['stock_wh', 'stock_car'] as const;

/** What there is to sell: in the warehouses, and in the agent's own car. */
export default function FieldStockScreen() {
  const { t } = useTranslation();
  const [tab, setTab] = useState<(typeof TABS)[number]>('stock_wh');
  const head = (
    <ChipSet
      options={TABS}
      value={tab}
      onChange={setTab}
      labelOf={(key) => t(`mobile.field.${key}`)}
      look="segment"
      tabs
    />
  );
  return tab === 'stock_wh' ? <WarehouseStock head={head} /> : <CarStockList head={head} />;
}
