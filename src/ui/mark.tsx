import Svg, { Path, Rect } from 'react-native-svg';
import { colors } from './theme';

/** The app's own mark: a T whose stem turns into a rising step. */
export const Mark = ({ size }: { size: number }) => (
  <Svg width={size} height={size} viewBox="0 0 64 64" aria-hidden>
    <Rect width="64" height="64" rx="18" fill={colors.primary} />
    <Path d="M15 17h34v9H36.500v21h-9V26H15z" fill="#FFFFFF" />
    <Path d="M41 47V35h8v12z" fill={colors.cyan} />
  </Svg>
);
