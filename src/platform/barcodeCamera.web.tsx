import { useState } from 'react';
import { type StyleProp, TextInput, View, type ViewStyle } from 'react-native';
import type { CameraPermission } from './barcodeCamera';

export const useCameraPermission = (): CameraPermission => ({ state: 'granted', canAsk: true, ask: async () => {} });

type Props = { active: boolean; onCode: (code: string) => void; style?: StyleProp<ViewStyle> };

/** Browsers read no barcodes, so the code is typed in where the picture would be. */
export function BarcodeCamera({ active, onCode, style }: Props) {
  const [code, setCode] = useState('');
  const submit = () => {
    onCode(code);
    setCode('');
  };
  return (
    <View
      style={[{ backgroundColor: '#000000', alignItems: 'center', justifyContent: 'flex-end', padding: 12 }, style]}
    >
      {active && (
        <TextInput
          value={code}
          onChangeText={setCode}
          onSubmitEditing={submit}
          blurOnSubmit={false}
          placeholder="0 000000 000000"
          placeholderTextColor="#9A9AA5"
          aria-label="barcode"
          style={{
            width: 200,
            padding: 8,
            borderRadius: 8,
            color: '#FFFFFF',
            backgroundColor: '#2A2A35',
            textAlign: 'center',
          }}
        />
      )}
    </View>
  );
}
