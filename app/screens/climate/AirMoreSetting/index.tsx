import type { ReactNode } from 'react';
import { AirSystemConsts } from '../../../cloud/AirSystemConsts';
import { Button } from '../../../components/Button';
import { ColourMark } from '../../../components/ColourMark';
import { FieldRow } from '../../../components/FieldRow';
import { ListRow } from '../../../components/ListRow';
import { Page } from '../../../components/Page';
import { Section } from '../../../components/Section';
import { ToggleRow, UNREAD, ValueRow } from '../../../components/SettingRows';
import { Inert } from '../../../core/Inert';
import { MessageCatalog, type MessageKey } from '../../../core/MessageCatalog';
import { useObservable } from '../../../core/observable';
import { screen, type ViewProps } from '../../../core/Screen';
import { DeletionDialog, FirmwareDialog } from '../../DeviceDialogs';
import { BacklightHoursRow } from '../../panels/BacklightHoursRow';
import { DeleteRow } from '../GatewayPage';
import type { PanelValues } from '../panelSettings';
import { AirMoreSetting } from './AirMoreSetting';

const { t } = MessageCatalog;

const FOR_EVER = 65535;
const ORANGE = [0, 1];

function sleepText({ bgDuration: seconds }: PanelValues['bgDuration']): string {
  if (seconds === FOR_EVER) return t('do_not_sleep');
  return seconds < 60 ? `${seconds}${t('second')}` : `${Math.trunc(seconds / 60)}${t('minutes')}`;
}

const airTypesText = ({ workMode }: PanelValues['airType']) => workMode.airTypes.map(airType => t(AirSystemConsts.AIR_MODE_TXT[airType]!)).join(' ');

/** The rows that the product has. */
function PanelRows({ page }: { page: AirMoreSetting }) {
  const told = useObservable(page.settings.values);
  const { airType, compTemp, bgDuration, bgLevel, lock, motion, keyColour, hours, zones } = told;
  const row = (setting: keyof PanelValues, title: MessageKey, show: (name: string) => ReactNode) => {
    if (!page.settingNames.includes(setting)) return null;
    // The panel can't be asked for the value, and a tap says so.
    if (!told[setting] && !page.isOnline) return <ListRow title={t(title)} isOffline onPress={() => page.requireReachable()} />;
    return show(t(title));
  };
  return (
    <Section>
      {row('airType', 'model_setting', name => (
        <ListRow
          title={name} subtitle={airType ? airTypesText(airType) : UNREAD} disabled={!airType}
          onPress={airType && !airType.workMode.isChangeWorkMode ? undefined : () => page.choose('airType')}
        />
      ))}
      {row('bgDuration', 'backlight_sleep', name => <ValueRow name={name} value={bgDuration && sleepText(bgDuration)} onPress={() => page.choose('bgDuration')} />)}
      {row('bgLevel', 'backlight_brightness', name => <ValueRow name={name} value={bgLevel && `${bgLevel.bgLevel}%`} onPress={() => page.choose('bgLevel')} />)}
      {row('compTemp', 'compensated_temperature', name => <ValueRow name={name} value={compTemp && `${compTemp.compTemp}℃`} onPress={() => page.choose('compTemp')} />)}
      {row('lock', 'child_lock_switch', name => <ToggleRow name={name} isOn={lock && lock.lock === 1} onChange={isOn => void page.settings.change('lock', { lock: Number(isOn) })} />)}
      {row('motion', 'human_switch', name => <ToggleRow name={name} isOn={motion && motion.motion === 1} onChange={isOn => void page.settings.change('motion', { motion: Number(isOn) })} />)}
      {row('keyColour', 'backlight_color', name => (
        <ValueRow name={name} value={keyColour && t(String(keyColour.colour) === String(ORANGE) ? 'orange' : 'white')} onPress={() => page.chooseKeyColour()} />
      ))}
      {row('hours', 'button_setting16', () => <BacklightHoursRow hours={page.state.hours ?? hours} onChange={chosen => page.requireReachable() && page.setState({ hours: chosen })} />)}
      {row('zones', 'dazzling_light', name => <ListRow title={name} mark={zones && <ColourMark colours={zones.colours} />} onPress={() => page.chooseZones()} />)}
    </Section>
  );
}

function View({ screen: page, state: { version, isSaving = false, isMissing } }: ViewProps<AirMoreSetting>) {
  const offer = useObservable(page.firmware.offer);
  return (
    <Page
      title={t('more_setting')} scrolls
      foot={<Button title={t('modal_txt2')} isBusy={isSaving} onPress={() => void page.save()} />}
    >
      <Inert when={isSaving}>
        <Section>
          <FieldRow name={t('name').trim()} placeholder={t('edit_name')} value={page.name} onChangeText={name => page.rename(name)} />
          <ValueRow name={t('room')} value={page.room?.name} onPress={() => page.chooseRoom()} />
        </Section>
        <PanelRows page={page} />
        {page.isPanel && (
          <Section>
            <ListRow title={t('current_version')} value={version || UNREAD} hasNews={!!offer} onPress={() => page.openFirmware()} />
            <ListRow title={t('address')} subtitle={page.panel.btAddr} />
          </Section>
        )}
        <Section>
          {page.canBeAssociated && <ListRow title={t('associate_third_party_air_conditioner')} onPress={() => page.associate()} />}
        </Section>
        <Section>
          {page.canBeDeleted && <ListRow title={t('delete')} isWarning onPress={() => page.deletion.ask()} />}
        </Section>
        {isMissing && <DeleteRow name={page.name} onDelete={() => void page.deleteMissing()} />}
      </Inert>
      <FirmwareDialog firmware={page.firmware} />
      <DeletionDialog deletion={page.deletion} />
    </Page>
  );
}

export default screen(AirMoreSetting, View);
