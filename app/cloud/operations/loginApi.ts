import { at } from './operation';
import type { CreateCaptchaReqImpl } from './requests';

export interface SessionUser {
  authorities: string[];
}

/** The account resource: session, customers, users. */
export const loginApi = {
  login: at('/v3/login').post(),
  logout: at('/v3/login/logout').get(),
  getUserUidInSession: at('/v3/login/user/userUid').get(),
  getUserInSession: at('/v3/login/user').get<never, SessionUser>(),
  getCustomerInSession: at('/v3/login/customer').get(),
  getCustomerCompany: at('/v3/login/customer/company').get(),
  customerCreate: at('/v3/customer').post(),
  customerUpdate: at('/v3/customer').put(),
  customerGet: at('/v3/customer/customerUid/:uid').get(),
  customerList: at('/v3/customerS').get(),
  userCreate: at('/v3/user').post(),
  userUpdate: at('/v3/user').put(),
  userDelete: at('/v3/user/userUid/:userUid').delete(),
  userGet: at('/v3/user/userUid/:uid').get(),
  userList: at('/v3/userS').get(),
};

/** Sends a code to a phone number or an e-mail address. */
export const captchaCreate = at('/api/v1/captchas/captcha').post<CreateCaptchaReqImpl>();
