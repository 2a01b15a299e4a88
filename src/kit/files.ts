/** Keeps a file, named by its present address, in the folder that belongs to the app alone. */
export async function writeFile(name: string, address: string) {
  const content = await (await fetch(address)).blob()
  const folder = await navigator.storage.getDirectory()
  const stream = await (await folder.getFileHandle(name, { create: true })).createWritable()
  await stream.write(content)
  await stream.close()
}
