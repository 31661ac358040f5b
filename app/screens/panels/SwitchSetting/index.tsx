import { Button } from '../../../components/Button';
import { FieldRow } from '../../../components/FieldRow';
import { HelpDialog } from '../../../components/HelpDialog';
import { Icon, type IconName } from '../../../components/Icon';
import { LevelRow } from '../../../components/LevelLine';
import { ListRow } from '../../../components/ListRow';
import { Page } from '../../../components/Page';
import { Section } from '../../../components/Section';
import { ValueRow } from '../../../components/SettingRows';
import { AppGlobals } from '../../../core/AppGlobals';
import { isDemo, isProvider } from '../../../core/conditions';
import { MessageCatalog } from '../../../core/MessageCatalog';
import { useObservable } from '../../../core/observable';
import { screen, type ViewProps } from '../../../core/Screen';
import { FirmwareDialog, WakeDialog } from '../../DeviceDialogs';
import { MigrationDialogs } from '../../lights/migration/MigrationDialogs';
import { BacklightHoursRow } from '../BacklightHoursRow';
import { SettingsFace } from '../faces/SettingsFace';
import { panelModelName } from '../panelModels';
import { SwitchSetting } from './SwitchSetting';

const helpLines = ['switch_tips1', 'switch_tips2', 'switch_tips3', 'switch_tips4'] as const;

function SwitchSettingView({ screen: page, state }: ViewProps<SwitchSetting>) {
  const { t } = MessageCatalog;
  const offer = useObservable(page.firmware.offer);
  const hasHelp = AppGlobals.IS_THEME_IMAGE_LOCAL && isProvider() && !isDemo();
  return (
    <Page
      title={t('switch_setting_title')} scrolls
      foot={<Button title={t('save_config')} onPress={() => void page.save()} />}
      onHelp={hasHelp ? () => page.setState({ isHelpOpen: true }) : undefined}
    >
      <SettingsFace pid={page.pid} cid={page.cid} onPress={key => page.openKey(key)} />
      <Section>
        <FieldRow name={t('switch_name')} placeholder={t('edit_name')} value={page.name} onChangeText={name => page.rename(name)} />
        <ValueRow name={t('room')} value={page.room?.name} onPress={() => page.chooseRoom()} />
      </Section>
      <Section>
        {page.loads.map(load => partRow(page, load, 'LAMP_ICON_ON_NOR'))}
        {page.sensors.map(sensor => partRow(page, sensor, 'DEVICE_CGQ_ICON'))}
      </Section>
      <Section>
        {page.isConvertible && <ListRow title={t('mode')} value={panelModelName(page.model, page.cid)} onPress={() => page.chooseModel()} />}
        {page.backlight.hasLevel && <BacklightLevel page={page} state={state} />}
        {page.backlight.hasHours && <BacklightPeriod page={page} state={state} />}
      </Section>
      <Section>
        <ListRow title={t('more_setting')} hasNews={!!offer} value={offer && t('new_version_update')} onPress={() => page.openMore()} />
      </Section>
      {page.canBeReplaced && <ListRow isPanel title={t('configuration_migration')} onPress={() => page.replace()} />}
      {page.battery && <WakeDialog battery={page.battery} message="remote_tips1" />}
      <FirmwareDialog firmware={page.firmware} />
      {state.isHelpOpen && <HelpDialog lines={helpLines} onClose={() => page.setState({ isHelpOpen: false })} />}
      <MigrationDialogs migration={page.migration} />
    </Page>
  );
}

/** A load or a sensor. Its toggle decides whether the app's lists show it. */
const partRow = (page: SwitchSetting, { unit, name, isHidden }: SwitchSetting['loads'][number], icon: IconName) => (
  <ListRow key={unit} title={name} icon={<Icon name={icon} size={24} />} isOn={!isHidden} onPress={() => page.hide(unit, !isHidden)} />
);

interface BacklightProps {
  page: SwitchSetting;
  state: SwitchSetting['state'];
}

function BacklightLevel({ page, state }: BacklightProps) {
  const { level } = useObservable(page.backlight.settings.values);
  const name = MessageCatalog.t('button_setting15');
  if (!level && !state.isOnline) return <MissingValueRow name={name} page={page} state={state} />;
  return <LevelRow name={name} level={level?.percent} onRelease={percent => page.backlight.setLevel(percent)} />;
}

/** For a value that the panel has not reported yet, or can't be asked for. */
const MissingValueRow = ({ name, page, state }: BacklightProps & { name: string }) => (
  state.isOnline ? <ValueRow name={name} onPress={() => {}} /> : <ListRow title={name} isOffline onPress={() => page.requireReachable()} />
);

function BacklightPeriod({ page, state }: BacklightProps) {
  const { hours: told } = useObservable(page.backlight.settings.values);
  const hours = state.hours ?? told;
  if (!hours) return <MissingValueRow name={MessageCatalog.t('button_setting16')} page={page} state={state} />;
  return <BacklightHoursRow hours={hours} onChange={chosen => page.setState({ hours: chosen })} />;
}

export default screen(SwitchSetting, SwitchSettingView);
