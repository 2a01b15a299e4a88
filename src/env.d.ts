/** Whether the simulator and the stand-in server belong to this build. */
declare const __WITH_SIMULATOR__: boolean

declare module '@vant/touch-emulator'
