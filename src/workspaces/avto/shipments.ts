import { api, patch, post } from '@/core/api';
import { createsRecord } from '@/core/booked';
import { pathId, query } from '@/core/paths';
import { lookNow, ToldError } from '@/core/sendOnce';
import { onOtherUser, sameUser } from '@/core/stored';
import { i18n } from '@/i18n/i18n';
import type { ImportStage, ShipmentKind } from './stages';
import { type AvtoCar, type AvtoVehicleEvent, fetchAllVehicles, fetchVehicles } from './vehicles';

const PATH = '/avto/shipments';

/** A car on its way, as the import board has it. */
export type ImportCar = AvtoCar & {
  /** How far it has come, in per cent. */
  progress: number;
  docs_received: number;
  docs_total: number;
};
export type ImportEvent = AvtoVehicleEvent & { vehicle: string; vehicle_id: string | null };
export type AvtoImportBoard = { vehicles: ImportCar[]; events: ImportEvent[] };
export const fetchImport = (signal?: AbortSignal) => api<AvtoImportBoard>('/avto/import', { signal });

export type AvtoShipment = {
  id: string;
  /** The number of the container or of the trip. */
  ref: string;
  kind: ShipmentKind;
  carrier: string | null;
  route_from: string | null;
  route_to: string | null;
  departure_date: string | null;
  eta: string | null;
  arrived_date: string | null;
};
export const fetchShipments = (openOnly = false, signal?: AbortSignal) =>
  api<AvtoShipment[]>(PATH + query({ open_only: openOnly }), { signal });

type ShippedCar = Pick<AvtoCar, 'id' | 'make' | 'model' | 'year' | 'vin_tail' | 'stage'>;
/** Null where there is no such shipment. */
export type WholeShipment = { shipment: AvtoShipment | null; cars: ShippedCar[] };

const shown = new Map<string, WholeShipment>(); // by id
onOtherUser(() => shown.clear());
/** What the server said of it last. */
export const lastWholeShipment = (id: string) => shown.get(id) ?? null;

/** A shipment with its cars, also one that has arrived. The server gives the cars of all years: only its own are kept. */
export async function fetchWholeShipment(id: string): Promise<WholeShipment> {
  const check = sameUser();
  const [shipments, cars] = await Promise.all([fetchShipments(), fetchAllVehicles()]);
  check();
  const own = cars.filter((car) => car.shipment?.id === id);
  const whole = {
    shipment: shipments.find((one) => one.id === id) ?? null,
    cars: own.map(({ id, make, model, year, vin_tail, stage }) => ({ id, make, model, year, vin_tail, stage })),
  };
  shown.set(id, whole);
  return whole;
}

/** Cars that have been bought and are on no shipment yet. */
export const fetchWaiting = async (signal?: AbortSignal) =>
  (await fetchVehicles({ stages: ['purchased', 'to_port'] }, signal)).filter((car) => !car.shipment);

export type NewShipment = Omit<AvtoShipment, 'id' | 'arrived_date'> & { vehicle_ids: string[] };
export const createShipment = createsRecord({
  kind: 'avto_shipment',
  of: (_: NewShipment) => 'shipments',
  list: (_, signal) => fetchShipments(false, signal),
  same: async ({ id, ref }, sent, signal) => {
    if (ref !== sent.ref) return false;
    const cars = sent.vehicle_ids.length > 0 ? await fetchAllVehicles(signal) : [];
    return sent.vehicle_ids.every((car) => cars.find((one) => one.id === car)?.shipment?.id === id);
  },
  name: ({ ref }) => ref,
  send: async (body, signal) => {
    const waiting = new Set(body.vehicle_ids.length > 0 ? (await lookNow(fetchWaiting)).map((car) => car.id) : []);
    // A car that a colleague has put on another shipment would leave that one.
    if (!body.vehicle_ids.every((id) => waiting.has(id))) throw new ToldError(i18n.t('mobile.common.changed'));
    return post<unknown>(PATH, body, { signal });
  },
});

export const patchShipment = (id: string, changes: Partial<Pick<AvtoShipment, 'eta'>>) =>
  patch<AvtoShipment>(`${PATH}/${pathId(id)}`, changes);

/** Moves all its cars that are on the way, and tells how many. It may be sent again. */
export const moveShipment = (id: string, stage: ImportStage) =>
  post<{ moved: number }>(`${PATH}/${pathId(id)}/stage`, { stage });
