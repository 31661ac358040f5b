import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { Marker } from './Marker';
import { TouchArea, type Point, type TouchAreaProps } from './TouchArea';

interface ColourChartProps extends Pick<TouchAreaProps, 'name' | 'value' | 'onStep' | 'disabled'> {
  width: number;
  height: number;
  /** On the drawing, in its own units. */
  marker: Point & { colour: string; size?: number };
  /** The finger's place on the drawing, in its own units. */
  onMove: (point: Point) => void;
  onRelease: (point: Point) => void;
  /** Axes and picture. Hand over the same element each time: only the marker is to move. */
  drawing: ReactNode;
  /** Goes with the marker: its value in words. */
  label?: ReactNode;
}

/** A chart to choose a colour on. What a place on it means, its owner knows. */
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
