import { api, post, put } from '@/core/api';
import { createsRecord } from '@/core/booked';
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
  /** Missing until a product is found. */
  product_id?: string | null;
  product_name?: string | null;
  /** How the product was found. */
  match?: string | null;
  qty: string;
  old_qty: string | null;
  price: string;
  old_price: string | null;
  price_changed: boolean;
  current_sale_price?: string | null;
  proposed_sale_price?: string | null;
  markup_pct?: string | null;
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
  supplier: string;
  upload: string;
  update_sale_price: boolean;
  skip_sale_price_product_ids: string[];
};
/** Takes over the list's stock and prices. The supplier shows when his last one was taken over, and that names it. */
export const applyUpload = createsRecord({
  kind: 'wholesale_list',
  of: ({ supplier }: Applied) => supplier,
  list: async (supplier, signal) => {
    const at = (await fetchWholesaleSuppliers(signal)).find(({ id }) => id === supplier)?.last_applied_at;
    return at ? [{ id: at }] : [];
  },
  same: () => true,
  send: ({ upload: id, supplier: _, ...how }, signal) => post<object>(`${upload(id)}/apply`, how, { signal }),
});
