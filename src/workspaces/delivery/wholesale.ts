import { api, post, put } from '@/core/api';
import { changesState } from '@/core/booked';
import { type PickedFile, uploadFile } from '@/core/files';
import { pathId } from '@/core/paths';

/** Where the data stand in a supplier's file. */
export type ImportProfile = {
  /** Counted from 1. */
  header_row: number;
  code_col: string | null;
  name_col: string | null;
  price_col: string | null;
  stock_col: string | null;
  barcode_col: string | null;
};
export const PROFILE_FIELDS = ['header_row', 'code_col', 'name_col', 'price_col', 'stock_col', 'barcode_col'] as const;
export const USUAL_PROFILE: ImportProfile = {
  header_row: 1,
  code_col: 'A',
  name_col: 'B',
  price_col: 'C',
  stock_col: 'D',
  barcode_col: null,
};

export type WholesaleSupplier = {
  id: string;
  name: string;
  profile: ImportProfile | null;
  last_applied_at: string | null;
};
export type WholesaleRow = {
  row_no: number;
  code: string;
  name: string | null;
  product_id: string | null;
  product_name: string | null;
  /** How the product was found. */
  match: string | null;
  qty: string;
  old_qty: string | null;
  price: string;
  old_price: string | null;
  price_changed: boolean;
  current_sale_price: string | null;
  proposed_sale_price: string | null;
  markup_pct: string | null;
  sale_price_changes: boolean;
  apply_sale_price: boolean;
};
export type WholesalePreview = {
  upload_id: string;
  total_rows: number;
  matched: number;
  unmatched: number;
  missing: number;
  price_changes: number;
  previous_upload_at: string | null;
  rows: WholesaleRow[];
  missing_in_list: { product_id: string; name: string | null; old_qty: string }[];
};

export const fetchWholesaleSuppliers = (signal?: AbortSignal) =>
  api<WholesaleSupplier[]>('/wholesale/suppliers', { signal });
export const saveImportProfile = (supplier: string, profile: ImportProfile) =>
  put<void>(`/wholesale/profiles/${pathId(supplier)}`, profile);
export const previewFile = (supplier: string, file: PickedFile) =>
  uploadFile<WholesalePreview>(`/wholesale/${pathId(supplier)}/preview`, file);

const upload = (id: string) => `/wholesale/uploads/${pathId(id)}`;
export const linkUploadRow = (id: string, code: string, product_id: string) =>
  post<WholesalePreview>(`${upload(id)}/link`, { code, product_id });

type Applied = {
  supplier: WholesaleSupplier;
  upload: string;
  update_sale_price: boolean;
  skip_sale_price_product_ids: string[];
};
/** Takes over the list's stock and prices; after a lost answer the supplier's last upload tells whether it was done. */
export const applyUpload = changesState({
  kind: 'wholesale_list',
  of: ({ supplier }: Applied) => supplier.id,
  read: async (id, signal) => (await fetchWholesaleSuppliers(signal)).find((one) => one.id === id) ?? null,
  reached: (now, { supplier }) => !!now?.last_applied_at && now.last_applied_at !== supplier.last_applied_at,
  send: ({ upload: id, supplier: _, ...how }, signal) =>
    post<Record<string, unknown>>(`${upload(id)}/apply`, how, { signal }),
});
