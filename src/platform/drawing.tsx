import { type Ref, useImperativeHandle, useRef } from 'react';
import Svg, { Path, Rect } from 'react-native-svg';

export type DrawingHandle = { toPng(): Promise<string> };
type Props = { paths: string[]; color: string; width: number; ref?: Ref<DrawingHandle> };

/** White paper with pen strokes that can be read out as a PNG in base64. */
export function Drawing({ paths, color, width, ref }: Props) {
  const svg = useRef<Svg>(null);
  useImperativeHandle(ref, () => ({
    toPng: () =>
      new Promise((resolve, reject) => {
        if (!svg.current?.toDataURL) reject(new Error('signature capture unavailable'));
        else svg.current.toDataURL((png) => resolve(png.replace(/\s/g, '')));
      }),
  }));
  return (
    <Svg ref={svg} width="100%" height="100%">
      <Rect width="100%" height="100%" fill="#FFFFFF" />
      {paths.map((d, i) => (
        <Path
          key={i}
          d={d}
          stroke={color}
          strokeWidth={width}
          strokeLinecap="round"
          strokeLinejoin="round"
          fill="none"
        />
      ))}
    </Svg>
  );
}
