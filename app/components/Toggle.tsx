import { useContext, useEffect, useState } from 'react';
import { Animated, StyleSheet } from 'react-native';
import { moveTo } from '../core/animation';
import { look, OnLight, theme } from './look';
import { Touchable } from './Touchable';

const TRAVEL = 20;

interface ToggleProps {
  name: string;
  isOn: boolean;
  onChange: (isOn: boolean) => void;
  disabled?: boolean;
}

export function Toggle({ name, isOn, onChange, disabled }: ToggleProps) {
  return (
    <Touchable role="switch" name={name} checked={isOn} onPress={() => onChange(!isOn)} disabled={disabled} style={styles.area}>
      <ToggleMark isOn={isOn} />
    </Touchable>
  );
}

/** Shows the state only. */
export function ToggleMark({ isOn }: { isOn: boolean }) {
  const lit = useContext(OnLight) ? look.onAccent : theme().button.specialBackground;
  const [position] = useState(() => new Animated.Value(isOn ? 1 : 0));
  useEffect(() => {
    moveTo(position, isOn ? 1 : 0, 180).start();
  }, [position, isOn]);

  return (
    <Animated.View style={[styles.track, { backgroundColor: isOn ? lit : '#5A5F66' }]}>
      <Animated.View
        style={[styles.thumb, { transform: [{ translateX: position.interpolate({ inputRange: [0, 1], outputRange: [0, TRAVEL] }) }] }]}
      />
    </Animated.View>
  );
}

const styles = StyleSheet.create({
  area: { minWidth: 56, minHeight: look.touch, alignItems: 'center', justifyContent: 'center' },
  track: { width: 48, height: 28, borderRadius: 14, padding: 2 },
  thumb: { width: 24, height: 24, borderRadius: 12, backgroundColor: '#FFFFFF', boxShadow: '0 1px 3px rgba(0, 0, 0, 0.4)' },
});
