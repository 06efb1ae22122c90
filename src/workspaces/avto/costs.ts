import type { Amount } from '@/core/amount';
import { post } from '@/core/api';
import { changesTotals, createsRecord } from '@/core/booked';
import { pathId } from '@/core/paths';
import { filledOf, sameFields } from '@/core/sameFields';
import { pressedForm, pressedIn } from '@/core/sendOnce';
import { sameUser } from '@/core/stored';
import type { FilePart } from '@/platform/files';
import { lastWholeShipment } from './shipments';
import type { CostType } from './stages';
import { fetchAllVehicles, fetchVehicle, uploadVehicleFile, vehiclePath } from './vehicles';

/** Null: it is still owed. */
export type PaidFrom = 'cash' | 'card' | 'transfer' | null;

export type AvtoCost = {
  id: string;
  cost_type: CostType;
  cost_date: string;
  payee: string | null;
  paid_account: PaidFrom;
  amount: Amount;
  currency: string;
  /** Manats for one of the currency. */
  rate: Amount;
  amount_azn: Amount;
};

export type NewCost = {
  cost_type: CostType;
  amount: string;
  currency: string;
  /** Null for manats, and where the company's own rate counts. */
  rate: string | null;
  payee: string | null;
  description: string | null;
  paid_account: PaidFrom;
};

const costsOf = async (car: string, signal: AbortSignal) => (await fetchVehicle(car, signal)).costs ?? [];
const isSame = (there: AvtoCost, { cost_type, amount, currency, rate, payee, paid_account }: NewCost) =>
  sameFields(there, { cost_type, amount, currency, payee, paid_account, ...filledOf({ rate }) });

type OfCar = { id: string; body: NewCost };
const toCar = createsRecord({
  kind: 'avto_cost',
  decides: true, // a colleague's equal cost is another one
  of: ({ id }: OfCar) => id,
  list: costsOf,
  same: (there, { body }) => isSame(there, body),
  send: ({ id, body }, signal) => post<unknown>(vehiclePath(id, '/costs'), body, { signal }),
});
export const addCost = (car: string, body: NewCost) => toCar({ id: car, body });

const arrived = new WeakSet<FilePart>();
/** Puts the photo of the receipt among the car's papers first: once, however often the cost is tried. */
export async function addCostWithReceipt(car: string, body: NewCost, receipt: FilePart | null) {
  const form = pressedForm() ?? {};
  const check = sameUser();
  if (receipt && !arrived.has(receipt)) {
    await uploadVehicleFile(car, receipt, 'document', 'other');
    arrived.add(receipt);
    check();
  }
  return pressedIn(form, () => addCost(car, body));
}

type Kind = Pick<AvtoCost, 'cost_type' | 'currency' | 'paid_account'>;
const kindOf = ({ cost_type, currency, paid_account }: Kind) => [cost_type, currency, paid_account ?? 'owed'].join(' ');
/** Each car has a share of it, so that only all of them together tell the amount. */
const toShipment = changesTotals({
  kind: 'avto_shipment_cost',
  decides: true,
  of: ({ id }: OfCar) => ({ id, cars: lastWholeShipment(id)?.cars.map((car) => car.id) }),
  read: async ({ id, cars }, signal) => {
    const aboard = async () => (await fetchAllVehicles(signal)).filter((car) => car.shipment?.id === id);
    const ids = cars ?? (await aboard()).map((car) => car.id); // those of all years take long on a slow network
    return (await Promise.all(ids.map((car) => costsOf(car, signal)))).flat();
  },
  totals: (costs) => {
    const all: Record<string, number> = {};
    for (const cost of costs) all[kindOf(cost)] = (all[kindOf(cost)] ?? 0) + Number(cost.amount);
    return all;
  },
  change: ({ body }) => ({ [kindOf(body)]: Number(body.amount) }),
  send: ({ id, body }, signal) => post<unknown>(`/avto/shipments/${pathId(id)}/costs`, body, { signal }),
});
/** The server splits it over the cars of the shipment. */
export const addShipmentCost = (shipment: string, body: NewCost) => toShipment({ id: shipment, body });
