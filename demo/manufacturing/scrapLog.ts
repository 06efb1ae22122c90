/*
 * Answers one read-only route with a single list of losses, built anew on each request from two
 * sources: the receipts of production orders and the waste outputs of disassemblies. Both are
 * mapped to the same row shape, joined and sorted by time, so a client can show them in one table.
 */
import type { Company } from '../company';
import { dec, need, type Row } from '../kit';
import { receiptTime } from './labels';

/** What was lost in making goods and in taking them apart, the newest first. */
export function scrapLog({ app, tables }: Company) {
  const { productionOrders, disassemblies, mfgSettings, locations } = tables;
  // A receipt with nothing scrapped or rejected gives no row. Both quantities count towards the
  // cost: 2 scrapped and 1 rejected at a unit cost of 3.5 make (2 + 1) × 3.5 = 10.5.
  const ofOrder = (order: Row): Row[] =>
    order.receipts
      .filter((row: Row) => Number(row.scrap_qty) + Number(row.rejected_qty) > 0)
      .map((row: Row) => {
        const rejected = Number(row.rejected_qty);
        // Only rejected units have a place. With none rejected this is false, with no matching
        // location undefined, and either way the name below becomes null.
        const place = rejected > 0 && locations.find(({ id }) => id === mfgSettings[0].default_scrap_location_id);
        return {
          ...{ source_type: 'production', ref_no: row.receipt_no, product_name: order.product_name },
          ...{
            at: receiptTime(order, row),
            reason: row.scrap_reason ?? null,
            location_name: place ? place.name : null,
          },
          ...{ scrap_qty: row.scrap_qty, rejected_qty: row.rejected_qty },
          cost: dec((Number(row.scrap_qty) + rejected) * Number(row.unit_cost)),
          cost_included: mfgSettings[0].include_scrap_in_cost && rejected === 0,
        };
      });
  // The cost is the share already allocated to the waste line, so it is passed on and not
  // calculated again.
  const ofDisassembly = (one: Row): Row[] =>
    one.outputs
      .filter((line: Row) => line.is_waste)
      .map((line: Row) => ({
        ...{ source_type: 'disassembly', ref_no: one.do_no, product_name: one.source_name, at: one.created_at },
        ...{ reason: null, scrap_qty: line.qty, rejected_qty: '0.000', location_name: null },
        ...{ cost: line.allocated_cost, cost_included: false },
      }));

  app.get('/manufacturing/scrap', (c) => {
    need(c, 'manufacturing.view');
    const all = [...productionOrders.flatMap(ofOrder), ...disassemblies.flatMap(ofDisassembly)];
    // The times are compared as text, which gives the order of time only while both sources write
    // them in the same format. The sort changes the array built just above, not the tables.
    return c.json(all.sort((a, b) => String(b.at).localeCompare(String(a.at))));
  });
}
