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
  const code = stored('invite_code')
  const answers = (window.aheadAnswers = {})

  const ask = (path, token) => {
    const headers = { Authorization: token, 'X-ISAPI': '1', 'X-ISAPP': '0', 'X-ISAPPS': '1', 'X-CODE': code }
    // A phone that belongs to a shop has that shop's home.
    if (shop) headers['X-ISSHOP'] = shop
    const request = new Request(server + path, { headers })
    const answer = fetch(request)
    // A failure is the app's to tell.
    answer.catch(() => undefined)
    answers[request.url] = { request, answer }
    return answer
  }

  const fetchAhead = link => document.head.append(Object.assign(document.createElement('link'), link))
  // With the same `crossOrigin` as the app asks for them, or they would be fetched twice.
  const fetchFiles = files => {
    for (const href of files)
      fetchAhead({
        crossOrigin: '',
        href,
        ...(href.endsWith('.css') ? { rel: 'preload', as: 'style' } : { rel: 'modulepreload' }),
      })
  }
  const fetchPicture = (answer, find) =>
    answer
      .then(answer => answer.clone().json())
      .then(body => fetchAhead({ rel: 'preload', as: 'image', href: find(body).replace(/^\/files\//, `${server}$&`) }))
      // Without a picture there is nothing to fetch.
      .catch(() => undefined)

  const sharer = /[?&]iv_code=([^&]+)/.exec(location.search)?.[1]
  // What people share most: what such a page asks for, where its first picture stands in the answer, and its files.
  const LINKS = {
    '/shop/goods': ['/api/shop/goodses/:id', data => data.cover[0].path, ['%FILES shop/goods%']],
    '/group/index': ['/api/group/buy/details/:id?page=1', data => data.goods_info.main_image, ['%FILES group/index%']],
    '/service/losefatStory/detail': [
      '/api/fat/article/show?page=1&id=:id',
      ({ data }) => data.domain_reduce_fat_ago_image,
      ['%FILES service/losefatStory/detail%'],
    ],
    '/bodyFat/recipe/detail': [
      '/api/scale/recipe/recipe/:id?page=1',
      data => data.scale_recipe_image[0].path,
      ['%FILES bodyFat/recipe/detail%'],
    ],
    '/bodyFat/growingGrass/detail': [
      `/api/articles/:id${sharer ? `?${new URLSearchParams({ from: sharer })}` : ''}`,
      data => new DOMParser().parseFromString(data.content, 'text/html').images[0].getAttribute('src'),
      ['%FILES bodyFat/growingGrass/detail%'],
    ],
  }
  const isHome = /^\/(pages\/index\/index)?$/.test(location.pathname)
  const link = LINKS[location.pathname]
  const id = /[?&]id=(\d+)/.exec(location.search)?.[1]

  const askPage = token => {
    if (isHome) {
      ask('/api/shop/template/show/6', token)
      // A run begins with the shop.
      fetchPicture(ask('/api/scale/ads/advertisement?code=app_activity', token), ({ list }) => list[0].cover)
      ask('/api/shop/goodses?type=1&flag=index', token)
    } else if (link && id) {
      const [path, picture, files] = link
      fetchPicture(ask(path.replace(':id', id), token), ({ data }) => picture(data))
      fetchFiles(files)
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
