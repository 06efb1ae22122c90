import { type Ref, useImperativeHandle } from 'react';
import { View } from 'react-native';

export type DrawingHandle = { toPng(): Promise<string> };

export function Drawing({ paths, ref }: { paths: string[]; color: string; width: number; ref?: Ref<DrawingHandle> }) {
  useImperativeHandle(ref, () => ({ toPng: async () => Buffer.from(paths.join('\n')).toString('base64') }));
  return <View testID="drawing" />;
}
