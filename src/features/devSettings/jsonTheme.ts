/** The colours of the trees, by their names in the base16 scheme. The comments say what the tree uses them for. */
export const jsonTheme = {
  base00: '#1d1f21', // background
  base01: '#282a2e',
  base02: '#373b41',
  base03: '#969896', // what an open entry contains
  base04: '#b4b7b4',
  base05: '#c5c8c6',
  base06: '#e0e0e0',
  base07: '#ffffff', // text
  base08: '#e88a8a', // nothing
  base09: '#de935f', // numbers and flags
  base0A: '#f0c674',
  base0B: '#b5bd68', // texts
  base0C: '#8abeb7',
  base0D: '#81a2be', // keys
  base0E: '#b294bb',
  base0F: '#a3685a',
};
