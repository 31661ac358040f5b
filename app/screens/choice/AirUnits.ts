import { AirSystemConsts, windSpeeds } from '../../cloud/AirSystemConsts';
import { readIndoorUnits } from '../../commands/airReports';
import { AirUtil, ALL_INDOOR_UNITS, MODE_OFF } from '../../commands/AirUtil';
import { AppGlobals } from '../../core/AppGlobals';
import { readHome } from '../../core/homeDocuments';
import { MessageCatalog, type MessageKey } from '../../core/MessageCatalog';
import type { RouteName } from '../../core/routes';
import type { Screen } from '../../core/Screen';
import type { HomeAirDevice } from '../../core/types/home';
import type { AirUnitView } from '../../core/types/mesh';
import type { VendorReply } from '../../core/types/vendor';
import { PanelControlledUnits } from '../../home/climate/PanelControlledUnits';
import { MeshUtil } from '../../home/MeshUtil';
import { DeviceFunctionByPidCidUtil } from '../../mesh/devices/DeviceFunctionByPidCidUtil';
import { choiceOf, type Choice } from './rooms';
import { isAirUnit, keyOf, unreachedUnits } from './targets';

/** Panels answer one after another. After a pause of this length, all have answered. */
const LAST_ANSWER_MS = 1000;

/** An air unit that the home gateway reaches, as dynamic scenes and timers keep it. */
export const gatewayUnit = (record: HomeAirDevice) => {
  const { index, name, systemType, versionType, groupId = -1, onOff = false, mode = MODE_OFF, windSpeed = 1, settingTemperature = 16, environmentTemperature = 26 } = record;
  const airSystemName = 'airSystemName' in record ? record.airSystemName : '';
  const isFirst = versionType === AirSystemConsts.IRACC_SYSTEM1;
  return {
    controlId: index, index: 0, airIndex: 0, isGroup: false as const, apperanceType: AppGlobals.SYSTEM_AIR,
    name: name || (isFirst ? String(index) : `${index}(${airSystemName})`),
    onOff, mode: onOff ? mode : MODE_OFF, windSpeed, settingTemperature, environmentTemperature,
    airType: systemType === AppGlobals.SYSTEM_ORVANE ? 'ovd8' as const : 'iracc' as const,
    systemType, versionType, airSystemName, roomId: groupId, isLine: true,
  };
};

export type AirTarget = AirUnitView | ReturnType<typeof gatewayUnit>;

export function airName({ name, airType }: AirTarget): string {
  const kind = AirSystemConsts.AIR_MODE_TXT[Number(airType)];
  return kind ? `${name}(${MessageCatalog.t(kind)})` : name;
}

/** "Mode Cooling · Temp 24℃ · Wind speed Medium" */
export function airState({ airType, mode, settingTemperature, windSpeed }: AirTarget): string {
  const { t } = MessageCatalog;
  const text = (key: MessageKey | undefined) => (key ? t(key) : '–');
  const [modeText, speedText] = [text(AirSystemConsts.MODE[mode]), text(windSpeeds(airType)[windSpeed])];
  return `${t('mode')} ${modeText} · ${t('air_temperature')} ${Math.trunc(settingTemperature)}℃ · ${t('wind_speed')} ${speedText}`;
}

type AirValues = Pick<AirTarget, 'mode' | 'onOff' | 'settingTemperature' | 'windSpeed'>;

/** Fields that only identify a unit don't matter here, as nothing is sent to it. */
const settable = { airIndex: 0, airTypeData: [], systemType: 'air', versionType: 'system1', airSystemName: '', roomName: '', bind: false, visible: true, pid: 0, cid: 0 } as const;

/** Opens the page to set an air unit's values. Nothing is sent to the unit. */
export function openAirSetting({ navigation }: Screen<object>, tag: RouteName, unit: AirTarget, take: (set: AirValues) => void): void {
  const { controlId: id, name, mode, onOff, windSpeed, settingTemperature, environmentTemperature, roomId, isLine } = unit;
  const kind = isAirUnit(unit) ? { type: unit.type, airType: unit.airType } : { type: unit.airType, airType: AirUtil.TYPE_AC };
  navigation.navigate('AirSetting', {
    tag, item: { ...settable, ...kind, id, name, mode, onOff, windSpeed, settingTemperature, environmentTemperature, roomId, isLine },
    callback: set => take({ mode: set.mode, onOff: set.onOff, settingTemperature: set.settingTemperature, windSpeed: set.windSpeed }),
  });
}

/** The home's air units to choose from. Those that a wall panel controls are left out, unless the advanced settings are on. */
export class AirUnits {
  private panelUnits: readonly AirUnitView[] = [];
  private readonly reports = new Map<string, Partial<AirUnitView>>();
  private readonly driven = new PanelControlledUnits();
  /** All panels have had time to report their units. */
  private isComplete = false;

  constructor(private readonly page: Screen<object>, private readonly onChange: () => void) {}

  listen(): void {
    const { page } = this;
    page.on('all_devices', listed => {
      const known = this.panelUnits.length;
      this.panelUnits = listed.filter(isAirUnit);
      // Only asks for new units: the list arrives with every change of a lamp, and the request goes to the whole mesh.
      if (this.panelUnits.length > known) AirUtil.getAirsIraccSetting();
    });
    page.on('air_hvac_setting', reply => this.answered(reply));
    void this.driven.read().then(this.onChange);
  }

  private answered(reply: VendorReply): void {
    const address = MeshUtil.senderAddress(reply);
    const units = readIndoorUnits(reply.data);
    for (const unit of units) this.reports.set(`${address} ${unit.airIndex}`, { ...unit, visible: true });
    // The entry that stands for all units shows the last one that is on.
    const lastOn = units.findLast(({ onOff }) => onOff);
    if (lastOn) this.reports.set(`${address} ${ALL_INDOOR_UNITS}`, { ...lastOn, airIndex: ALL_INDOOR_UNITS });
    if (units.length) {
      this.page.after('air', LAST_ANSWER_MS, () => {
        this.isComplete = true;
        this.driven.askPanels();
        this.onChange();
      });
    }
    if (this.driven.hear(reply)) this.onChange();
  }

  choices(withDriven = false): Choice<AirTarget>[] {
    const panelUnits = this.panelUnits
      .map(unit => ({ ...unit, ...this.reports.get(`${unit.controlId} ${unit.airIndex}`) }))
      .filter(({ controlId, airIndex, visible }) => (withDriven || !this.driven.has(controlId, airIndex!)) && (visible !== false || !this.isComplete));
    const gatewayUnits = (readHome('homeAirSystemDevices')?.airSystems ?? [])
      .filter(({ index }) => index !== -1)
      .map(gatewayUnit)
      .filter(({ airSystemName, controlId }) => !this.driven.has(airSystemName, controlId));
    return [...panelUnits, ...gatewayUnits].map(airChoice);
  }

  /** Panels that the mesh doesn't reach. Gateway panels report their indoor units themselves, so only their main entry is listed. */
  unreachablePanels(): Choice[] {
    const known = new Set(this.panelUnits.map(({ controlId }) => controlId));
    return unreachedUnits()
      .filter(({ controlId, apperanceType, index, pid, cid }) =>
        apperanceType === AppGlobals.AIR_HVAC_TYPE && !known.has(controlId) && (index === ALL_INDOOR_UNITS || !DeviceFunctionByPidCidUtil.isAirIracc(pid, cid)))
      .map(unit => ({ ...choiceOf(unit), icon: 'SHEBEI_ICON_KT', kind: 'air', group: [airRoom(unit.group)] }));
  }
}

/** The id of the unit's room. Panels are in the room's sensor group, as they measure. */
function airRoom(group: readonly number[]): number {
  const { LIGHT_GROUP_NUM, CURTAIN_GROUP_NUM, SENSOR_GROUP_NUM } = AppGlobals;
  return group.filter(id => id > 0 && id < SENSOR_GROUP_NUM).map(id => id % CURTAIN_GROUP_NUM).find(id => id > 0 && id < LIGHT_GROUP_NUM) ?? 0;
}

export const airChoice = (target: AirTarget): Choice<AirTarget> =>
  ({ key: keyOf(target), name: airName(target), icon: 'SHEBEI_ICON_KT', kind: 'air', group: [airRoom(isAirUnit(target) ? target.group : [target.roomId])], target });
