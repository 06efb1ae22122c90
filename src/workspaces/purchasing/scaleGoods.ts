import { useEffect, useRef, useState } from 'react';
import { fetchAllPages } from '@/core/api';
import type { ProductRecord } from '@/core/catalog';
import { fetchSettings } from '@/core/company/settings';
import { within } from '@/core/timeLimit';
import { parseScaleBarcode, type ScaleConfig, type ScaleReading, scaleConfigFromSettings } from './scaleBarcode';

const WAIT = 10_000; // without the settings, a scale's barcode is looked up like any other

/** The number of a scale code: leading zeros don't count. */
const scaleNumber = (code: unknown): number | null => {
  const text = String(code ?? '').trim();
  return /^[0-9]+$/.test(text) ? Number(text) : null;
};

/** The products that the scales know, by the number of their scale code. Of the whole catalogue only they are kept. */
async function scaleIndex(): Promise<Map<number, ProductRecord>> {
  const weighed = await fetchAllPages<ProductRecord>('/products', undefined, (page) =>
    page.filter((product) => scaleNumber(product.scale_product_code) !== null),
  );
  return new Map(weighed.map((product) => [scaleNumber(product.scale_product_code) ?? 0, product]));
}

export type ScaledGoods = ScaleReading & Pick<ScaleConfig, 'valueType'> & { product: ProductRecord | null };

/** Reads the barcodes of the shop's scales while a form is open; `on` is false for who may not use the form. */
export function useScaleGoods(on = true) {
  const settings = useRef<Promise<ScaleConfig | null>>(null);
  const index = useRef<Map<number, ProductRecord>>(null);
  const [loading, setLoading] = useState(false);
  useEffect(() => {
    if (on) settings.current ??= within(WAIT, fetchSettings().then(scaleConfigFromSettings)).catch(() => null);
  }, [on]);

  /** Null for any other barcode. The first one of a scale loads its products, and throws when that fails. */
  const read = async (code: string): Promise<ScaledGoods | null> => {
    const config = await settings.current;
    const reading = config && parseScaleBarcode(code, config);
    if (!reading) return null;
    if (!index.current) {
      setLoading(true);
      try {
        index.current = await scaleIndex();
      } finally {
        setLoading(false);
      }
    }
    return { ...reading, valueType: config.valueType, product: index.current.get(Number(reading.plu)) ?? null };
  };
  return { read, loading };
}
