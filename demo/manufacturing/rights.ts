import { type Ctx, need } from '../kit';

/** Somebody whose work has to do with production, in whatever way. */
export const sees = (c: Ctx) =>
  need(
    c,
    'manufacturing.view',
    'manufacturing.manage',
    'manufacturing.plan',
    'manufacturing.quality',
    'manufacturing.maintenance',
    'manufacturing.eco',
    'manufacturing.settings.manage',
    'manufacturing.subcontract',
    'manufacturing.shopfloor',
    'bom.view',
    'bom.create',
    'production_order.view',
    'production_order.create',
  );
