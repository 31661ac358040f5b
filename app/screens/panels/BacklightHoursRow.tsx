import { ALL_DAY, type Period, PeriodRow } from '../../components/PeriodRow';
import { ValueRow } from '../../components/SettingRows';
import { MessageCatalog } from '../../core/MessageCatalog';
import type { BacklightHours } from '../../home/panels/panelParts';

const isWholeDay = (hours: Period) => Object.values(hours).every(part => part === 0);

/** When a panel's backlight is on. `hours` is undefined until the panel has reported them. */
export function BacklightHoursRow({ hours, onChange }: { hours?: BacklightHours; onChange: (hours: BacklightHours) => void }) {
  const name = MessageCatalog.t('button_setting16');
  if (!hours) return <ValueRow name={name} onPress={() => {}} />;
  return <PeriodRow name={name} period={isWholeDay(hours) ? ALL_DAY : hours} onChange={period => onChange({ ...period, endHour: period.endHour % 24 })} />;
}
