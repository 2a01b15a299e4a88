import { onBeforeUnmount, ref } from 'vue'
import { goAppSetting, requestPermissions } from '@/common/jurisdiction'
import { device, type Recording } from '@/kit/device'
import { showModal, showToast } from '@/kit/feedback'
import { onHide } from '@/kit/pages'
import { globalData } from '@/store/globalData'

const SHORTEST = 2
const SAMPLE_RATE = 8000

/** Records for as long as a finger stays down, and gives the recording unless the finger had left the button. */
export function useRecorder(recorded: (address: string) => void) {
  const isRecorder = ref(false)
  /** The finger is still on the button. */
  const isSend = ref(false)
  /** Each time that a finger goes down is another one; none while it is up. */
  let press: object | undefined
  let recording: Recording | undefined
  let began = 0

  async function start() {
    const mine = (press = {})
    if (globalData.curPlatform === 'ios' && device().permission('recordSound') === 'refused') {
      press = undefined
      const question = {
        title: '温馨提示',
        content: '该功能需要开启录音功能',
        confirmText: '去开启',
        cancelText: '取消',
      }
      if (await showModal(question)) goAppSetting()
      return
    }
    await requestPermissions('RECORD_AUDIO', () => void record(mine))
  }

  async function record(mine: object) {
    // The permission may come long after the finger has left.
    if (press !== mine) return
    const opened = await device()
      .record({ sampleRate: SAMPLE_RATE })
      .catch(error => console.error('没有录音：', error))
    if (press !== mine) return void opened?.stop()
    if (!opened) return
    recording = opened
    isRecorder.value = isSend.value = true
    began = performance.now()
  }

  async function end() {
    press = undefined
    isRecorder.value = false
    const [ended, isWanted] = [recording, isSend.value]
    recording = undefined
    if (!ended) return
    const duration = Math.floor((performance.now() - began) / 1000)
    const address = await ended.stop()
    if (!isWanted) return
    if (duration < SHORTEST) return showToast({ title: '说话时间太短', duration: 3000 })
    if (address) recorded(address)
  }

  function cancel() {
    isSend.value = false
    void end()
  }
  // A call comes in, or the page is left.
  onHide(cancel)
  onBeforeUnmount(cancel)

  return { isRecorder, isSend, start, end }
}
