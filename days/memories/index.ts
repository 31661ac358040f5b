import type { Kind } from '../Day';
import { conditions } from './conditions';
import { groups } from './groups';
import { homes } from './home';
import { lamps } from './lamps';
import { rooms } from './rooms';
import { scenes } from './scenes';

/** A home is remembered by its devices, by the server and by each phone. People change it all day, and the three have to agree. */
export const memories: Kind = { homes, mayMemberEdit: true, pauseMs: 20_000, steps: { ...rooms, ...groups, ...lamps, ...scenes }, conditions };
