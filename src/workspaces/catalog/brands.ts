import { orNull } from '@/ui/orNull';
export type Brand = {
  id: string;
  name: string;
  code: string | null;
  description: string | null;
  status: 'active' | 'inactive';
  parent_brand_id: string | null;
  default_supplier_id: string | null;
  country_of_origin: string | null;
  ecommerce_visible: boolean;
  created_at: string;
  updated_at: string;
};

export type BrandForm = Omit<Brand, 'id' | 'created_at' | 'updated_at'>;

export const emptyBrand: BrandForm = {
  code: null,
  name: '',
  description: null,
  status: 'active',
  parent_brand_id: null,
  default_supplier_id: null,
  country_of_origin: null,
  ecommerce_visible: true,
};

export const brandForm = (brand: Brand): BrandForm => ({
  code: brand.code ?? null,
  name: brand.name,
  description: brand.description ?? null,
  status: brand.status,
  parent_brand_id: brand.parent_brand_id ?? null,
  default_supplier_id: brand.default_supplier_id ?? null,
  country_of_origin: brand.country_of_origin ?? null,
  ecommerce_visible: brand.ecommerce_visible,
});

/** What is sent of a form: trimmed, and nothing in place of empty texts. */
export const brandBody = (form: BrandForm): BrandForm => ({
  ...form,
  code: orNull(form.code),
  name: form.name.trim(),
  description: orNull(form.description),
  country_of_origin: orNull(form.country_of_origin),
});

export const countryCode = (typed: string) =>
  typed
    .toUpperCase()
    .replace(/[^A-Z]/g, '')
    .slice(0, 2);

export type BrandFilter = {
  status: 'all' | 'active' | 'inactive';
  country: string | null;
  parent: string | null;
  supplier: string | null;
  online: 'any' | 'yes' | 'no';
};
export const noFilter: BrandFilter = { status: 'all', country: null, parent: null, supplier: null, online: 'any' };

export const passes = (brand: Brand, { status, country, parent, supplier, online }: BrandFilter) =>
  (status === 'all' || brand.status === status) &&
  (!country || brand.country_of_origin === country) &&
  (!parent || brand.parent_brand_id === parent) &&
  (!supplier || brand.default_supplier_id === supplier) &&
  (online === 'any' || brand.ecommerce_visible === (online === 'yes'));
