import { useState } from 'react';
import type { CaptchaReceiver, SendCaptchaToHomeOwnerReqImpl } from '../../cloud/operations';
import { serverLanguage } from '../../cloud/services/captcha';
import { Dialog } from '../../components/Dialog';
import { TextField } from '../../components/TextField';
import { AppGlobals } from '../../core/AppGlobals';
import { toastShort } from '../../core/feedback';
import { MessageCatalog } from '../../core/MessageCatalog';
import type { Screen } from '../../core/Screen';
import { SendCode } from '../account/AccountForm';
import { startCountdown } from '../account/CodeCountdown';
import { maskedAccount } from '../account/maskedAccount';

/** For actions that the owner of a home must allow: the owner is sent a code, and reads it out. */
export interface OwnerCodeState {
  /** Where the code went. */
  ownerPhone: string;
  /** Until another may be sent. */
  secondsLeft?: number;
}

type OwnerCodePage = Screen<OwnerCodeState>;
type Request = (home: { homeUid: string }, body: SendCaptchaToHomeOwnerReqImpl) => Promise<CaptchaReceiver & { error?: string | null }>;

export async function sendOwnerCode(page: OwnerCodePage, request: Request, homeUid: string): Promise<void> {
  startCountdown(page, 1);
  const { error, mobile = '', email = '' } = await request({ homeUid }, { appName: AppGlobals.APP_NAME, lang: serverLanguage() });
  if (error) return toastShort(error);
  page.setState({ ownerPhone: maskedAccount(mobile.length === 11 ? mobile : email || mobile) });
  toastShort(MessageCatalog.t('get_code_tips1'));
}

export function forgetOwnerCode(page: OwnerCodePage): void {
  page.cancel('countdown');
  page.setState({ secondsLeft: undefined, ownerPhone: '' });
}

interface OwnerCodeDialogProps {
  state: OwnerCodeState;
  isWarning?: boolean;
  onSend: () => void;
  /** The phone's back key. */
  onClose: () => void;
  onCancel: () => void;
  onConfirm: (code: string) => void;
}

export function OwnerCodeDialog({ state: { ownerPhone, secondsLeft }, isWarning, onSend, onClose, onCancel, onConfirm }: OwnerCodeDialogProps) {
  const { t } = MessageCatalog;
  const [code, setCode] = useState('');
  return (
    <Dialog
      title={t('get_verification_code')} message={ownerPhone && `${t('verification_code_has_been_sent_to')} ${ownerPhone}`} onClose={onClose}
      buttons={[{ name: t('modal_txt3'), onPress: onCancel }, { name: t('modal_txt2'), onPress: () => onConfirm(code), kind: isWarning ? 'warn' : 'main' }]}
    >
      <TextField
        name={t('code')} placeholder={t('code')} value={code} onChangeText={setCode} keyboardType="number-pad" maxLength={6}
        right={<SendCode secondsLeft={secondsLeft} onPress={onSend} />}
      />
    </Dialog>
  );
}
