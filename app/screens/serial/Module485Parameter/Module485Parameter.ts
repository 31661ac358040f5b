import { AppGlobals } from '../../../core/AppGlobals';
import { saveUnit } from '../../../home/configuration/saveDevice';
import { MeshUtil } from '../../../home/MeshUtil';
import { BleUtil } from '../../../mesh/BleUtil';
import { ask, write } from '../../../mesh/control/ask';
import { unitsNow } from '../../../mesh/devices/units';
import { type SerialLine, serialLine } from '../../../mesh/frames/serialModules';
import { SettingScreen } from '../../SettingScreen';
import type { Parameter } from '../parameters';

interface Params {
  btAddr: string;
  name: string;
  /** The module has another name now. */
  callback: (name: string) => void;
}

declare module '../../../core/routes' {
  interface RouteParams {
    Module485Parameter: Params;
  }
}

interface Module485 {
  name: string;
  /** Undefined until the module has reported it; until then, only the name is saved. */
  line?: SerialLine;
}

const RETRY_MS = 1000;

/** Sets a module's name and the parameters of its wired line. */
export class Module485Parameter extends SettingScreen<Module485, Params> {
  override state = { value: { name: this.params.name } as Module485 };

  protected async read(): Promise<Module485> {
    const line = await ask(this.btAddr, serialLine);
    if (!line) this.after('line', RETRY_MS, () => void this.load());
    // The name may have been typed meanwhile.
    return { ...this.state.value, line };
  }

  protected async write({ name: typed, line }: Module485): Promise<boolean | undefined> {
    const name = typed.trim();
    if (!BleUtil.isName(name, AppGlobals.DEVICE_NAME_LENGTH)) return undefined;
    if (line && !(await write(this.btAddr, serialLine, line))) return false;
    if (name === this.params.name) return true;
    const unit = unitsNow().unit(this.btAddr, 0);
    return !!unit && ((await saveUnit({ unit, name })) || undefined);
  }

  protected override accepted({ name }: Module485): void {
    this.params.callback(name.trim());
  }

  open(parameterType: Parameter): void {
    const { line } = this.state.value;
    if (!line || !MeshUtil.authorityAdminOrUser()) return;
    this.navigation.navigate('Module485ParameterSetting', {
      parameterType, parameter: line[parameterType], callback: parameter => this.change({ line: { ...this.state.value.line!, [parameterType]: parameter } }),
    });
  }
}
