import { Dialog } from '../../../components/Dialog';
import { ListRow } from '../../../components/ListRow';
import { Page } from '../../../components/Page';
import { Section } from '../../../components/Section';
import { UNREAD, ValueRow } from '../../../components/SettingRows';
import { AppGlobals } from '../../../core/AppGlobals';
import { HomeKitModel } from '../../../core/homeKitModel';
import { MessageCatalog, type MessageKey } from '../../../core/MessageCatalog';
import { useObservable } from '../../../core/observable';
import { screen, type ViewProps } from '../../../core/Screen';
import { GatewayType } from '../../../mesh/devices/gatewayTypes';
import { isFixed } from '../../../mesh/frames/gatewayAddress';
import { FirmwareDialog } from '../../DeviceDialogs';
import { GateWaySetting } from './GateWaySetting';

function GateWaySettingView({ screen: page, state: { isLine, methodType, current, given, isDeleting } }: ViewProps<GateWaySetting>) {
  const { t } = MessageCatalog;
  useObservable(page.firmware.offer);
  const { isOta, isBtOta } = page.news;
  const hasNews = isOta || isBtOta;
  const isOwnTheme = AppGlobals.IS_THEME_IMAGE_LOCAL;
  const setting = (name: MessageKey, value: string | undefined, onPress: () => void) =>
    (isLine ? <ValueRow name={t(name)} value={value} onPress={onPress} /> : <ListRow title={t(name)} isOffline onPress={onPress} />);
  const address = (name: MessageKey, value?: string | number) => <ListRow title={t(name)} value={String(value ?? UNREAD)} />;
  return (
    <Page title={t(page.title)} onTitlePress={() => page.tapTitle()} scrolls>
      <Section>
        {isOwnTheme && setting('connection_method', page.canChangeMethod ? t(methodType === 0 ? 'wired' : 'wifi') : undefined, () => page.openMethod())}
        {setting('ip_setting', given && t(isFixed(given) ? 'manual' : 'auto'), () => page.openAddress())}
      </Section>
      <Section>
        {address('ip_address', page.ipAddress)}
        {address('subnet_mask', current?.subnetMask)}
        {address('router', current?.router)}
        {(page.type === GatewayType.GATE_WAY_TYPE_HOMEKIT || !isOwnTheme) && address('port', current?.port)}
      </Section>
      <Section>
        <ListRow title={t('more_setting')} hasNews={hasNews} value={hasNews ? t('new_version_update') : undefined} onPress={() => page.openMore()} />
      </Section>
      {!(isOwnTheme && HomeKitModel.IS_HOME_KIT_MODEL) && <ListRow isPanel isWarning title={t(isOwnTheme ? 'delete' : 'reset')} onPress={() => page.askDelete()} />}
      {isDeleting && <Dialog message={t('modal_txt1')} isWarning onClose={() => page.setState({ isDeleting: false })} onConfirm={() => void page.delete()} />}
      <FirmwareDialog firmware={page.firmware} />
    </Page>
  );
}

export default screen(GateWaySetting, GateWaySettingView);
