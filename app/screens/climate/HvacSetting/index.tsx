import { ListRow } from '../../../components/ListRow';
import { Section } from '../../../components/Section';
import { Choices } from '../../../components/SettingRows';
import { AirSystemConsts } from '../../../cloud/AirSystemConsts';
import { MessageCatalog, type MessageKey } from '../../../core/MessageCatalog';
import { screen, type ViewProps } from '../../../core/Screen';
import { RoomDataUtil } from '../../../home/lists/RoomDataUtil';
import { DeviceFunctionByPidCidUtil } from '../../../mesh/devices/DeviceFunctionByPidCidUtil';
import type { PanelAirTypes } from '../../../mesh/frames/airPanels';
import type { Access } from '../../LiveSettings';
import { SettingPage } from '../../SettingPage';
import { SettingScreen } from '../../SettingScreen';
import { type AirPanel, panelSettings } from '../panelSettings';

/** Contains one of these values, under the name of its setting. */
export interface ChosenValue {
  workMode?: PanelAirTypes;
  bgLevel?: number;
  compTemp?: number;
  bgDuration?: number;
}

interface Params extends AirPanel {
  type: 'airType' | 'bgLevel' | 'compTemp' | 'bgDuration';
  /** Called with the value that the panel has accepted. */
  callback: (value: ChosenValue) => void;
}

declare module '../../../core/routes' {
  interface RouteParams {
    HvacSetting: Params;
  }
}

const { t } = MessageCatalog;
const titles: Record<Params['type'], MessageKey> = {
  airType: 'model_setting', bgLevel: 'backlight_brightness', compTemp: 'compensated_temperature', bgDuration: 'backlight_sleep',
};
const brightnesses = [35, 45, 55, 65, 75, 85];
const compensations = Array.from({ length: 19 }, (_, index) => index - 9);
const seconds = [1, 10, 20, 30, 40, 50, 60];

function choicesOf({ type, pid, cid }: Params): { values: readonly number[]; unit: string } {
  switch (type) {
    case 'bgLevel': return { values: DeviceFunctionByPidCidUtil.isSwitchBgColor(pid, cid) ? [0, 4, ...brightnesses] : brightnesses, unit: '%' };
    case 'compTemp': return { values: compensations, unit: '℃' };
    default: return { values: seconds, unit: t('second') };
  }
}

/** One setting of an air panel. */
export class HvacSetting extends SettingScreen<ChosenValue, Params> {
  private readonly access = panelSettings(this.params)[this.params.type] as Access<ChosenValue>;
  protected read = () => this.access.read();
  protected write = (value: ChosenValue) => this.access.write(value);

  protected override fault({ workMode }: ChosenValue) {
    return workMode && !workMode.airTypes.length ? 'toast9' : undefined;
  }

  protected override accepted(value: ChosenValue): void {
    this.params.callback(value);
    if (value.workMode) void RoomDataUtil.showAirTypes(this.btAddr, value.workMode.airTypes);
  }

  tickAirType(airType: number): void {
    const { workMode } = this.state.value ?? {};
    if (!workMode) return;
    const { airTypes } = workMode;
    this.change({ workMode: { ...workMode, airTypes: airTypes.includes(airType) ? airTypes.filter(type => type !== airType) : [...airTypes, airType].sort() } });
  }
}

function View({ screen: page, state: { value } }: ViewProps<HvacSetting>) {
  const { type } = page.params;
  const { values, unit } = choicesOf(page.params);
  return (
    <SettingPage page={page} title={t(titles[type])}>
      {type === 'airType' ? (
        <Section>
          {Object.entries(AirSystemConsts.AIR_MODE_TXT).map(([airType, name]) => (
            <ListRow
              key={airType} title={t(name!)} checked={!!value?.workMode?.airTypes.includes(Number(airType))} disabled={!value}
              onPress={() => page.tickAirType(Number(airType))}
            />
          ))}
        </Section>
      ) : (
        <Choices choices={values.map(one => ({ value: one, name: `${one}${unit}` }))} chosen={value?.[type]} onChoose={chosen => page.change({ [type]: chosen })} />
      )}
    </SettingPage>
  );
}

export default screen(HvacSetting, View);
