import { useEffect, useState } from 'react';
import {
  type BrandRecord,
  type Category,
  fetchBrands,
  fetchCategories,
  fetchFaCategories,
  fetchSupplierOptions,
  type SupplierOption,
} from '@/core/catalog';
import { type Currency, fetchCurrencies } from '@/core/company/currencies';
import { fetchActivePlaces, type StockLocation } from '@/core/company/places';
import { fetchUoms, type Uom } from '@/core/company/units';

export type FaCategory = { id: string; code?: string; name: string; name_en?: string | null; name_ru?: string | null };
export type Options = {
  categories: Category[];
  brands: BrandRecord[];
  suppliers: SupplierOption[];
  faCategories: FaCategory[];
  currencies: Currency[];
  places: StockLocation[];
  units: Uom[];
};

const NONE: Options = {
  categories: [],
  brands: [],
  suppliers: [],
  faCategories: [],
  currencies: [],
  places: [],
  units: [],
};

/** What the pickers of the card offer. A list that does not load stays empty, and the card can be used without it. */
export function useOptions(): Options {
  const [options, setOptions] = useState(NONE);
  useEffect(() => {
    const loads: { [K in keyof Options]: () => Promise<Options[K]> } = {
      categories: fetchCategories,
      brands: fetchBrands,
      suppliers: fetchSupplierOptions,
      faCategories: fetchFaCategories,
      currencies: fetchCurrencies,
      places: fetchActivePlaces,
      units: fetchUoms,
    };
    for (const [name, load] of Object.entries(loads)) {
      load().then(
        (list) => setOptions((o) => ({ ...o, [name]: list })),
        () => {},
      );
    }
  }, []);
  return options;
}

export const isActiveBrand = (brand: BrandRecord) => brand.active !== false && (brand.status ?? 'active') === 'active';
