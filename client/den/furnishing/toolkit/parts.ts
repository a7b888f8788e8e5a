export * from '#rooms/themes/kit/parts.ts';
