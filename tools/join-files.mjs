import { readdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { rolldown } from 'rolldown';

/**
 * Makes the browser compile a whole file while it loads. Otherwise a slow phone compiles each function when it first
 * runs. Libraries that only one button needs don't get this mark.
 */
const compileAtOnce = '//# allFunctionsCalledOnLoad\n';

/** Recognises the small files that Ionic requests one after the other at each start. */
const ofTheStart = /export\s*\{[^}]*\bstart(FocusVisible|HardwareBackButton|KeyboardAssist|TapClick)\b/;

/**
 * Joins the scripts of a build into few large files, which load faster than many small ones. `page` is a page that many
 * users wait for: all that it needs besides the main script is joined into a single file.
 */
export async function joinFiles(folder, page) {
  const start = readFileSync(`${folder}/index.html`, 'utf8');
  const [main] = /main-\w{8}\.js/.exec(start);
  const isOfTheStart = file => /^chunk-.*js$/.test(file) && ofTheStart.test(readFileSync(`${folder}/${file}`, 'utf8'));
  const alsoFirst = readdirSync(folder)
    .filter(isOfTheStart)
    .map(file => `import './${file}';`);
  let own;
  const bundle = await rolldown({
    input: `./${folder}/${main}`,
    external: /^[^./]/,
    preserveEntrySignatures: 'allow-extension',
    plugins: [
      {
        name: 'files-of-the-page',
        transform: (code, id) => (id.endsWith(main) ? code + alsoFirst.join('') : undefined),
        buildEnd() {
          const ids = [...this.getModuleIds()];
          const withImports = (id, found = new Set()) => {
            if (found.has(id)) return found;
            found.add(id);
            for (const next of this.getModuleInfo(id)?.importedIds ?? []) withImports(next, found);
            return found;
          };
          const first = withImports(ids.find(id => id.endsWith(main)));
          own = withImports(ids.find(id => this.getModuleInfo(id).code?.includes(`"${page}"`)));
          for (const id of first) own.delete(id);
        },
      },
    ],
  });
  const { output } = await bundle.generate({
    minify: { mangle: false, compress: false },
    entryFileNames: 'main-[hash].js',
    chunkFileNames: 'chunk-[hash].js',
    codeSplitting: {
      includeDependenciesRecursively: false,
      groups: [{ name: page, test: id => own.has(id) }],
    },
  });
  for (const file of await bundle.watchFiles) rmSync(file);
  for (const { fileName, code } of output)
    writeFileSync(`${folder}/${fileName}`, code.includes('ɵcmp') ? compileAtOnce + code : code);
  const polyfills = `${folder}/${/polyfills-\w{8}\.js/.exec(start)[0]}`;
  writeFileSync(polyfills, compileAtOnce + readFileSync(polyfills, 'utf8'));
  const entry = output.find(({ isEntry }) => isEntry);
  const preloads = entry.imports.map(file => `<link rel="modulepreload" href="${file}">`).join('');
  // The theme is inserted into the page itself, so that the start screen needn't wait for it. It stays before the
  // styles of the pages, which may refine it.
  const [link, theme] = /<link rel="stylesheet" href="([^"]*)"[^>]*>/.exec(start);
  const joined = start
    .replace(link, () => `<style>${readFileSync(`${folder}/${theme}`, 'utf8')}</style>`)
    .replace(/(<link rel="modulepreload"[^>]*>)+/, preloads)
    .replace(main, entry.fileName);
  rmSync(`${folder}/${theme}`);
  writeFileSync(`${folder}/index.html`, joined);
}
