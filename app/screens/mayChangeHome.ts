import { HttpUtil } from '../home/HttpUtil';
import { MeshUtil } from '../home/MeshUtil';

/** To be asked before a change of the home that its server has to hear of: a refusal tells the person. */
export const mayChangeHome = async (): Promise<boolean> => MeshUtil.authorityAdminOrUser() && HttpUtil.hasNetwork();
