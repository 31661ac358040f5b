import { ListRow } from '../../../components/ListRow';
import { Page } from '../../../components/Page';
import { Section } from '../../../components/Section';
import { MessageCatalog } from '../../../core/MessageCatalog';
import { screen, type ViewProps } from '../../../core/Screen';
import { OwnerCodeDialog } from '../../homes/OwnerCode';
import { Project } from './Project';

function ProjectView({ screen: page, state }: ViewProps<Project>) {
  const { t } = MessageCatalog;
  return (
    <Page title={page.params.name} scrolls>
      <Section>
        <ListRow title={t('bl_net_management')} onPress={() => page.open('HomeMeshs')} />
        <ListRow title={t('user_management')} onPress={() => page.open('UserManagement')} />
        <ListRow title={t('export_panel_key_names')} onPress={() => void page.exportKeyNames()} />
        {page.params.type === 'remote' && <ListRow title={t('remote_management')} onPress={() => void page.manageRemotely()} />}
      </Section>
      {state.isAsking && (
        <OwnerCodeDialog
          state={state} onSend={() => void page.sendCode()} onClose={() => page.hideQuestion()} onCancel={() => page.dropQuestion()}
          onConfirm={code => void page.confirm(code)}
        />
      )}
    </Page>
  );
}

export default screen(Project, ProjectView);
