import { StyleSheet, View } from 'react-native';
import { Button } from '../../../components/Button';
import { CurtainMoves } from '../../../components/CurtainMoves';
import { deviceIcon } from '../../../components/deviceIcons';
import { Icon } from '../../../components/Icon';
import { LevelRow } from '../../../components/LevelLine';
import { ListRow } from '../../../components/ListRow';
import { look } from '../../../components/look';
import { Page } from '../../../components/Page';
import { Section } from '../../../components/Section';
import { CurtainUtil } from '../../../commands/CurtainUtil';
import { AppGlobals } from '../../../core/AppGlobals';
import { isDemo } from '../../../core/conditions';
import { MessageCatalog, type MessageKey } from '../../../core/MessageCatalog';
import { Screen, screen, type ViewProps } from '../../../core/Screen';
import { MeshUtil } from '../../../home/MeshUtil';
import { DeviceFunctionByPidCidUtil } from '../../../mesh/devices/DeviceFunctionByPidCidUtil';
import { moveCurtain } from '../control';

const { t } = MessageCatalog;

interface Params {
  name: string;
  btAddr: string;
  pid: number;
  cid: number;
}

declare module '../../../core/routes' {
  interface RouteParams {
    StrokeSetting: Params;
  }
}

const ends: { name: MessageKey; teach: (btAddr: string) => void }[] = [
  { name: 'clear_stroke', teach: CurtainUtil.deleteRollerCurtainStroke },
  { name: 'set_up_stroke', teach: CurtainUtil.setRollerCurtainStrokeUp },
  { name: 'set_down_stroke', teach: CurtainUtil.setRollerCurtainStrokeDown },
];

/** Teaches the motor of a roller shutter its end positions, to which the user moves it. */
export class StrokeSetting extends Screen<{ level: number }, Params> {
  state = { level: 0 };
  readonly hasSlats = DeviceFunctionByPidCidUtil.isRollerShutterWithAngleCurtain(this.params.pid, this.params.cid);

  protected override mounted(): void {
    this.closeWithDevice(this.params.btAddr);
  }

  move(level: number): void {
    moveCurtain({ isGroup: false, controlId: this.params.btAddr, index: AppGlobals.UNIT0 }, level);
    this.setState({ level });
  }

  /** Resets the slider, as the motor's levels now mean other positions. */
  teach(teach: (btAddr: string) => void): void {
    if (isDemo() || !MeshUtil.authorityAdminOrUser()) return;
    teach(this.params.btAddr);
    this.setState({ level: 0 });
  }
}

function StrokeSettingView({ screen: page, state: { level } }: ViewProps<StrokeSetting>) {
  const { name, btAddr, pid, cid } = page.params;
  return (
    <Page title={t('stroke_setting')} scrolls>
      <Section>
        <ListRow title={name} icon={<Icon name={deviceIcon({ apperanceType: AppGlobals.CURTAIN_TYPE, onOff: false, pid, cid })!} size={24} />} />
        <View>
          <LevelRow name={t('percent')} of="position" level={level} onRelease={moved => page.move(moved)} />
          <CurtainMoves
            name={name} pid={pid} cid={cid}
            onOpen={() => CurtainUtil.openRollerCurtainStroke(btAddr)} onStop={() => CurtainUtil.stopRollerCurtainStroke(btAddr)} onClose={() => CurtainUtil.closeRollerCurtainStroke(btAddr)}
          />
        </View>
      </Section>
      <View style={styles.buttons}>
        {ends.map(end => <Button key={end.name} kind="plain" title={t(end.name)} onPress={() => page.teach(end.teach)} />)}
        {page.hasSlats && (
          <View style={styles.jogs}>
            <Button kind="plain" title={t('jog_up')} onPress={() => CurtainUtil.setRollerShutterWithAngleUp(btAddr, 0)} style={styles.jog} />
            <Button kind="plain" title={t('move_down')} onPress={() => CurtainUtil.setRollerShutterWithAngleDown(btAddr, 0)} style={styles.jog} />
          </View>
        )}
      </View>
    </Page>
  );
}

const styles = StyleSheet.create({
  buttons: { margin: look.gap, gap: look.gap },
  jogs: { flexDirection: 'row', gap: look.gap },
  jog: { flex: 1 },
});

export default screen(StrokeSetting, StrokeSettingView);
