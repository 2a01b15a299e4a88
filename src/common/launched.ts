let resolveLaunched: () => void = () => undefined

/** Settles with the first show of the app, when the parameters of its launch have been taken over. */
export const $onLaunched = new Promise<void>(resolve => (resolveLaunched = resolve))

export const $isResolve = () => resolveLaunched()
