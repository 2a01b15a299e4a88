import { ref, shallowRef } from 'vue'
import { getWallet, type Wallet } from '@/api/wallet'
import { alert } from '@/common/alert'
import { cache } from '@/common/cache'
import { url } from '@/common/jumps'
import { showModal } from '@/kit/feedback'
import { onShow } from '@/kit/pages'
import { useStore } from '@/store'

/** The user's balance on a page that is paid on, and the keypad that releases it. A guest isn't asked for his. */
export function useBalance(isKnown: () => boolean) {
  const wallet = shallowRef<Wallet>()
  const showsPassword = ref(false)

  const readWallet = () =>
    getWallet().then(
      found => (wallet.value = found),
      () => undefined,
    )

  // A pay password may have been set meanwhile. Who has declined to log in again isn't led there once more.
  onShow(() => void (isKnown() && useStore().login && readWallet()))

  /** Asks for the pay password, or leads to where it is set. */
  async function payFromBalance() {
    if (!wallet.value) await readWallet()
    if (!wallet.value) return
    if (!wallet.value.balance) return alert.message('余额不足，请使用其他支付方式')
    if (wallet.value.is_exist_password) return void (showsPassword.value = true)
    const wantsOne = await showModal({
      title: '温馨提示',
      content: '您还未设置支付密码，为了安全起见，余额支付需要使用支付密码支付',
      cancelText: '其他支付',
      confirmText: '去设置',
    })
    if (wantsOne) url.toUrl('/service/modify/modify3', { phone: cache.get('phone') })
  }

  return { wallet, showsPassword, readWallet, payFromBalance }
}
