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

  const fetchAhead = (href, as) => {
    const link = document.createElement('link')
    document.head.append(Object.assign(link, as ? { rel: 'preload', as, href } : { rel: 'modulepreload', href }))
  }
  const fetchFiles = files => files.forEach(file => fetchAhead(file, file.endsWith('.css') && 'style'))
  const fetchPicture = (answer, find) =>
    answer
      .then(answer => answer.clone().json())
      .then(body => fetchAhead(find(body), 'image'))
      // Without a picture there is nothing to fetch.
      .catch(() => undefined)

  const isHome = /^\/(pages\/index\/index)?$/.test(location.pathname)
  const goods = location.pathname === '/shop/goods' && /[?&]id=(\d+)/.exec(location.search)?.[1]

  const askPage = token => {
    if (isHome) {
      ask('/api/shop/template/show/6', token)
      // A run begins with the shop.
      fetchPicture(ask('/api/scale/ads/advertisement?code=app_activity', token), ({ list }) => list[0].cover)
      ask('/api/shop/goodses?type=1&flag=index', token)
    }
    if (goods) {
      fetchPicture(ask(`/api/shop/goodses/${goods}`, token), ({ data }) => data.cover[0].path)
      ask(`/api/get/goods/comments?goods_id=${goods}&page=1`, token)
      fetchFiles(['%GOODS%'])
    }
  }

  // Any page but the home needs the table of pages before its own file.
  if (!isHome) fetchFiles(['%PAGE_TABLE%'])

  const token = stored('Authorization1')
  ask('/api/status', token)
  if (token) askPage(token)
  else {
    ask('/api/init', '')
      .then(answer => answer.clone().json())
      .then(({ token }) => askPage(token))
      .catch(() => undefined)
  }
}
