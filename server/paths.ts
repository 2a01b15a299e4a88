/** What the stand-in server answers itself; every other address is a page of the app. */
export const SERVER_PATHS =
  /^\/(?:(?:api|files|simulator|body-data|chat\/chat|shop\/official_account|pagesPayment)\/|use-sdk\b)/
