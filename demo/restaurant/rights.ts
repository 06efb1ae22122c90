import { type Ctx, need } from '../kit';

/** Somebody who works in a restaurant, in whatever way. */
export const sees = (c: Ctx) =>
  need(
    c,
    'restaurant.view',
    'restaurant.pos',
    'restaurant.kitchen',
    'restaurant.dayclose',
    'restaurant.menu.manage',
    'restaurant.settings.manage',
  );
