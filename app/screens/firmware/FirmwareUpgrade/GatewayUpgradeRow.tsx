import { Section } from '../../../components/Section';
import { ToggleRow } from '../../../components/SettingRows';
import { MessageCatalog } from '../../../core/MessageCatalog';
import { useObservable } from '../../../core/observable';
import type { GatewayUpgrade } from './GatewayUpgrade';

/** Lets the home gateway run the upgrade, and shows its progress. */
export function GatewayUpgradeRow({ driven }: { driven: GatewayUpgrade }) {
  const isOn = useObservable(driven.isOn);
  const isAtWork = useObservable(driven.isUpgradeRunning);
  const percent = useObservable(driven.percent);
  if (!driven.isOffered) return null;
  const name = MessageCatalog.t('gate_way_upgrade');
  return (
    <Section>
      <ToggleRow name={isOn && isAtWork ? `${name}(${percent}%)` : name} isOn={isOn} onChange={() => void driven.toggle()} />
    </Section>
  );
}
