import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { Marker } from './Marker';
import { TouchArea, type Point, type TouchAreaProps } from './TouchArea';

interface ColourChartProps extends Pick<TouchAreaProps, 'name' | 'value' | 'onStep' | 'disabled'> {
  width: number;
  height: number;
  /** In units of the drawing. */
  marker: Point & { colour: string; size?: number };
  /** Position of the finger, in units of the drawing. */
  onMove: (point: Point) => void;
  onRelease: (point: Point) => void;
  /** Axes and background. Pass the same element each time, so that only the marker is redrawn. */
  drawing: ReactNode;
  /** Moves with the marker: its value as text. */
  label?: ReactNode;
}

/** A chart to pick a colour from. The owner converts positions to colours. */
export function ColourChart({ width, height, marker, onMove, onRelease, drawing, label, ...area }: ColourChartProps) {
  const scaled = ({ x, y }: Point): Point => ({ x: x * width, y: y * height });
  return (
    <TouchArea {...area} onMove={point => onMove(scaled(point))} onRelease={point => onRelease(scaled(point))} style={[styles.chart, { width, height }]}>
      {drawing}
      <Marker {...marker} />
      {label && <View pointerEvents="none" style={[styles.label, { transform: [{ translateX: marker.x }, { translateY: marker.y }] }]}>{label}</View>}
    </TouchArea>
  );
}

const styles = StyleSheet.create({
  chart: { alignSelf: 'center', marginVertical: 12 },
  label: { position: 'absolute', left: 0, top: 0 },
});
