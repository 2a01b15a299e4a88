// Stands in index.html itself. While the app's script is on its way, the first calls to the server are made: the app
// takes the answers over as if it had asked.
{
  const server = '%API_URL%'
  const stored = key => {
    try {
      return JSON.parse(localStorage.getItem(`molvi.${key}`) ?? '""')
    } catch {
      // Its store is forbidden: the phone is a new one then.
      return ''
    }
  }
  const shop = stored('shop_code')
  const answers = (window.aheadAnswers = {})

  const ask = (path, token) => {
    const headers = { Authorization: token, 'X-ISAPI': '1', 'X-ISAPP': '0', 'X-ISAPPS': '1' }
    // A phone that belongs to a shop has that shop's home.
    if (shop) headers['X-ISSHOP'] = shop
    const answer = fetch(server + path, { headers })
    // A failure is the app's to tell.
    answer.catch(() => undefined)
    answers[path] = answer
    return answer
  }

  const isHome = /^\/(pages\/index\/index)?$/.test(location.pathname)
  const askHome = token => isHome && ask('/api/shop/template/show/6', token)

  // Any page but the home needs the table of pages before its own file.
  const pageTable = '%PAGE_TABLE%'
  if (pageTable && !isHome) {
    const link = document.createElement('link')
    document.head.append(Object.assign(link, { rel: 'modulepreload', href: pageTable }))
  }

  const token = stored('Authorization1')
  ask('/api/status', token)
  if (token) askHome(token)
  else {
    ask('/api/init', '')
      .then(answer => answer.clone().json())
      .then(({ token }) => askHome(token))
      .catch(() => undefined)
  }
}
