import { useEffect, useState } from 'react';
import { View } from 'react-native';
import { PageState } from '@/ui/pageState';
import { kit } from '@/ui/styles';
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

  const [worker, setWorker] = useState(operator);
  if (operator && operator !== worker) setWorker(operator);

  if (!loaded) return <PageState />;
  return (
    <>
      {!operator && <OperatorLogin center={center} onLogin={setOperator} onNoCenter={() => setCenter(null)} />}
      {worker && (
        // What he has typed waits until he has entered his PIN again, or somebody else has.
        <View style={operator ? kit.fill : { display: 'none' }}>
          <FloorIdle>
            <FloorOperation
              key={`${woId} ${worker.user_id ?? worker.name}`}
              id={woId}
              operator={worker}
              onCenter={(id) => !useFloorStore.getState().wcId && setCenter(id)}
            />
          </FloorIdle>
        </View>
      )}
    </>
  );
}
