import { Button } from '../../../components/Button';
import { Dialog } from '../../../components/Dialog';
import { FieldRow } from '../../../components/FieldRow';
import { HelpDialog } from '../../../components/HelpDialog';
import { LevelRow } from '../../../components/LevelLine';
import { ListRow } from '../../../components/ListRow';
import { Page } from '../../../components/Page';
import { Section } from '../../../components/Section';
import { ToggleRow, ValueRow } from '../../../components/SettingRows';
import { MessageCatalog } from '../../../core/MessageCatalog';
import { useObservable } from '../../../core/observable';
import { screen, type ViewProps } from '../../../core/Screen';
import { DeviceFunctionByPidCidUtil } from '../../../mesh/devices/DeviceFunctionByPidCidUtil';
import { useUnits } from '../../../mesh/devices/useUnits';
import { useCurrentName } from '../../currentName';
import { FirmwareDialog } from '../../DeviceDialogs';
import { timeText } from '../../scenes/items/timeText';
import { lightModels } from '../lightModels';
import { wiresOf, wiringChoice, wiringChoices } from '../wiring';
import { DeviceSetting } from './DeviceSetting';

const { t } = MessageCatalog;
const helpLines = ['device_setting_tips1', 'device_setting_tips2', 'device_setting_tips3', 'device_setting_tips4', 'device_setting_tips5', 'device_setting_tips6'] as const;

const DeviceSettingView = ({ screen: page, state }: ViewProps<DeviceSetting>) => {
  const { subject, lamp, pages, canMove } = page;
  const { onOff } = useUnits(subject.currentState, undefined);
  useObservable(lamp.values);
  const { has } = lamp;
  const { target } = subject;
  const known = useCurrentName(target, page.params.updateName);
  /** The current room, until another one is saved. */
  const roomName = state.rooms?.find(({ roomId }) => roomId === subject.roomId)?.name ?? '';
  return (
    <Page
      title={page.name} scrolls
      foot={<Button title={t('save_config')} onPress={() => void page.save()} />}
      onHelp={has.help ? () => page.setState({ dialog: 'help' }) : undefined}
    >
      <Section>
        {has.onOff && <ToggleRow name={t('on_off')} isOn={onOff} onChange={isOn => page.turn(isOn)} />}
        <FieldRow name={t('name').trim()} placeholder={t('modal_txt7')} value={page.name} onChangeText={name => page.type({ name })} />
        <ValueRow name={t('room')} value={page.wantedRoom?.name} onPress={canMove ? () => page.chooseRoom() : undefined} />
        {canMove && <FieldRow name={t('new_room')} placeholder={t('modal_txt7')} value={state.newRoom} onChangeText={newRoom => page.type({ newRoom })} />}
      </Section>
      <LampRows page={page} />
      <Section>
        {has.keys && <ListRow title={t('button_setting1')} onPress={() => pages.part('SwitchButtonSetting')} />}
        {has.loads && <ListRow title={t('load_configuration')} onPress={() => pages.part('LightLoadSetting')} />}
      </Section>
      <Section>
        {has.groups && (target.isGroup
          ? <ListRow title={t('fitting')} value={String(page.params.updateMemberCount)} disabled={!subject.roomId} onPress={() => pages.group('')} />
          : <ListRow title={t('groups')} subtitle={t('groups_other_devices')} disabled={!subject.roomId} onPress={() => pages.group(roomName)} />)}
        {has.groups && target.isGroup && <ListRow title={t('group_id')} value={String(target.controlId)} />}
        {has.timer && <ListRow title={t('timer')} onPress={() => pages.timer()} />}
        {has.links && <ListRow title={t('association_configuration')} onPress={() => pages.links()} />}
        {has.more && <MoreRow page={page} />}
      </Section>
      {has.groups && target.isGroup && <ListRow isPanel isWarning title={t('ungroup_accessories')} onPress={() => page.setState({ dialog: 'ungroup' })} />}
      <FirmwareDialog firmware={page.firmware} />
      {state.dialog === 'help' && <HelpDialog lines={helpLines} onClose={() => page.setState({ dialog: undefined })} />}
      {state.dialog === 'ungroup' && (
        <Dialog title={known} message={t('ungroup_accessories')} isWarning onClose={() => page.setState({ dialog: undefined })} onConfirm={() => void page.ungroup()} />
      )}
    </Page>
  );
};

/** Settings that are stored in the lamp. */
function LampRows({ page: { lamp, preview, pages } }: { page: DeviceSetting }) {
  const { has, driver: { pid, cid } } = lamp;
  const { model, current, range, fade, powerOn, power } = useObservable(lamp.values);
  const modelName = model && (lightModels(pid, cid).find(known => known.pid === pid)?.name ?? 'RGBCW');
  return (
    <Section>
      {has.range && <RangeRow preview={preview} end={has.range} />}
      {has.fade && <ValueRow name={t('switch_light_time')} value={fade && timeText(fade.ms)} onPress={() => pages.fade()} />}
      {has.model && <ValueRow name={t('model_select')} value={modelName} onPress={() => pages.model()} />}
      {has.wiring && wireRows({ lamp, pages })}
      {has.current && <ValueRow name={t('current_model_select')} value={range && current && `${current.current}ma`} onPress={() => pages.current()} />}
      {has.powerOn && <ValueRow name={t('power_on_default_action')} value={powerOn?.text} onPress={() => pages.powerOn()} />}
      {has.power && <ValueRow name={t('power_txt')} value={power && `${power.watts}w`} onPress={() => pages.power()} />}
      {has.rhythm && <ListRow title={t('rhythm')} onPress={() => pages.rhythm()} />}
    </Section>
  );
}

function RangeRow({ preview, end }: { preview: DeviceSetting['preview']; end: 'min' | 'max' }) {
  useObservable(preview.chosen);
  const name = t(end === 'min' ? 'min_brightness' : 'max_brightness');
  const { range } = preview;
  // A lamp with a maximum of 0 could never be lit again.
  const [least, most] = end === 'min' ? [0, 50] : [1, 100];
  return <LevelRow name={name} level={range?.[end]} min={least} max={most} onChange={percent => preview.move(end, percent)} onRelease={percent => preview.release(end, percent)} />;
}

/** Only shown once the driver has reported its wiring. */
function wireRows({ lamp: { values, driver: { pid, cid } }, pages }: Pick<DeviceSetting, 'lamp' | 'pages'>) {
  const wiring = values.get().wiring?.wiring;
  if (!wiring?.factory.length) return null;
  const wires = wiresOf(wiring, DeviceFunctionByPidCidUtil.isOnlyCtl(pid, cid));
  const output = (wire: (typeof wires)[number]) => wiringChoices(wiring, wire).find(({ value }) => value === wiringChoice(wiring, wire))?.name ?? '';
  return wires.map(wire => (
    <ListRow
      key={wire} title={t(wires.length === 1 ? 'wiring_mode' : wire === 'cool' ? 'cool_wiring' : 'warm_color_wiring')} value={output(wire)}
      onPress={() => pages.wiring(wire)}
    />
  ));
}

function MoreRow({ page }: { page: DeviceSetting }) {
  const offer = useObservable(page.firmware.offer);
  return <ListRow title={t('more_setting')} hasNews={!!offer} value={offer && t('new_version_update')} onPress={() => page.pages.more(page.firmware.device().version, !!offer)} />;
}

export default screen(DeviceSetting, DeviceSettingView);
