import { useState } from 'react';
import { Button } from '../../../components/Button';
import { ListRow } from '../../../components/ListRow';
import { Page } from '../../../components/Page';
import { ConfirmSheet, Wheels } from '../../../components/PickerSheet';
import { Section } from '../../../components/Section';
import { MessageCatalog } from '../../../core/MessageCatalog';
import { Screen, screen, type ViewProps } from '../../../core/Screen';

interface DynamicCycleParams {
  /** 0 repeats until stopped. */
  cycleCount: number;
  /** A fusion scene plays this one and waits for its end. */
  isMerge: boolean;
  /** Is called once, however the page closes. */
  callback: (cycleCount: number) => void;
}

declare module '../../../core/routes' {
  interface RouteParams {
    DynamicCycle: DynamicCycleParams;
  }
}

const FEWEST = 2;
const MOST = 99;

/** "Cycle5Times" */
export function cycleText(cycleCount: number): string {
  const { t } = MessageCatalog;
  return cycleCount ? `${t('cycle')}${cycleCount}${t('cycle_count')}` : t('all_cycle');
}

/** How often a scene runs. */
export class DynamicCycle extends Screen<{ cycleCount: number }, DynamicCycleParams> {
  state = { cycleCount: this.params.cycleCount };

  protected override unmounted(): void {
    this.params.callback(this.state.cycleCount);
  }
}

const DynamicCycleView = ({ screen: page, state: { cycleCount } }: ViewProps<DynamicCycle>) => {
  const { t } = MessageCatalog;
  const [isChoosing, setChoosing] = useState(false);
  /** The wheel's position, which "Cancel" keeps too. */
  const [custom, setCustom] = useState(Math.max(FEWEST, cycleCount));
  const choose = (count: number) => page.setState({ cycleCount: count });
  const close = () => page.navigation.goBack();
  return (
    <Page scrolls title={t('dynamic_cycle')} foot={<Button title={t('add_home_txt1')} onPress={close} />}>
      <Section>
        {!page.params.isMerge && <ListRow title={t('all_cycle')} checked={cycleCount === 0} isSingle onPress={() => choose(0)} />}
        <ListRow title={t('once_cycle')} checked={cycleCount === 1} isSingle onPress={() => choose(1)} />
        <ListRow title={cycleText(Math.max(FEWEST, cycleCount))} subtitle={t('custom_cycle')} checked={cycleCount > 1} isSingle onPress={() => setChoosing(true)} />
      </Section>
      {isChoosing && (
        <ConfirmSheet
          title={t('dynamic_cycle')}
          onClose={() => setChoosing(false)}
          onConfirm={() => {
            setChoosing(false);
            choose(custom);
          }}
        >
          <Wheels
            columns={[{ name: t('dynamic_cycle'), labels: Array.from({ length: MOST - FEWEST + 1 }, (_, index) => `${index + FEWEST}${t('cycle_count')}`), value: custom - FEWEST }]}
            onTurn={(_, index) => setCustom(index + FEWEST)}
          />
        </ConfirmSheet>
      )}
    </Page>
  );
};

export default screen(DynamicCycle, DynamicCycleView);
