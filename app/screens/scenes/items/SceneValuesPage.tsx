import { useState } from 'react';
import { Dialog } from '../../../components/Dialog';
import { MessageCatalog } from '../../../core/MessageCatalog';
import { AirRow } from '../../choice/AirRow';
import { airName } from '../../choice/AirUnits';
import { isAirUnit } from '../../choice/targets';
import { RemoveButton, ValuesPage } from '../../choice/ValuesPage';
import type { SceneTarget, SceneValues, SceneValuesParams } from './SceneValues';

export function SceneValuesPage({ page }: { page: SceneValues<SceneValuesParams> }) {
  const [removed, setRemoved] = useState<SceneTarget>();
  const close = () => setRemoved(undefined);
  return (
    <>
      <ValuesPage
        page={page}
        title="sensor_scene"
        name={page.params.name}
        onRemove={setRemoved}
        renderOwn={unit => <AirRow unit={unit} onPress={() => page.openAir(unit)} right={<RemoveButton isInRow name={airName(unit)} onPress={() => setRemoved(unit)} />} />}
      />
      {removed && (
        <Dialog
          title={isAirUnit(removed) ? airName(removed) : removed.name}
          message={MessageCatalog.t('modal_txt1')}
          isWarning
          onClose={close}
          onConfirm={() => {
            close();
            void page.remove(removed);
          }}
        />
      )}
    </>
  );
}
