import { useEffect, useState } from 'react';
import { PageState } from '@/ui/pageState';
import { useBackStep } from '@/ui/useStay';
import { CenterChoice } from '@/workspaces/manufacturing/floor/centers';
import { FloorIdle } from '@/workspaces/manufacturing/floor/idle';
import { OperatorLogin } from '@/workspaces/manufacturing/floor/login';
import { FloorQueue } from '@/workspaces/manufacturing/floor/queue';
import { useFloorStore } from '@/workspaces/manufacturing/floorStore';

/** The terminal of a work centre: who works there, and what waits for him. */
export default function ShopfloorScreen() {
  const center = useFloorStore((floor) => floor.wcId);
  const loaded = useFloorStore((floor) => floor.loaded);
  const operator = useFloorStore((floor) => floor.operator);
  const load = useFloorStore((floor) => floor.load);
  const setCenter = useFloorStore((floor) => floor.setWc);
  const setOperator = useFloorStore((floor) => floor.setOperator);
  useEffect(() => {
    load();
  }, [load]);
  const [choosing, setChoosing] = useState(false);
  const stay = () => {
    setChoosing(false);
    return true;
  };
  useBackStep(choosing && center ? stay : null); // the old one stays until another is chosen

  if (!loaded) return <PageState />;
  if (!center || choosing) {
    return (
      <CenterChoice
        onChoose={(id) => {
          setCenter(id);
          setChoosing(false);
        }}
      />
    );
  }
  if (!operator) {
    return <OperatorLogin center={center} onLogin={setOperator} onNoCenter={() => setChoosing(true)} />;
  }
  return (
    <FloorIdle>
      <FloorQueue center={center} operator={operator} onChangeCenter={() => setChoosing(true)} />
    </FloorIdle>
  );
}
