import { useState } from 'react';
import { Dialog } from '../../../components/Dialog';
import { MessageCatalog } from '../../../core/MessageCatalog';
import { screen, type ViewProps } from '../../../core/Screen';
import type { Target } from '../../choice/targets';
import { ValuesPage } from '../../choice/ValuesPage';
import { SensorDetails } from './SensorDetails';

function SensorDetailsView({ screen: page }: ViewProps<SensorDetails>) {
  const [removed, setRemoved] = useState<Target>();
  const close = () => setRemoved(undefined);
  return (
    <>
      <ValuesPage page={page} title="configure_induction_motion" onRemove={setRemoved} />
      {removed && (
        <Dialog
          title={removed.name}
          message={MessageCatalog.t('modal_txt1')}
          isWarning
          onClose={close}
          onConfirm={() => {
            close();
            page.remove(removed);
          }}
        />
      )}
    </>
  );
}

export default screen(SensorDetails, SensorDetailsView);
