import type { Amount } from '@/core/amount';

// A sales order, wherever it comes from: the office, the customer portal or an agent in the field.

export type OrderStatus =
  | 'draft'
  | 'submitted'
  | 'accepted'
  | 'awaiting_customer'
  | 'confirmed'
  | 'preparing'
  | 'ready'
  | 'handed_to_expeditor'
  | 'expeditor_received'
  | 'completed'
  | 'cancelled'
  | 'rejected';
export type DeliveryMethod = 'pickup' | 'expeditor' | 'courier';

type Text = string | null;
type Money = Amount | null;

export type OrderLot = { lot_no: string; expiry_date?: Text; qty: Amount };

export type SalesOrderLine = {
  id: string;
  product_id: string;
  product_name?: Text;
  unit?: Text;
  qty: Amount;
  unit_price: Amount;
  /** Sold in another unit than the one that the stock is kept in. */
  alt_unit?: boolean | null;
  base_qty?: Money;
  base_unit?: Text;
  /** In the base unit. */
  available_stock?: Money;
  discount_amount?: Money;
  vat_rate?: Money;
  vat_amount?: Money;
  line_total?: Money;
  description?: Text;
  lot_no?: Text;
  lots?: OrderLot[] | null;
  is_gift?: boolean | null;
  gift_reason_id?: Text;
  gift_reason_name?: Text;
  gift_list_price?: Money;
};

export type OrderAttachment = {
  id: string;
  filename: string;
  mime_type?: Text;
  size_bytes?: number | null;
  uploaded_at?: Text;
};

/** What the delivery office makes of an order that a courier brings. */
export type CourierDelivery = {
  doc_no?: Text;
  status: string;
  /** Null while nobody has taken it. */
  courier_name?: Text;
  time_window?: Text;
  address?: Text;
  departed_at?: Text;
  return_reason?: Text;
  /** The goods of a returned delivery are back in stock. */
  restocked?: boolean | null;
  cancel_reason?: Text;
};

export type OrderGiftSummary = {
  count: number;
  qty: Amount;
  list_value: Amount;
  sales_cost?: Money;
  gift_cost?: Money;
  /** Null for people who may not see costs. */
  margin?: Money;
  margin_pct?: Money;
  gift_cost_expense?: Money;
};

/** A list leaves out the lines. */
export type SalesOrder = {
  id: string;
  doc_no?: Text;
  status: string;
  /** The step that people are told; without it the status is shown. */
  display_status?: Text;
  steps?: string[] | null;
  /** Below 0 the order has left its normal course. */
  step_index?: number | null;
  /** When it came to each status. */
  step_times?: Record<string, string> | null;
  /** "portal", or "expeditor" for what was made in the field; anything else comes from the office. */
  source?: Text;
  expeditor_type?: 'pre_order' | 'van_sale' | null;
  /** When the office has first opened an order of the portal. */
  seen_at?: Text;
  /** False: sending the draft confirms it at once. */
  approval_required?: boolean | null;
  decided_at?: Text;
  decided_by_name?: Text;
  reject_reason?: Text;
  /** What the office has told the customer with a changed order. */
  change_note?: Text;
  edited_at?: Text;
  edited_by_name?: Text;
  /** How often it was changed; an edit tells on which state it was made. */
  version?: number | null;
  created_at?: string;
  created_by?: Text;
  created_by_name?: Text;
  created_latitude?: Money;
  created_longitude?: Money;
  /** A day or an instant. */
  entry_date: string;
  /** The corrected order that has replaced this rejected one. */
  resubmitted_by_id?: Text;
  resubmitted_by_doc_no?: Text;

  customer_id: string;
  customer_name?: Text;
  customer_address?: Text;
  delivery_address?: Text;
  contact_person?: Text;
  customer_po_no?: Text;
  /** The warehouse that the goods leave from. */
  location_id?: Text;
  location_name?: Text;
  notes?: Text;
  salesperson_id?: Text;
  salesperson_name?: Text;

  payment_terms?: Text;
  due_date?: Text;
  /** None or "AZN": manats. All amounts but `total_azn` are in it. */
  currency_code?: Text;
  fx_rate?: Money;
  /** The rate was typed by hand. */
  fx_manual?: boolean | null;
  total: Amount;
  total_azn?: Money;
  subtotal?: Money;
  discount_total?: Money;
  vat_total?: Money;
  order_channel?: Text;
  channel_id?: Text;
  channel_name?: Text;
  commission_pct?: Money;
  commission_amount?: Money;
  net_after_commission?: Money;
  /** Null where there is nothing to tell about its payment. */
  paid_amount?: Money;
  balance_amount?: Money;

  delivery_method?: Text;
  delivery_date?: Text;
  deliverer_name?: Text;
  /** The agent to whom the warehouse has given the goods. */
  handover_expeditor_id?: Text;
  handover_expeditor_name?: Text;
  handed_by_name?: Text;
  handed_at?: Text;
  received_at?: Text;
  /** Why the goods were last taken back from an agent. */
  handover_reset_reason?: Text;
  not_delivered?: { at: string; reason: string } | null;
  /** The company delivers by its own couriers. */
  courier_module?: boolean | null;
  courier_delivery?: CourierDelivery | null;

  completed_sale_id?: Text;
  completed_sale_doc_no?: Text;
  credit_note_no?: Text;
  gift_approval?: Text;
  gift_approved_by_name?: Text;
  gifts?: OrderGiftSummary | null;
  attachments?: OrderAttachment[] | null;
  lines?: SalesOrderLine[];
};
