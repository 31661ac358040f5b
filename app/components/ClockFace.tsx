import { memo } from 'react';
import { G, Line, Text as SvgText } from 'react-native-svg';

const TICKS = 48;
/** Clockwise from the one o'clock position: noon is at the top, midnight at the bottom. */
const labels = ['2', '4', '6PM', '8', '10', '12AM', '2', '4', '6AM', '8', '10', '12PM'];

interface ClockFaceProps {
  r: number;
  stroke: string;
}

/** A 24-hour clock face, centred on the origin of the surrounding SVG. */
export const ClockFace = memo(function ClockFace({ r, stroke }: ClockFaceProps) {
  const at = (turn: number, reach: number) => [Math.sin(turn * 2 * Math.PI) * reach, -Math.cos(turn * 2 * Math.PI) * reach] as const;
  return (
    <G>
      {Array.from({ length: TICKS }, (_, tick) => {
        const [[x1, y1], [x2, y2]] = [at(tick / TICKS, r - 5), at(tick / TICKS, r - 12)];
        return <Line key={tick} x1={x1} y1={y1} x2={x2} y2={y2} stroke={stroke} strokeWidth={tick % 4 ? 1 : 3} />;
      })}
      {labels.map((label, index) => {
        const [x, y] = at((index + 1) / labels.length, r - 26);
        return <SvgText key={index} x={x} y={y + 6} fontSize={12} fill={stroke} textAnchor="middle">{label}</SvgText>;
      })}
    </G>
  );
});
