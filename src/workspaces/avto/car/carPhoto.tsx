import { type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import { Icon } from '@/ui/icon';
import { AuthImage } from '@/ui/serverFiles';
import { colors, TINT } from '@/ui/theme';
import { vehicleFilePath } from '../vehicles';

type Props = {
  vehicleId: string;
  fileId: string | null | undefined;
  /** Its size and corners. */
  style?: StyleProp<ViewStyle>;
  /** "contain" shows the whole picture. */
  fit?: 'cover' | 'contain';
};

/** A picture of a car, or a car where there is none. */
export const CarPhoto = ({ vehicleId, fileId, style, fit = 'cover' }: Props) =>
  fileId ? (
    <AuthImage path={vehicleFilePath(vehicleId, fileId)} style={style} contain={fit === 'contain'} />
  ) : (
    <View style={[s.none, style]}>
      <Icon name="car-outline" size={28} color={colors.textMuted} />
    </View>
  );

const s = StyleSheet.create({
  none: { alignItems: 'center', justifyContent: 'center', overflow: 'hidden', backgroundColor: TINT.grey.bg },
});
