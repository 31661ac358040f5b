import { Button } from '../../../components/Button';
import { Dialog } from '../../../components/Dialog';
import { FieldRow } from '../../../components/FieldRow';
import { LevelRow } from '../../../components/LevelLine';
import { ListRow } from '../../../components/ListRow';
import { Page } from '../../../components/Page';
import { PeriodHead } from '../../../components/PeriodRow';
import { PickerSheet } from '../../../components/PickerSheet';
import { Section } from '../../../components/Section';
import { ToggleRow, UNREAD, ValueRow } from '../../../components/SettingRows';
import { hours } from '../../../components/TimeWheels';
import { type AutomaticUpdates, SINGLE_GATEWAY } from '../../../commands/gatewaySystem';
import { refuse } from '../../../core/guards';
import { HomeKitModel } from '../../../core/homeKitModel';
import { MessageCatalog } from '../../../core/MessageCatalog';
import { useObservable } from '../../../core/observable';
import { screen, type ViewProps } from '../../../core/Screen';
import { hasModule } from '../../../mesh/devices/gatewayTypes';
import { GateWayMoreSetting } from './GateWayMoreSetting';

type Props = ViewProps<GateWayMoreSetting>;

/** Some texts end with a colon, for a value right behind them. */
const named = (text: string) => text.replace(/[:：]\s*$/, '');

const period = ({ startHour, endHour }: Pick<AutomaticUpdates, 'startHour' | 'endHour'>) => [startHour, endHour].map(hour => `${hours[hour]}:00`);

function GateWayMoreSettingView({ screen: page, state }: Props) {
  const { t } = MessageCatalog;
  const { version, btVersion, backlight, system, host, isInstalling, isSaving, dialog } = state;
  const { btAddr } = page.params;
  // Firmware that was installed since the page was opened is no longer offered.
  const isOta = page.params.isOta && version === page.params.version;
  const isBtOta = page.params.isBtOta && btVersion === page.params.btVersion;
  // A module is only upgraded after the Bluetooth part beside it.
  const hasSystemNews = isOta && !(isBtOta && hasModule(page.type));
  const isHomeKitModel = HomeKitModel.IS_HOME_KIT_MODEL;
  return (
    <Page
      title={t('more_setting')} onTitlePress={() => page.tapTitle()} scrolls
      foot={page.isBridge && <Button title={t('modal_txt2')} isBusy={isSaving} onPress={() => void page.saveHost()} />}
    >
      <Section>
        {page.isHomeKit && !isHomeKitModel && <LevelRow name={t('button_setting15')} level={backlight} onRelease={percent => page.setBacklight(percent)} />}
      </Section>
      <Section>
        <ListRow
          title={named(t('current_version'))} value={isInstalling ? t('gate_way_linux_update_tips1') : version || UNREAD}
          hasNews={hasSystemNews} onPress={() => page.openSystemFirmware()}
        />
        <ListRow title={named(t('bluetooth_version'))} value={btVersion || UNREAD} hasNews={isBtOta} onPress={() => page.openBluetoothFirmware()} />
        <ListRow title={named(t('address'))} subtitle={btAddr} />
        {page.isHomeGateway && <ListRow title={named(t('system_version'))} value={system || UNREAD} />}
      </Section>
      <Section>
        {page.isBridge && (
          <FieldRow name={named(t('home_gateway_address'))} placeholder={t('system_not_found_tips5')} value={host ?? ''} onChangeText={text => page.typeHost(text)} />
        )}
      </Section>
      {page.isHomeKit && state.isForTechnicians && <TechnicianRows screen={page} state={state} />}
      {page.isHomeGateway && <HomeGatewayRows screen={page} state={state} />}
      {!isHomeKitModel && !hasModule(page.type) && <ListRow isPanel isWarning title={t('reset')} onPress={() => page.askReset()} />}
      {dialog === 'reset' && <Dialog message={t('reset_tips')} isWarning onClose={() => page.closeDialog()} onConfirm={() => void page.reset()} />}
    </Page>
  );
}

function TechnicianRows({ screen: page, state: { appId } }: Props) {
  const { t } = MessageCatalog;
  const { baud } = useObservable(page.settings.values);
  const type = appId === undefined ? UNREAD : t(appId === SINGLE_GATEWAY ? 'single_gateway' : 'multi_gateway');
  return (
    <Section>
      <ListRow title={named(t('current_baud_rate'))} value={baud ? String(baud.baudRate) : UNREAD} onPress={() => page.openBaudRate()} />
      {page.isHomeGateway && <ListRow title={named(t('gateway_type'))} value={type} onPress={() => page.openType()} />}
    </Section>
  );
}

function HomeGatewayRows({ screen: page, state: { dialog } }: Props) {
  const { t } = MessageCatalog;
  const { updates } = useObservable(page.settings.values);
  return (
    <>
      <Section>
        {updates
          ? <ToggleRow name={t('auto_update')} isOn={updates.isOn} onChange={isOn => page.switchUpdates(isOn)} />
          : <ListRow title={t('auto_update')} value={UNREAD} onPress={() => refuse(page.isOnline ? 'switch_need_update' : 'toast21')} />}
        {updates?.isOn && <ValueRow name={t('auto_update_period')} value={period(updates).join('--')} onPress={() => page.askHours()} />}
        <ListRow title={t('page5_txt5')} onPress={() => page.navigation.navigate('GateWayUploadLog', {})} />
      </Section>
      {dialog === 'hours' && updates && (
        <PickerSheet
          title={t('auto_update_period')} isTitleLong
          columns={[
            { name: t('start_time'), labels: hours, value: updates.startHour, after: '--' },
            { name: t('end_time'), labels: hours, value: updates.endHour },
          ]}
          head={([startHour, endHour]) => <PeriodHead times={period({ startHour, endHour })} />}
          onClose={() => page.closeDialog()}
          onConfirm={([startHour, endHour]) => page.setHours(startHour, endHour)}
        />
      )}
    </>
  );
}

export default screen(GateWayMoreSetting, GateWayMoreSettingView);
