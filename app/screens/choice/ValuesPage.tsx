import { memo, type ReactElement } from 'react';
import { FlatList, StyleSheet } from 'react-native';
import { Button } from '../../components/Button';
import { ControlPanel } from '../../components/ControlPanel';
import { CurtainMoves } from '../../components/CurtainMoves';
import { deviceIcon } from '../../components/deviceIcons';
import { EmptyState } from '../../components/EmptyState';
import { Icon, type IconName } from '../../components/Icon';
import { LevelLine, StateLine } from '../../components/LevelLine';
import { ListRow } from '../../components/ListRow';
import { look } from '../../components/look';
import { Page } from '../../components/Page';
import { Touchable } from '../../components/Touchable';
import { WaitingRows } from '../../components/WaitingRows';
import { AppGlobals } from '../../core/AppGlobals';
import { refuse } from '../../core/guards';
import { MessageCatalog, type MessageKey } from '../../core/MessageCatalog';
import { useScreenState } from '../../core/Screen';
import { colourOf } from '../../mesh/devices/colourOf';
import { useDragged } from '../lights/tiles/useDragged';
import { keyOf, type Named, type Target } from './targets';
import type { TargetValues, ValuesParams } from './TargetValues';

interface ValuesPageProps<Own extends Named> {
  page: TargetValues<ValuesParams, Own>;
  title: MessageKey;
  /** Replaces the title: the user's name for what these targets belong to. */
  name?: string;
  /** Renders a row for anything that isn't a target of the mesh. */
  renderOwn?: (target: Own) => ReactElement;
  onRemove?: (target: Target) => void;
}

/** A panel for each target, above the button that hands them all back. */
export function ValuesPage<Own extends Named>({ page, title, name, renderOwn, onRemove }: ValuesPageProps<Own>) {
  const { t } = MessageCatalog;
  const { targets } = useScreenState(page);
  return (
    <Page title={name ?? t(title)} foot={targets && <Button title={t('add_home_txt1')} onPress={() => page.done()} />}>
      {!targets ? <WaitingRows /> : (
        <FlatList
          data={targets}
          keyExtractor={keyOf}
          renderItem={({ item }) => ('isHsl' in item ? <TargetPanel target={item} page={page} isFixed={page.isFixed(item)} onRemove={onRemove} /> : renderOwn?.(item) ?? null)}
          ListEmptyComponent={<EmptyState />}
          ListFooterComponent={<Button kind="plain" title={t('add_delete')} onPress={() => page.openChoice()} style={styles.add} />}
          contentContainerStyle={styles.list}
          initialNumToRender={8}
          windowSize={7}
        />
      )}
    </Page>
  );
}

interface TargetPanelProps {
  target: Target;
  page: TargetValues<ValuesParams, Named>;
  isFixed: boolean;
  onRemove?: (target: Target) => void;
}

/** Shows only what the target can do. Memoised, as a scene may have hundreds of targets of which one changes. */
const TargetPanel = memo(function TargetPanel({ target, page, isFixed, onRemove }: TargetPanelProps) {
  const { name, isHsl, isCtl, isLevel } = target;
  const { onOff, level, ...slide } = useDragged(target, (to, type) => page.level(target, to, type));
  const remover = onRemove && <RemoveButton name={name} isInRow={isFixed} onPress={() => onRemove(target)} />;
  if (isFixed) return <ListRow isPanel isOffline title={name} icon={<Icon name={deviceIcon(target)!} size={27} />} right={remover} onPress={() => refuse('toast21')} style={styles.fixed} />;
  const isCurtain = target.apperanceType === AppGlobals.CURTAIN_TYPE;
  const colour = onOff ? colourOf(target) : undefined;
  const details = isHsl || isCtl ? undefined : page.detailsOf(target);
  return (
    <ControlPanel
      name={name}
      icon={deviceIcon({ ...target, onOff })!}
      isOn={onOff}
      light={{ level, colours: colour ? [colour] : [] }}
      isOffline={target.isLine === 0}
      onToggle={isCurtain ? undefined : () => page.toggle(target)}
      onColour={isHsl || isCtl ? () => page.openColour(target) : undefined}
      right={(
        <>
          {details && <RowButton name={`${name}, ${MessageCatalog.t(details.name)}`} icon={details.icon} onPress={details.open} />}
          {remover}
        </>
      )}
    >
      {isCurtain && (
        <CurtainMoves
          name={name} pid={target.pid} cid={target.cid}
          onOpen={() => page.drive(target, true)} onStop={() => page.stop(target)} onClose={() => page.drive(target, false)}
        />
      )}
      {isCurtain || isHsl || isCtl || isLevel
        ? <LevelLine name={name} level={level} colour={colour} of={isCurtain ? 'position' : 'level'} {...slide} />
        : <StateLine isOn={onOff} />}
    </ControlPanel>
  );
});

const RowButton = ({ name, icon, isInRow = false, onPress }: { name: string; icon: IconName; isInRow?: boolean; onPress: () => void }) => (
  <Touchable role="button" name={name} onPress={onPress} style={[styles.button, isInRow && styles.inRow]}><Icon name={icon} size={22} /></Touchable>
);

/** Removes the named item from the list. `isInRow` aligns it with the buttons on panels with controls. */
export const RemoveButton = ({ name, isInRow, onPress }: { name: string; isInRow?: boolean; onPress: () => void }) =>
  <RowButton name={`${name}, ${MessageCatalog.t('delete')}`} icon="ICON_DELETE" isInRow={isInRow} onPress={onPress} />;

const styles = StyleSheet.create({
  list: { flexGrow: 1, paddingTop: look.gap, paddingBottom: 20 },
  fixed: { marginTop: 0, marginBottom: look.gap },
  add: { marginHorizontal: look.gap },
  button: { width: 48, height: 48, alignItems: 'center', justifyContent: 'center' },
  inRow: { marginRight: -look.inset },
});
