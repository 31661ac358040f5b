import { useState, type ReactNode } from 'react';
import { deviceIcon } from '../../../components/deviceIcons';
import { DurationSheet } from '../../../components/DurationSheet';
import { Icon } from '../../../components/Icon';
import { LevelRow } from '../../../components/LevelLine';
import { ListRow } from '../../../components/ListRow';
import { look } from '../../../components/look';
import { Section } from '../../../components/Section';
import { ToggleRow, ValueRow } from '../../../components/SettingRows';
import { StepRow } from '../../../components/StepRow';
import { Text } from '../../../components/Text';
import { AppGlobals } from '../../../core/AppGlobals';
import { MessageCatalog } from '../../../core/MessageCatalog';
import { BleUtil } from '../../../mesh/BleUtil';
import { show, slid, slideValue, turn } from './control';
import { canSet, partNames, partsOf, partText, step, type DynamicSceneItem, type ItemPart } from './sceneItem';

interface ItemPanelProps {
  item: DynamicSceneItem;
  isOpen: boolean;
  /** Opens and closes it. */
  onToggle: () => void;
  onChange: (change: Partial<DynamicSceneItem>) => void;
  onLongPress: () => void;
}

export function itemIcon({ appearanceType, ...item }: DynamicSceneItem): ReactNode {
  const isAir = appearanceType === AppGlobals.SYSTEM_AIR || appearanceType === AppGlobals.AIR_HVAC_TYPE;
  const icon = isAir ? 'SHEBEI_ICON_KT' : deviceIcon({ ...item, apperanceType: appearanceType });
  return icon && <Icon name={icon} />;
}

/** An item of a dynamic scene: its values as text, and expanded with its controls. Lamps and curtains follow changes at once. */
export function ItemPanel({ item, isOpen, onToggle, onChange, onLongPress }: ItemPanelProps) {
  const { t } = MessageCatalog;
  const parts = partsOf(item);
  const words = parts.flatMap((part, i) => [
    `${i ? ' · ' : ''}${t(partNames[part])} ${partText(item, part)}`,
    part === 'hue' && <Text key={part} style={{ fontSize: look.small, color: BleUtil.hslToRgb(Math.max(0, item.hue), -1, 0.5) }}>●</Text>,
  ]);
  return (
    <Section>
      <ListRow
        title={item.name}
        explanation={words}
        icon={itemIcon(item)}
        isOpen={isOpen}
        onPress={onToggle}
        onLongPress={onLongPress}
      />
      {isOpen && parts.filter(part => canSet(item, part)).map(part => <PartRow key={part} item={item} part={part} onChange={onChange} />)}
    </Section>
  );
}

function PartRow({ item, part, onChange }: Pick<ItemPanelProps, 'item' | 'onChange'> & { part: ItemPart }) {
  const name = MessageCatalog.t(partNames[part]);
  const value = partText(item, part);
  switch (part) {
    case 'hue':
    case 'temperature':
    case 'level':
    case 'position': {
      const set = (to: number, gesture: 0 | 1) => {
        const change = slid(item, part, to);
        show({ ...item, ...change }, part, gesture);
        if (gesture === 1) onChange(change);
      };
      return <LevelRow name={name} of={part} max={part === 'hue' ? 360 : 100} level={slideValue(item, part)} onChange={to => set(to, 0)} onRelease={to => set(to, 1)} />;
    }
    case 'state':
      return (
        <ToggleRow
          name={name}
          isOn={item.onOff}
          onChange={onOff => {
            turn(item, onOff);
            onChange({ onOff });
          }}
        />
      );
    case 'mode':
    case 'settingTemperature':
    case 'windSpeed':
      return <StepRow name={name} value={value} canStep={by => step(item, part, by)[part] !== item[part]} onStep={by => onChange(step(item, part, by))} />;
    default:
      return <TimeRow name={name} value={value} ms={part === 'time' ? item.time : item.delay} hasMinutes={part !== 'time'} onChange={ms => onChange(part === 'time' ? { time: ms } : { delay: ms })} />;
  }
}

interface TimeProps {
  ms: number;
  hasMinutes: boolean;
  onChange: (ms: number) => void;
}

function TimeRow({ name, value, ...time }: TimeProps & { name: string; value: string }) {
  const [isOpen, setOpen] = useState(false);
  return (
    <>
      <ValueRow name={name} value={value} onPress={() => setOpen(true)} />
      {isOpen && <TimeSheet {...time} onClose={() => setOpen(false)} />}
    </>
  );
}

/** Sets a time in tenths of a second. */
export function TimeSheet({ hasMinutes, ...time }: TimeProps & { onClose: () => void }) {
  const title = MessageCatalog.t(hasMinutes ? 'delay_action' : 'transition_time');
  return <DurationSheet {...time} title={title} units={hasMinutes ? ['minute', 'second', 'millsecond'] : ['second', 'millsecond']} />;
}
