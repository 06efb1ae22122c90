import { type Ref, useImperativeHandle, useRef } from 'react';

export type DrawingHandle = { toPng(): Promise<string> };
type Props = { paths: string[]; color: string; width: number; ref?: Ref<DrawingHandle> };

const PEN = { fill: 'none', strokeLinecap: 'round', strokeLinejoin: 'round' } as const;

/** White paper with pen strokes; a canvas draws the same strokes for the PNG. */
export function Drawing({ paths, color, width, ref }: Props) {
  const paper = useRef<SVGSVGElement>(null);
  useImperativeHandle(ref, () => ({
    toPng: async () => {
      const size = paper.current?.getBoundingClientRect();
      if (!size?.width) throw new Error('signature capture unavailable');
      const canvas = Object.assign(document.createElement('canvas'), {
        width: size.width * 2,
        height: size.height * 2,
      });
      const pen = canvas.getContext('2d') as CanvasRenderingContext2D;
      pen.scale(2, 2);
      pen.fillStyle = '#FFFFFF';
      pen.fillRect(0, 0, size.width, size.height);
      Object.assign(pen, { strokeStyle: color, lineWidth: width, lineCap: 'round', lineJoin: 'round' });
      for (const d of paths) pen.stroke(new Path2D(d));
      return canvas.toDataURL('image/png').split(',')[1];
    },
  }));
  return (
    <svg ref={paper} width="100%" height="100%" style={{ background: '#FFFFFF' }} aria-hidden="true">
      {paths.map((d, i) => (
        <path key={i} d={d} stroke={color} strokeWidth={width} {...PEN} />
      ))}
    </svg>
  );
}
