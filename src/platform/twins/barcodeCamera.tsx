import { TextInput } from 'react-native';
import { phone } from './phone';

export const useCameraPermission = () => ({
  state: phone.cameraAllowed ? ('granted' as const) : ('denied' as const),
  canAsk: true,
  ask: async () => {},
});

/** Type a code into it and submit. */
export const BarcodeCamera = ({ active, onCode }: { active: boolean; onCode: (code: string) => void }) =>
  active ? <TextInput testID="camera" onSubmitEditing={(e) => onCode(e.nativeEvent.text)} /> : null;
