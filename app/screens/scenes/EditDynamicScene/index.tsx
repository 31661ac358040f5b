import { FlatList, View } from 'react-native';
import { Button } from '../../../components/Button';
import { Dialog } from '../../../components/Dialog';
import { EmptyState } from '../../../components/EmptyState';
import { FieldRow } from '../../../components/FieldRow';
import { Icon } from '../../../components/Icon';
import { ListRow } from '../../../components/ListRow';
import { look } from '../../../components/look';
import { NavButton } from '../../../components/NavBar';
import { Page } from '../../../components/Page';
import { Section, SectionTitle } from '../../../components/Section';
import { SegmentRow } from '../../../components/SegmentRow';
import { ValueRow } from '../../../components/SettingRows';
import { SortableList } from '../../../components/SortableList';
import { SortRow } from '../../../components/SortRow';
import { WaitingRows } from '../../../components/WaitingRows';
import { AppGlobals } from '../../../core/AppGlobals';
import { MessageCatalog } from '../../../core/MessageCatalog';
import { screen, type ViewProps } from '../../../core/Screen';
import { colourLoops, RHYTHM_DEMO } from '../../../home/scenes/dynamicModels';
import { LoadFailed } from '../../LoadFailed';
import { cycleText } from '../DynamicCycle';
import { ItemPanel, itemIcon } from '../items/ItemPanel';
import { rowOfModel } from '../modelRows';
import { scenePicture } from '../ScenePictures';
import { EditDynamicScene } from './EditDynamicScene';

type Props = ViewProps<EditDynamicScene>;

function EditDynamicSceneView({ screen: page, state }: Props) {
  const { t } = MessageCatalog;
  const { rows, sorted, hasLoadFailed, isGone, isSaving, open, deleting } = state;
  const close = () => page.setState({ deleting: undefined });
  return (
    <Page
      title={page.title}
      right={sorted ? <NavButton name={t('add_home_txt1')} onPress={() => page.endSorting()} />
        : !isSaving && rows && rows.length > 1 && <NavButton name={t('sort')} onPress={() => page.startSorting()} />}
      foot={rows && !sorted && <Button title={t('add_home_txt1')} isBusy={isSaving} onPress={() => void page.done()} />}
    >
      {hasLoadFailed ? <LoadFailed onRetry={() => void page.load()} />
        : isGone ? <EmptyState />
        : !rows ? <WaitingRows />
        : sorted ? (
          <View style={{ flex: 1, paddingTop: look.gap }}>
            <SortableList
              items={sorted} keyOf={({ key }) => key} nameOf={({ name }) => name} onMove={(from, to) => page.move(from, to)}
              renderRow={(row, isLifted) => <SortRow name={row.name} icon={itemIcon(row)} isLifted={isLifted} />}
            />
          </View>
        ) : (
          // Blocked while saving: changes after "Done" would not be stored.
          <FlatList
            data={rows}
            extraData={open}
            pointerEvents={isSaving ? 'none' : 'auto'}
            keyExtractor={({ key }) => key}
            keyboardShouldPersistTaps="handled"
            automaticallyAdjustKeyboardInsets
            contentContainerStyle={{ paddingBottom: 20 }}
            ListHeaderComponent={<Head screen={page} state={state} />}
            renderItem={({ item }) => (
              <ItemPanel
                item={item}
                isOpen={item.key === open}
                onToggle={() => page.setState({ open: item.key === open ? undefined : item.key })}
                onChange={change => page.change(item.key, change)}
                onLongPress={() => page.setState({ deleting: item })}
              />
            )}
            ListFooterComponent={<ListRow isPanel title={t(page.isFusion ? 'add_scene' : 'add_devices')} icon={<Icon name="ADD_ICON" />} onPress={() => page.add()} />}
          />
        )}
      {deleting && <Dialog title={deleting.name} message={t('modal_txt1')} isWarning onClose={close} onConfirm={() => page.delete(deleting)} />}
    </Page>
  );
}

const digits = (text: string) => text.replace(/\D/g, '');

/** What holds for the whole scene. */
function Head({ screen: page, state }: Props) {
  const { t } = MessageCatalog;
  const { rows, name, icon, cycleCount, modeType, time, level, isWarm, colours, stopScenes } = state;
  const { IS_THEME_IMAGE_LOCAL: isOwnTheme } = AppGlobals;
  const model = rowOfModel(modeType);
  const timeName = model.time ?? (!isOwnTheme && modeType === RHYTHM_DEMO ? 'time' : undefined);
  return (
    <>
      <Section>
        <FieldRow name={t('dynamic_scene_name')} placeholder={t('modal_txt7')} value={name} onChangeText={text => page.setState({ name: text })} />
        <ListRow title={t('dynamic_scene_icon')} icon={<Icon name={scenePicture(icon)} />} onPress={() => page.chooseIcon()} />
        {isOwnTheme && <ValueRow name={t('room')} value={page.roomName} onPress={() => page.chooseRoom()} />}
        <ValueRow name={t('dynamic_cycle')} value={cycleText(cycleCount)} onPress={() => page.chooseCycle()} />
      </Section>
      <Section>
        <ListRow title={t('mode')} subtitle={t(model.name)} onPress={() => page.chooseModel()} />
        {timeName && (
          <FieldRow
            name={t(timeName)} placeholder={t('please_enter_time_toast')} keyboardType="number-pad" value={time}
            onChangeText={text => page.setState({ time: digits(text) })}
          />
        )}
        {model.hasTone && (
          <SegmentRow
            name={t('temperature')} choices={[{ value: false, name: t('cool') }, { value: true, name: t('warm') }]} chosen={isWarm}
            onChoose={chosen => page.setState({ isWarm: chosen })}
          />
        )}
        {model.hasColours && (
          <SegmentRow
            name={t('temperature')} choices={colourLoops.map((loop, value) => ({ value, name: loop.name }))} chosen={colours}
            onChoose={chosen => page.setState({ colours: chosen })}
          />
        )}
        {isOwnTheme && model.hasLevel && (
          <FieldRow
            name={t('brightness_txt1')} placeholder={t('brightness_txt2')} keyboardType="number-pad" value={level}
            onChangeText={text => page.setState({ level: digits(text) })}
          />
        )}
        {isOwnTheme && page.isFusion && (
          <ValueRow name={t('stop_scene')} value={stopScenes.length ? `${stopScenes.length}${t('scenes')}` : t('nothing')} onPress={() => page.chooseStopScenes()} />
        )}
      </Section>
      {!!rows?.length && <SectionTitle>{`${t('lights_status')}(${rows.length})`}</SectionTitle>}
    </>
  );
}

export default screen(EditDynamicScene, EditDynamicSceneView);
