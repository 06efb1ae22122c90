import type { Tone } from '@/ui/theme';

// The codes of the dealership's cars, in the order in which the screens show them. Their texts are "avto.st_…" and so on.

/** From the purchase to the stock board. */
export const CHAIN = ['purchased', 'to_port', 'at_sea', 'at_port', 'customs', 'prep', 'for_sale'] as const;
export const STAGES = [...CHAIN, 'reserved', 'sold', 'customer', 'trade_in', 'scrapped'] as const;
/** To which a whole shipment can be moved. */
export const IMPORT_STAGES = ['to_port', 'at_sea', 'at_port', 'customs'] as const;
export const COST_TYPES = ['price', 'auction', 'freight', 'customs', 'prep', 'documents', 'other'] as const;
export const DOC_TYPES = [
  'invoice',
  'title',
  'bill_of_lading',
  'customs_declaration',
  'inspection',
  'registration',
  'other',
] as const;
export const FUELS = ['petrol', 'diesel', 'hybrid', 'electric', 'gas'] as const;
export const GEARBOXES = ['automatic', 'manual', 'cvt', 'robot'] as const;
export const DRIVES = ['FWD', 'RWD', 'AWD', '4WD'] as const;
export const PURCHASE_CURRENCIES = ['USD', 'EUR', 'AED', 'KRW', 'AZN'] as const;
export const SHIPMENT_KINDS = ['container', 'truck', 'roro', 'air', 'other'] as const;
/** Of customers who buy parts. */
export const PART_TIERS = ['bronze', 'silver', 'gold', 'platinum'] as const;

export type Stage = (typeof STAGES)[number];
export type ImportStage = (typeof IMPORT_STAGES)[number];
export type CostType = (typeof COST_TYPES)[number];
export type DocType = (typeof DOC_TYPES)[number];
export type Fuel = (typeof FUELS)[number];
export type Gearbox = (typeof GEARBOXES)[number];
export type Drive = (typeof DRIVES)[number];
export type PurchaseCurrency = (typeof PURCHASE_CURRENCIES)[number];
export type ShipmentKind = (typeof SHIPMENT_KINDS)[number];
export type PartTier = (typeof PART_TIERS)[number];

/** Ask it by `toneOf`, which knows what to do with a code that is not here. */
export const STAGE_TONE: Record<Stage, Tone> = {
  purchased: 'grey',
  to_port: 'blue',
  at_sea: 'blue',
  at_port: 'blue',
  customs: 'orange',
  prep: 'purple',
  for_sale: 'green',
  reserved: 'orange',
  sold: 'teal',
  customer: 'grey',
  trade_in: 'purple',
  scrapped: 'red',
};

export const isInChain = (stage: string): boolean => (CHAIN as readonly string[]).includes(stage);
/** Neither sold nor scrapped nor a customer's: it can still be moved, and costs still come in. */
export const isOurs = (stage: string): boolean => !['sold', 'scrapped', 'customer'].includes(stage);

/** The stages to which a car can be moved by hand. Sales, reservations and scrapping move it by their documents. */
export function stagesAfter(stage: Stage): Stage[] {
  if (stage === 'trade_in') return ['prep', 'for_sale'];
  return isInChain(stage) ? CHAIN.filter((one) => one !== stage) : [];
}

/** Cars on their way, and those that a buyer waits for, are not scrapped. A scrapped one shows its case. */
export const canBeScrapped = (stage: string): boolean =>
  ['purchased', 'prep', 'for_sale', 'trade_in', 'customer', 'sold', 'scrapped'].includes(stage);
