/*
 * Tells the stock one example movement for each reason in the two lists, then a correction of an
 * opening balance. The lists are merged into one, and the position there sets the product, the
 * quantity, the document number and the time. All of it happens at the first location.
 */
import type { Company } from '../company';
import { past } from '../kit';

// What can move goods besides buying and selling, the ways in and the ways out.
const IN =
  'sale_return sale_return_damaged consignment_opening_reversal consignment_transfer_in courier_return order_handover_reversal disassembly_receipt production_receipt qc_release_in repacking_receipt subcontract_receipt subcontract_return restaurant_transfer_in scrap_part service_purchase service_return courier_in restaurant_count method_change'.split(
    ' ',
  );
/**
 * Must not become shorter than `IN`: the merging walks this list and takes its partner from `IN`
 * by index, so surplus ways in would be left out.
 */
const OUT =
  'purchase_return stock_writeoff consignment_damaged consignment_opening consignment_out consignment_placement consignment_sale consignment_shrinkage consignment_transfer_out courier_out courier_transfer delivery order_handover disassembly_issue production_backflush production_consume production_issue production_qc_hold qc_rejected qc_release_out qc_scrap recall_block repacking_issue subcontract_at_vendor subcontract_consume subcontract_send restaurant_consume restaurant_transfer_out restaurant_waste fixed_asset maintenance_parts project scrap_part_removed service_issue service_purchase_reverse method_close'.split(
    ' ',
  );

/** Each kind of movement once, on eight products, and a corrected opening balance. */
export function tellKinds({ tables, books }: Company) {
  const { products, locations } = tables;
  // Ways in and out alternate until `IN` runs out; the pairs with an undefined reason are then
  // filtered away.
  const kinds = OUT.flatMap((reason, i) => [[IN[i], 1] as const, [reason, -1] as const]).filter(([reason]) => reason);
  // Entry 7, for example, is a way out: product 47 in a long enough catalogue, a delta of -3,
  // number SN-1307, three days back.
  for (const [i, [reason, sign]] of kinds.entries()) {
    books.stock.tell({
      product_id: products[(40 + (i % 8)) % products.length].id,
      location_id: locations[0].id,
      delta: sign * (1 + (i % 5)),
      reason,
      ref_doc_no: `SN-${1300 + i}`,
      ts: past(-1 - Math.floor(i / 3), '16:30'),
    });
  }
  const fix = {
    product_id: products[40 % products.length].id,
    location_id: locations[0].id,
    delta: 4,
    opening_fix: true,
  };
  books.stock.tell({ ...fix, reason: 'opening', ts: past(-2, '12:00'), user_name: 'Leyla Məmmədova' });
}
