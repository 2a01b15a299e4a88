/*
 * Turns an answer's text into speech and plays it, with one current reading at a time. The
 * readings share `stop`: each replaces it with a closure that ends itself, and a new reading,
 * `stopReading` and unmounting call whichever is current. The voice configuration is kept once it
 * has come.
 */
import { onBeforeUnmount } from 'vue'
import { getVoiceConfig, type VoiceConfig } from '@/api/assistant'
import { $config } from '@/config'
import { showToast } from '@/kit/feedback'
import { startPlayer } from '@/kit/sound'
import { synthesize } from '@/kit/speech'
import type { AnswerItem } from './useAssistantTalk'

/** Reads answers aloud, one at a time. */
export function useReadAloud() {
  let voice: VoiceConfig | undefined
  /** Without it nothing can be read. */
  const prepareVoice = () =>
    getVoiceConfig().then(
      config => (voice = config),
      () => undefined,
    )

  /** Ends what is read now, if anything is. */
  let stop = () => {}

  async function synthesizeAndPlay(answer: AnswerItem) {
    const player = startPlayer()
    // It may not have come when the page was opened.
    if (!voice) await prepareVoice()
    if (!answer.content || !voice) return showToast({ title: '文本为空', duration: 1000, mask: true })
    stop()
    const abort = new AbortController()
    let address = ''
    // Looks up `address` when called, so it also revokes one that is assigned after this point.
    stop = () => {
      abort.abort()
      player.stop()
      URL.revokeObjectURL(address)
      answer.isPlaying = answer.isLoading = false
    }
    // Keeps this reading's own ending, as `stop` may belong to a later answer when `end` is
    // called.
    const end = stop
    answer.isPlaying = answer.isLoading = true
    try {
      const sound = await synthesize(answer.content, { ...$config.speech, ...voice }, abort.signal)
      // Stopped during synthesis; going on would play a reading that has already been ended.
      if (abort.signal.aborted) return
      answer.isLoading = false
      address = URL.createObjectURL(sound)
      player.play(address, end)
    } catch (error) {
      if (abort.signal.aborted) return
      console.error('朗读失败：', error)
      end()
      showToast({ title: '朗读失败，请稍后再试' })
    }
  }

  onBeforeUnmount(() => stop())
  return { prepareVoice, synthesizeAndPlay, stopReading: () => stop() }
}
