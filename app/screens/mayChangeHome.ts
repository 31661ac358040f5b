import { HttpUtil } from '../home/HttpUtil';
import { MeshUtil } from '../home/MeshUtil';

/** Check this before a change that the home's server must store. If it fails, the user is told why. */
export const mayChangeHome = async (): Promise<boolean> => MeshUtil.authorityAdminOrUser() && HttpUtil.hasNetwork();
