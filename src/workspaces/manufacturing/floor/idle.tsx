import { type ReactNode, useEffect } from 'react';
import { View } from 'react-native';
import { kit } from '@/ui/styles';
import { useFloorStore } from '../floorStore';
import { fetchDowntimeReasons } from '../reasons';
import { fetchFloorDevice } from '../shopfloor';

const CHECK = 10_000;

/** Around what an operator works with: it signs him out when nobody has touched it for a while. */
export function FloorIdle({ children }: { children: ReactNode }) {
  const operator = useFloorStore((floor) => floor.operator);
  const setIdleMin = useFloorStore((floor) => floor.setIdleMin);
  const touch = useFloorStore((floor) => floor.touch);
  const check = useFloorStore((floor) => floor.check);
  useEffect(() => {
    fetchFloorDevice().then(
      ({ idle_min }) => setIdleMin(idle_min),
      () => {},
    );
    for (const kind of ['downtime', 'scrap'] as const) fetchDowntimeReasons(kind).catch(() => {}); // to be kept
  }, [setIdleMin]);
  useEffect(() => {
    if (!operator) return;
    check(); // the terminal may have been left for other screens
    const timer = setInterval(check, CHECK);
    return () => clearInterval(timer);
  }, [operator, check]);
  const see = () => {
    touch();
    return false; // the touch goes on to what it was meant for
  };
  return (
    <View style={kit.fill} onStartShouldSetResponderCapture={see}>
      {children}
    </View>
  );
}
