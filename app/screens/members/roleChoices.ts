import { MessageCatalog } from '../../core/MessageCatalog';
import type { HomeRole } from '../../home/members/homeMembers';

const choices = [['manage', 'admin', 'admin_tips'], ['user', 'other_member', 'other_member_tips']] as const;

/** The roles that a member can be given. The owner's is handed over instead. */
export const roleChoices = (choose: (role: HomeRole) => void) => choices.map(([role, name, explanation]) => ({
  role, name: MessageCatalog.t(name), explanation: MessageCatalog.t(explanation), onPress: () => choose(role),
}));
