import type { ReactNode } from 'react';
import { StyleSheet } from 'react-native';
import { Icon } from '../../components/Icon';
import { ListRow } from '../../components/ListRow';
import { look } from '../../components/look';
import { airName, airState, type AirTarget } from './AirUnits';

/** An air unit among the panels of a `ValuesPage`, with the state that it will get. */
export const AirRow = ({ unit, onPress, right }: { unit: AirTarget; onPress: () => void; right?: ReactNode }) => (
  <ListRow isPanel title={airName(unit)} subtitle={airState(unit)} icon={<Icon name="SHEBEI_ICON_KT" />} right={right} onPress={onPress} style={styles.row} />
);

const styles = StyleSheet.create({ row: { marginTop: 0, marginBottom: look.gap } });
