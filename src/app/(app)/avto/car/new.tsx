import { VehicleForm } from '@/workspaces/avto/car/vehicleForm';

export default function NewCar() {
  return <VehicleForm />;
}
