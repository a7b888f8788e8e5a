import type { FileFlag } from '#contract/installation/adminRecords.ts';

/** Magic bytes of each type of file. `????` stands for any four bytes. */
const BEGINNINGS: readonly (readonly [type: RegExp, beginnings: readonly string[]])[] = [
  [/^image\/png$/, ['\x89PNG']],
  [/^image\/jpeg$/, ['\xff\xd8\xff']],
  [/^image\/gif$/, ['GIF8']],
  [/^image\/webp$/, ['RIFF????WEBP']],
  [/^application\/pdf$/, ['%PDF']],
  [/^application\/(x-)?zip(-compressed)?$/, ['PK']],
  [/^(video|audio)\/(mp4|quicktime|x-m4a)$/, ['????ftyp', '????moov', '????wide', '????free', '????mdat']],
  [/^(video|audio)\/webm$/, ['\x1a\x45\xdf\xa3']],
  [/^audio\/(x-)?wav$/, ['RIFF????WAVE']],
  [/^audio\/ogg$/, ['OggS']],
];

const PROGRAMS = ['MZ', '\x7fELF', '\xcf\xfa\xed\xfe', '#!'];
const PROGRAM_TYPES = /^application\/(octet-stream|x-|vnd\.)|^text\//;
const PROGRAM_NAMES = /\.(exe|scr|com|bat|cmd|msi|ps1|vbs|vbe|js|jse|wsf|hta|lnk|dll|jar|apk)$/i;

const decodeText = (bytes: Uint8Array) =>
  Buffer.from(bytes.buffer, bytes.byteOffset, bytes.length).toString('latin1');

const matchesStart = (head: string, beginning: string) =>
  [...beginning].every((letter, at) => letter === '?' || letter === head[at]);

/** Returns the file names in the central directory of a ZIP archive. */
function getNamesInArchive(bytes: Uint8Array): string[] {
  const archive = Buffer.from(bytes.buffer, bytes.byteOffset, bytes.length);
  const names: string[] = [];
  const ENTRY = 'PK\x01\x02';
  for (
    let at = archive.indexOf(ENTRY);
    at >= 0 && at + 46 <= archive.length;
    at = archive.indexOf(ENTRY, at + 46)
  ) {
    names.push(archive.toString('utf8', at + 46, at + 46 + archive.readUInt16LE(at + 28)));
  }
  return names;
}

/** Flags an upload if its content doesn't match its type, or if it is an archive that contains programs. */
export function checkFile(
  type: string,
  bytes: Uint8Array,
): { flag: FileFlag | null; flagDetail: string | null } {
  const head = decodeText(bytes.subarray(0, 16));
  const expected = BEGINNINGS.find(([types]) => types.test(type))?.[1];
  const isProgram = PROGRAMS.some(one => matchesStart(head, one)) && !PROGRAM_TYPES.test(type);
  if (isProgram || (expected && !expected.some(one => matchesStart(head, one)))) {
    return { flag: 'type_mismatch', flagDetail: isProgram ? `A program, not ${type}` : `Not ${type}` };
  }
  const programs = head.startsWith('PK')
    ? getNamesInArchive(bytes).filter(name => PROGRAM_NAMES.test(name))
    : [];
  if (programs.length === 0) return { flag: null, flagDetail: null };
  return { flag: 'archive_executable', flagDetail: programs.slice(0, 3).join(', ') };
}
