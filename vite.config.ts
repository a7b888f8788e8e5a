import react from '@vitejs/plugin-react';
import { defineConfig } from 'vitest/config';

export default defineConfig({
  root: 'client',
  publicDir: '../assets',
  plugins: [react()],
  build: { outDir: '../dist/client', emptyOutDir: true, target: 'es2023' },
  test: {
    root: '.',
    include: ['{contract,client,localserver,desktop}/**/*.test.{ts,tsx}'],
    environment: 'node',
  },
});
