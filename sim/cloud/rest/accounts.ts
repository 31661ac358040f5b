import { ServerErrors } from '../../../app/cloud/services/ServerErrors';
import { isPassword, keepPassword, newUid, Refusal, type Cloud } from './cloud';
import type { CloudData } from './data';
import { drop, type ApiRequest, type Router } from './router';

const text = (value: unknown): string => (typeof value === 'string' ? value : '');

/** Response envelope of the older service. */
export const done = (body?: unknown) => ({ result: true, body });

export function addAccount(data: CloudData, name: string, password: string, customerType = 'owner', authorities: string[] = []): void {
  data.accounts.push({ name, password: keepPassword(password), customerType, authorities });
}

/** Sessions, registration, codes and passwords. */
export function serveAccounts(router: Router, cloud: Cloud): void {
  const { data } = cloud;
  const open = { isOpen: true };

  function logIn({ input, headers }: ApiRequest) {
    const account = cloud.account(text(input.name));
    if (!account) throw new Refusal(ServerErrors.USER_NOT_FOUND);
    if (!isPassword(text(input.pwd), account.password)) throw new Refusal(ServerErrors.USER_PASSWORD_ERROR);
    const token = newUid();
    data.sessions[token] = account.name;
    headers['skyfern-id'] = token;
    return done();
  }

  function resetPassword(name: string, { captcha, newPassword }: Record<string, unknown>) {
    const account = cloud.account(name);
    if (!account) throw new Refusal(ServerErrors.USER_NOT_FOUND);
    cloud.useCode(name, captcha);
    account.password = keepPassword(text(newPassword));
    endSessions(name);
    return done();
  }

  function endSessions(name: string) {
    for (const [token, account] of Object.entries(data.sessions)) if (account === name) delete data.sessions[token];
  }

  router.on('POST', '/api/login/v2', logIn, open);
  router.on('POST', '/v3/login', logIn, open);
  router.on('GET', '/v3/login/logout', ({ token }) => {
    delete data.sessions[token];
    return done();
  });
  router.on('GET', '/v3/login/user', ({ account: { name, authorities } }) => ({ name, authorities }));
  router.on('GET', '/api/user/v1/detail', ({ account: { name, authorities } }) => done({ name, authorities }));
  router.on('GET', '/api/customer/v1/detail', ({ account: { name, customerType } }) => done({ name, customerType }));

  router.on('POST', '/api/v1/captchas/captcha', ({ input }: ApiRequest) => {
    if (!text(input.name)) throw new Refusal(ServerErrors.CAPTCHA_MOBILE_ILLEGAL);
    cloud.sendCode(text(input.name));
    return {};
  }, open);
  router.on('POST', '/api/user/v1/register', ({ input }: ApiRequest) => {
    const name = text(input.name);
    if (cloud.account(name)) throw new Refusal(ServerErrors.USER_DUPLICATE);
    cloud.useCode(name, input.captcha);
    addAccount(data, name, text(input.password));
    return done();
  }, open);
  router.on('PUT', '/api/user/v1/password/reset', ({ input }: ApiRequest) => resetPassword(text(input.mobile), input), open);
  router.on('PUT', '/api/user/v1/email/password/reset', ({ input }: ApiRequest) => resetPassword(text(input.email), input), open);

  router.on('DELETE', '/api/user/v1', ({ account: { name } }) => {
    endSessions(name);
    drop(data.accounts, account => account.name === name);
    for (const home of data.homes) drop(home.members, ({ userName }) => userName === name);
    drop(data.homes, ({ members }) => !members.length);
    return done();
  });
}
