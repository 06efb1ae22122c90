import type { CarShipment } from './vehicles';

export type ImportGroup<C> = { key: string; shipment: CarShipment | null; cars: C[] };

const NONE = 'none';

/** The cars by their shipment, each where its first car stands; those without one come last. */
export function groupsOf<C extends { shipment: CarShipment | null }>(cars: readonly C[]): ImportGroup<C>[] {
  const groups = new Map<string, ImportGroup<C>>();
  for (const car of cars) {
    const key = car.shipment?.id ?? NONE;
    const group = groups.get(key);
    if (group) group.cars.push(car);
    else groups.set(key, { key, shipment: car.shipment, cars: [car] });
  }
  const all = [...groups.values()];
  return [...all.filter((group) => group.shipment), ...all.filter((group) => !group.shipment)];
}
