import type { Plugin } from 'vite';

/** What the built page needs so that its first picture is right and does not change under the eye. */
export function firstPaint(): Plugin {
  let base = '/';
  return {
    name: 'first-paint',
    apply: 'build',
    configResolved(config) {
      base = config.base;
    },
    transformIndexHtml: {
      order: 'post',
      handler(html, { bundle = {} }) {
        // The browser would learn of the fonts only from the styles, one trip later. Italics can wait.
        const fonts = Object.keys(bundle).filter(file => file.endsWith('.woff2') && !file.includes('italic'));
        return {
          // The scripts know the user's theme: painted before them, a light page would begin dark.
          html: html.replaceAll('<script type="module"', '<script type="module" blocking="render"'),
          tags: fonts.map(file => ({
            tag: 'link',
            attrs: { rel: 'preload', as: 'font', type: 'font/woff2', crossorigin: true, href: base + file },
            injectTo: 'head' as const,
          })),
        };
      },
    },
  };
}
