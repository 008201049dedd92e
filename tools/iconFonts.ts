import { mkdirSync, readdirSync, readFileSync, writeFileSync } from 'node:fs';
import { basename, join } from 'node:path';
import { Font, woff2 } from 'fonteditor-core';
import type { Plugin } from 'vite';

/** The glyphs of a font by name. */
type Glyphs = Record<string, number>;

const packages = 'node_modules/@react-native-vector-icons';
const fonts = {
  'material-icons': 'MaterialIcons',
  'material-design-icons': 'MaterialDesignIcons',
  ionicons: 'Ionicons',
};

/**
 * Reduces the icon fonts of the built app to the glyphs that its code names: some 300 of 11,000. The lists of their
 * names are reduced, too.
 */
export const iconFonts = (): Plugin => {
  const used = new Map<string, Glyphs>();
  return {
    name: 'icon-fonts',
    apply: 'build',
    enforce: 'pre',
    async config() {
      const folder = join(process.cwd(), '.cache/icons');
      mkdirSync(folder, { recursive: true });
      const code = readCode();
      const alias: Record<string, string> = {};
      for (const [owner, font] of Object.entries(fonts)) {
        const list = readFileSync(`${packages}/${owner}/glyphmaps/${font}.json`, 'utf8');
        const original = `@react-native-vector-icons/${owner}/fonts/${font}.ttf`;
        const glyphs = findNamed(code, JSON.parse(list));
        used.set(`${font}.json`, glyphs);
        alias[original] = join(folder, `${font}.woff2`);
        writeFileSync(
          alias[original],
          await reduceFont(readFileSync(join('node_modules', original)), glyphs),
        );
      }
      return { resolve: { alias } };
    },
    transform: {
      filter: { id: /\/glyphmaps\/\w+\.json$/ },
      handler: (_, file) => JSON.stringify(used.get(basename(file))),
    },
  };
};

const readCode = () =>
  readdirSync('src', { recursive: true, encoding: 'utf8' })
    .filter(file => /\.tsx?$/.test(file) && !/\.(test|bench)\.|^dev\b/.test(file))
    .map(file => readFileSync(join('src', file), 'utf8'))
    .join('\n');

/** The glyphs whose names are texts in the code. A placeholder at the end of a name stands for any word. */
export function findNamed(code: string, glyphs: Glyphs): Glyphs {
  const texts = code.matchAll(/(['"`])([a-z][a-z\d-]*)(-\$\{\w+\})?\1/g);
  const names = new Set(Array.from(texts, ([, , name, placeholder]) => (placeholder ? `${name}-*` : name)));
  return Object.fromEntries(
    Object.entries(glyphs).filter(([name]) => names.has(name) || names.has(name.replace(/-[a-z\d]+$/, '-*'))),
  );
}

/** A font with only these glyphs. Throws if the font lacks one. */
export async function reduceFont(file: Buffer, glyphs: Glyphs): Promise<Buffer> {
  const font = Font.create(file, { type: 'ttf', subset: Object.values(glyphs) });
  const drawn = new Set(font.get().glyf.flatMap(({ unicode }) => unicode ?? []));
  const missing = Object.keys(glyphs).filter(name => !drawn.has(glyphs[name] as number));
  if (missing.length) throw new Error(`The icon font has no glyph for ${missing.join(', ')}.`);
  await woff2.init();
  return font.write({ type: 'woff2', toBuffer: true }) as Buffer;
}
