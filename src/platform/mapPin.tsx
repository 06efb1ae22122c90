import { View } from 'react-native';

/** The mark of a place; its tip stands on it. Android's own pins know no grey. */
export const MapPin = ({ color = '#DC2626' }: { color?: string }) => (
  <View style={{ width: 28, height: 32, alignItems: 'center', paddingTop: 2 }}>
    <View style={[DROP, { backgroundColor: color }]}>
      <View style={{ width: 8, height: 8, borderRadius: 4, backgroundColor: '#FFFFFF' }} />
    </View>
  </View>
);

const DROP = {
  width: 24,
  height: 24,
  alignItems: 'center',
  justifyContent: 'center',
  borderWidth: 2,
  borderColor: '#FFFFFF',
  borderRadius: 12,
  borderBottomRightRadius: 0,
  transform: [{ rotate: '45deg' }],
} as const;
