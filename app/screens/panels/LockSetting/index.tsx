import { ALL_DAY, type Period, PeriodRow } from '../../../components/PeriodRow';
import { Section } from '../../../components/Section';
import { ToggleRow } from '../../../components/SettingRows';
import { MessageCatalog } from '../../../core/MessageCatalog';
import { screen, type ViewProps } from '../../../core/Screen';
import { ask, write } from '../../../mesh/control/ask';
import { childLock, lockHours } from '../../../mesh/frames/panels';
import { SettingPage } from '../../SettingPage';
import { SettingScreen } from '../../SettingScreen';

interface Lock {
  isOn: boolean;
  period: Period;
}

const OFF: Period = { startHour: 0, startMinute: 0, endHour: 0, endMinute: 0 };
const isOff = (period: Period) => Object.values(period).every(part => part === 0);
/** Four zeros would unlock the panel. */
const locking = (period: Period) => (isOff(period) ? ALL_DAY : period);

declare module '../../../core/routes' {
  interface RouteParams {
    LockSetting: { btAddr: string };
  }
}

export class LockSetting extends SettingScreen<Lock> {
  protected async read(): Promise<Lock | undefined> {
    const period = await ask(this.btAddr, lockHours);
    return period && { isOn: !isOff(period), period: locking(period) };
  }

  protected async write({ isOn, period }: Lock): Promise<boolean> {
    const hours = isOn ? locking(period) : OFF;
    const verdict = write(this.btAddr, childLock, { value: 255 });
    // The hours alone switch the lock on and off, but panels confirm only the frame before them.
    void write(this.btAddr, lockHours, hours);
    if (!(await verdict)) return false;
    const kept = await ask(this.btAddr, lockHours);
    return !!kept && (Object.keys(hours) as (keyof Period)[]).every(part => kept[part] === hours[part]);
  }
}

function LockSettingView({ screen: page, state: { value: lock } }: ViewProps<LockSetting>) {
  const t = MessageCatalog.t;
  return (
    <SettingPage page={page} action="save" title={t('lock_switch_setting')}>
      <Section>
        <ToggleRow name={t('child_lock_switch')} isOn={lock?.isOn} onChange={isOn => page.change({ isOn })} />
        {lock?.isOn && <PeriodRow name={t('effective_period')} period={lock.period} onChange={period => page.change({ period })} />}
      </Section>
    </SettingPage>
  );
}

export default screen(LockSetting, LockSettingView);
