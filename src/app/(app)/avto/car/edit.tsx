import { useParams } from '@/ui/useParams';
import { VehicleForm } from '@/workspaces/avto/car/vehicleForm';

export default function EditCar() {
  const { id = '' } = useParams();
  return <VehicleForm key={id} id={id} />;
}
