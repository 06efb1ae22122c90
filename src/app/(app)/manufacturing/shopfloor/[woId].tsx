import { useEffect } from 'react';
import { PageState } from '@/ui/pageState';
import { useParams } from '@/ui/useParams';
import { FloorIdle } from '@/workspaces/manufacturing/floor/idle';
import { OperatorLogin } from '@/workspaces/manufacturing/floor/login';
import { FloorOperation } from '@/workspaces/manufacturing/floor/operation';
import { useFloorStore } from '@/workspaces/manufacturing/floorStore';

/** An operation at the terminal, for the operator who is signed in there. */
export default function FloorOperationScreen() {
  const { woId = '' } = useParams();
  const center = useFloorStore((floor) => floor.wcId);
  const loaded = useFloorStore((floor) => floor.loaded);
  const operator = useFloorStore((floor) => floor.operator);
  const load = useFloorStore((floor) => floor.load);
  const setCenter = useFloorStore((floor) => floor.setWc);
  const setOperator = useFloorStore((floor) => floor.setOperator);
  useEffect(() => {
    load();
  }, [load]);

  if (!loaded) return <PageState />;
  if (!operator) return <OperatorLogin center={center} onLogin={setOperator} onNoCenter={() => setCenter(null)} />;
  return (
    <FloorIdle>
      <FloorOperation
        key={woId}
        id={woId}
        operator={operator}
        onCenter={(id) => !useFloorStore.getState().wcId && setCenter(id)}
      />
    </FloorIdle>
  );
}
