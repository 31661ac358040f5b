import { useState } from 'react';
import { ActionSheet } from '../../components/ActionSheet';
import { times, TimesSheet } from '../../components/PeriodRow';
import { UNREAD, ValueRow } from '../../components/SettingRows';
import { MessageCatalog, type MessageKey } from '../../core/MessageCatalog';
import { MeshUtil } from '../../home/MeshUtil';
import { ALWAYS, TimeType, type EffectivePeriod } from '../../home/sensors/limits';

const names: [timeType: number, name: MessageKey][] = [[TimeType.ALL_DAY, 'all_day'], [TimeType.DAY, 'day_time'], [TimeType.NIGHT, 'night']];

const hoursOf = ({ startHour, startMinute, endHour, endMinute }: EffectivePeriod) => [startHour, startMinute, endHour, endMinute];

function periodText(period: EffectivePeriod): string {
  if (period.timeType === TimeType.HOURS) return times(hoursOf(period)).join('--');
  return MessageCatalog.t(names.find(([timeType]) => timeType === period.timeType)?.[1] ?? 'all_day');
}

interface EffectivePeriodRowProps {
  /** Undefined until the sensor has reported it. */
  period?: EffectivePeriod;
  /** The sensor has been asked. Even if it doesn't answer, the user can choose. */
  isAsked?: boolean;
  /** Returns false, and shows why, if the period can't be chosen now. */
  mayChoose?: () => boolean;
  onChange: (period: EffectivePeriod) => void;
}

/** When a sensor acts: always, by day, by night, or from one time to another. */
export function EffectivePeriodRow({ period, isAsked = false, mayChoose = () => true, onChange }: EffectivePeriodRowProps) {
  const [sheet, setSheet] = useState<'kinds' | 'times'>();
  const t = MessageCatalog.t;
  const name = t('effective_period');
  const close = () => setSheet(undefined);
  const kinds = names.map(([timeType, kind]) => (
    { name: t(kind), isChosen: period?.timeType === timeType, onPress: () => onChange({ ...(period ?? ALWAYS), timeType }) }
  ));
  return (
    <>
      <ValueRow name={name} value={period ? periodText(period) : isAsked ? UNREAD : undefined} onPress={() => MeshUtil.authorityAdminOrUser() && mayChoose() && setSheet('kinds')} />
      {sheet === 'kinds' && (
        <ActionSheet
          title={name} onClose={close}
          actions={[...kinds, { name: t('customize'), isChosen: period?.timeType === TimeType.HOURS, onPress: () => setSheet('times') }]}
        />
      )}
      {sheet === 'times' && (
        <TimesSheet name={name} times={hoursOf(period ?? ALWAYS)} onClose={close} onConfirm={hours => onChange({ timeType: TimeType.HOURS, ...hours })} />
      )}
    </>
  );
}
