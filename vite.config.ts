import { VantResolver } from '@vant/auto-import-resolver'
import vue from '@vitejs/plugin-vue'
import { readdirSync, readFileSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { fileURLToPath } from 'node:url'
import { brotliCompressSync } from 'node:zlib'
import type { Plugin as CssPlugin } from 'postcss'
import IconsResolver from 'unplugin-icons/resolver'
import Icons from 'unplugin-icons/vite'
import Components from 'unplugin-vue-components/vite'
import { defineConfig, loadEnv, type Plugin, type Rolldown } from 'vite'
import { SERVER_PATHS } from './server/paths.ts'

/** Design units: 750rpx are the width of the phone, whatever it is. */
const rpx: CssPlugin = {
  postcssPlugin: 'rpx',
  Declaration(declaration) {
    if (!declaration.value.includes('rpx')) return
    declaration.value = declaration.value.replace(/(-?\d*\.?\d+)rpx\b/g, 'calc($1 * var(--rpx))')
  },
}

/** The stand-in server, inside the development server: one process, and changes to it count from the next call on. */
function standInServer(): Plugin {
  return {
    name: 'stand-in-server',
    async configureServer(vite) {
      const { getRequestListener } = await import('@hono/node-server')
      vite.httpServer?.on('upgrade', async (request, socket, head) => {
        if (!request.url?.startsWith('/ws/v1')) return
        // Whoever breaks off before the module is there ends nothing but his own connection.
        socket.on('error', () => socket.destroy())
        const { speak } = await vite.ssrLoadModule('/server/speech.ts')
        speak(request, socket, head)
      })
      vite.middlewares.use(async (request, response, next) => {
        if (!SERVER_PATHS.test(request.url ?? '')) return next()
        try {
          const { server } = await vite.ssrLoadModule('/server/development.ts')
          await getRequestListener(server.fetch)(request, response)
        } catch (error) {
          next(error)
        }
      })
    },
  }
}

/** The files that a module needs besides the app's own, for a page that can't wait for the app to name them. */
function filesOf(module: string, bundle: Rolldown.OutputBundle) {
  const files = new Set<string>()
  const follow = (name: string) => {
    const file = bundle[name]
    if (file?.type !== 'chunk' || files.has(`/${name}`)) return
    files.add(`/${name}`)
    for (const style of file.viteMetadata?.importedCss ?? []) files.add(`/${style}`)
    file.imports.forEach(follow)
  }
  const chunks = Object.values(bundle).filter(file => file.type === 'chunk')
  chunks.filter(({ isEntry }) => isEntry).forEach(({ fileName }) => follow(fileName))
  const own = [...files]
  chunks
    .filter(({ moduleIds }) => moduleIds.some(id => id.endsWith(module)))
    .forEach(({ fileName }) => follow(fileName))
  return [...files].filter(file => !own.includes(file))
}

/** Puts what can't wait for the app's script into the page itself. */
const askAhead = (server: string): Plugin => ({
  name: 'ask-ahead',
  transformIndexHtml: (_, { bundle = {} }) => {
    const list = (module: string) => JSON.stringify(filesOf(`/src/${module}`, bundle))
    const script = readFileSync('src/ahead.js', 'utf8')
      .replace('%API_URL%', server.replace(/\/+$/, ''))
      .replace("['%PAGE_TABLE%']", list('pages.ts'))
      .replace(/\['%FILES (.+?)%'\]/g, (_, route) => list(`screens/${route}.vue`))
    return [{ tag: 'script', children: script, injectTo: 'head-prepend' }]
  },
})

// What only some pages need of the shared pieces, and is large.
const HEAVY = /dompurify|RichText|richText|js-md5|api\/account|picker/
const isLight = (module: string) => !HEAVY.test(module)
const subjectOf = (module: string) => /\/src\/(?:api|rules|components)\/(\w+)[./]/.exec(module)?.[1]

/** Small pieces that come together are one file: on a slow line each file waits for its turn. */
const FILE_GROUPS = [
  { name: 'home', tags: ['$initial' as const], priority: 3 },
  { name: 'common', test: isLight, minShareCount: 20, priority: 2 },
  { name: subjectOf, debugName: 'subjects', test: isLight, minShareCount: 4, priority: 1 },
]

/** Packs the built files once and well, in place of quickly with every answer. */
const packed: Plugin = {
  name: 'packed',
  apply: (_, { isSsrBuild }) => !isSsrBuild,
  writeBundle({ dir }) {
    for (const name of readdirSync(dir!, { recursive: true, encoding: 'utf8' })) {
      if (!/\.(js|css|svg)$/.test(name)) continue
      const file = join(dir!, name)
      writeFileSync(`${file}.br`, brotliCompressSync(readFileSync(file)))
    }
  },
}

const STATE_FILES = ['{state,development}*.json*', '**/{state,development}*-uploads/**']

export default defineConfig(({ mode, isSsrBuild }) => ({
  // "phone" builds the app alone, for a phone and a real server.
  define: { __WITH_SIMULATOR__: mode !== 'phone' },
  resolve: { alias: { '@': fileURLToPath(new URL('./src', import.meta.url)) } },
  plugins: [
    vue(),
    Components({
      dirs: ['src/components', 'src/kit'],
      dts: 'src/components.d.ts',
      resolvers: [
        VantResolver(),
        IconsResolver({ prefix: 'icon', enabledCollections: ['solar', 'fluent-emoji-flat'] }),
      ],
    }),
    Icons({ compiler: 'vue3', scale: 1 }),
    standInServer(),
    askAhead(loadEnv(mode, '.').VITE_API_URL ?? ''),
    packed,
  ],
  css: { postcss: { plugins: [rpx] } },
  // Its components are found one by one while pages open; bundling each anew would reload the page under the user.
  optimizeDeps: { entries: ['index.html', 'src/**/*.{ts,vue}'], exclude: ['vant'] },
  build: {
    outDir: mode === 'phone' ? 'dist/phone' : 'dist/app',
    // No newer than those on the phones that README names.
    target: ['safari16.2', 'chrome111'],
    assetsDir: 'assets',
    // Nothing of the simulator is used in a phone's build, so nothing of it is to stay there.
    rolldownOptions: {
      output: isSsrBuild ? {} : { codeSplitting: { groups: FILE_GROUPS } },
      treeshake: { moduleSideEffects: [{ test: /src\/simulator\//, sideEffects: mode !== 'phone' }] },
    },
  },
  server: {
    port: 5173,
    host: process.env.LISTEN_ON ?? '127.0.0.1',
    // The server's state and uploads belong to people. The rest is what Vite keeps back of itself.
    fs: { deny: [...STATE_FILES, '.env', '.env.*', '*.{crt,pem,key,p12,pfx,cer,der}', '.npmrc', '**/.git/**'] },
  },
  test: {
    testTimeout: 20_000,
    projects: [
      { extends: true, test: { name: 'app', include: ['src/**/*.test.ts'] } },
      // The whole server is read once for all of them: each test makes one of its own.
      { extends: true, test: { name: 'server', include: ['server/**/*.test.ts'], isolate: false } },
    ],
  },
}))
