import { type BarcodeType, CameraView, useCameraPermissions } from 'expo-camera';
import { useEffect } from 'react';
import { AppState, type StyleProp, View, type ViewStyle } from 'react-native';

const KINDS: BarcodeType[] = [
  'ean13',
  'ean8',
  'upc_a',
  'upc_e',
  'code128',
  'code39',
  'code93',
  'itf14',
  'codabar',
  'qr',
];

export type CameraPermission = {
  state: 'unknown' | 'granted' | 'denied';
  canAsk: boolean;
  ask: () => Promise<unknown>;
};

export function useCameraPermission(): CameraPermission {
  const [permission, ask, look] = useCameraPermissions();
  const state = !permission ? 'unknown' : permission.granted ? 'granted' : 'denied';
  useEffect(() => {
    if (state !== 'denied') return;
    const { remove } = AppState.addEventListener('change', (now) => {
      if (now === 'active') look(); // it may have been given in the settings
    });
    return remove;
  }, [state, look]);
  return { state, canAsk: permission?.canAskAgain ?? true, ask };
}

type Props = { active: boolean; onCode: (code: string) => void; style?: StyleProp<ViewStyle> };

/** The live picture of the back camera, which reports every code it sees, again and again. */
export function BarcodeCamera({ active, onCode, style }: Props) {
  return (
    <View style={style}>
      {active && (
        <CameraView
          style={{ flex: 1 }}
          facing="back"
          barcodeScannerSettings={{ barcodeTypes: KINDS }}
          onBarcodeScanned={({ data }) => onCode(data ?? '')}
        />
      )}
    </View>
  );
}
