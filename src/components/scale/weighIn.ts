import type { Ref } from 'vue'
import type { HealthData } from '@/api/scale'
import { alert } from '@/common/alert'
import { url } from '@/common/jumps'
import { hasLogin } from '@/common/session'
import { device } from '@/kit/device'
import { showModal } from '@/kit/feedback'
import { openPage } from '@/kit/pages'
import { globalData } from '@/store/globalData'
import { checkUserInfo, goAppSetting, requestPermissions } from '@/mixin/methods'
import { useBluetooth } from '@/composables/useBluetooth'

/** A guest is led to the login page. */
async function ensureLogin({ here }: Body) {
  const isUser = await hasLogin()
  await here()
  if (isUser) return true
  url.toUrl('/pages/login/login')
  return false
}

/** Resolves once the app may look for devices around; what is missing is explained and ends it with false. */
export async function ensureBluetooth(isNoBluetooth: () => boolean) {
  if (globalData.curPlatform === 'ios') {
    const state = device().bluetooth()
    if (state !== 'on') {
      const isOff = state === 'off'
      const agreed = await showModal({
        content: isOff ? '蓝牙未开启' : '程序运行需获取蓝牙权限',
        confirmText: '前往设置',
      })
      if (agreed && isOff) device().openBluetoothSettings()
      else if (agreed) goAppSetting()
      return false
    }
    if (device().permission('findDevices') === 'refused') {
      const question = {
        title: '温馨提示',
        content: '该功能需要开启定位权限',
        confirmText: '去开启',
        cancelText: '取消',
      }
      if (await showModal(question)) goAppSetting()
      return false
    }
  } else if (!(await mayLocate())) return false
  if (!isNoBluetooth()) return true
  void alert.info({ title: '温馨提示', content: '当前蓝牙不可用，请确保蓝牙已开启' })
  return false
}

/** Android takes looking for devices around for a way to find out where one is. */
export const lacksLocation = () =>
  globalData.curPlatform === 'android' && device().permission('findDevices') !== 'granted'

/** Never resolves when the user refuses: he has said no, and nothing is to follow. */
export const mayLocate = () =>
  new Promise<boolean>(resolve => void requestPermissions('ACCESS_COARSE_LOCATION', () => resolve(true)))

/** Without a starting weight, a birthday or a plausible height and age neither scale nor check-ins can calculate. */
export function ensureProfile(summary: Partial<HealthData>, checksRange = true) {
  if (!summary.initial_weight || !summary.birthday) {
    void openPage('/health/improve-info')
    return false
  }
  return !checksRange || !checkUserInfo(summary.height || 0, summary.age)
}

interface Body {
  summary: Ref<Partial<HealthData>>
  loaded: Ref<boolean>
  reload: () => Promise<void>
  /** Who has left the page meanwhile is led nowhere. */
  here: () => Promise<void>
}

/** Whether somebody is logged in whose profile is complete; else he is led to where that can be mended. */
export async function ensurePerson(body: Body, checksRange?: boolean) {
  if (!(await ensureLogin(body))) return false
  // A summary that is still on its way says nothing about the profile.
  if (!body.loaded.value) await body.reload()
  await body.here()
  return body.loaded.value && ensureProfile(body.summary.value, checksRange)
}

export const openScale = () => openPage('/health/fat-scale/body-data/auto-link')

/** What lies between a tap on "weigh in" and the scale. */
export function useWeighInGate(body: Body) {
  const bluetooth = useBluetooth()

  async function toNextPage() {
    if (await ensurePerson(body)) await openScale()
  }

  async function weighIn() {
    if ((await ensureLogin(body)) && (await ensureBluetooth(() => bluetooth.value !== 'on'))) await toNextPage()
  }

  return { weighIn, toNextPage }
}
