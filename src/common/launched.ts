let resolveLaunched: () => void = () => undefined

/** Settles with the first show of the app, when the parameters of its launch have been taken over. */
export const $onLaunched = new Promise<void>(resolve => (resolveLaunched = resolve))

export const $isResolve = () => resolveLaunched()

let resolveRenewed: () => void = () => undefined

/** Settles once a token was renewed and the calls that waited for it were sent again. */
export const $onLaunched2 = new Promise<void>(resolve => (resolveRenewed = resolve))

export const tokenRenewed = () => resolveRenewed()
