import type { Plugin } from 'vite';

/** Makes the first frame of the built page look right. */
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
        // Preload the fonts, or the browser only finds them after it has loaded the styles. Italics can wait.
        const fonts = Object.keys(bundle).filter(file => file.endsWith('.woff2') && !file.includes('italic'));
        return {
          // The scripts know the user's theme. If the page were drawn before they ran, a light theme would start dark.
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
