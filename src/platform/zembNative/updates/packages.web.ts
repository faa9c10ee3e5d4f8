import { shareFile } from '@/platform/sharing/shareSheet';
import { files } from '@/platform/storage/files';
import { PACKAGE_TYPE, type Packages } from './updateTypes';

/** A browser installs nothing: it saves the checked package, from where a phone's installer opens it. */
export const packages: Packages = {
  checkRoom: async () => {},
  async download(url, to, onBytes, signal) {
    const answer = await fetch(url, { signal, credentials: 'omit', cache: 'no-store' });
    if (!answer.ok || !answer.body) throw new Error(`HTTP ${answer.status}`);
    let count = 0;
    const counter = new TransformStream<Uint8Array, Uint8Array>({
      transform(piece, onward) {
        count += piece.length;
        onBytes(count);
        onward.enqueue(piece);
      },
    });
    await files.write(to, new Uint8Array(await new Response(answer.body.pipeThrough(counter)).arrayBuffer()));
  },
  async measure(uri) {
    // Browsers keep their hashing from pages that came over plain http from another computer.
    if (!crypto.subtle) throw new Error('This browser can check a download only over https.');
    const content = await files.readBytes(uri);
    const digest = new Uint8Array(await crypto.subtle.digest('SHA-256', content as BufferSource));
    return {
      bytes: content.length,
      sha256: Array.from(digest, (byte) => byte.toString(16).padStart(2, '0')).join(''),
    };
  },
  canInstall: async () => true,
  askToInstall: async () => {},
  install: (uri) => shareFile(uri, { mimeType: PACKAGE_TYPE }),
};
