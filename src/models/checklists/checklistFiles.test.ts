/*
 * Starts the app against a simulated cloud that refuses the files of some checklists, runs the
 * download once, and counts the files that can then be read.
 */
import { afterEach, expect, it } from 'vitest';
import { Api } from '~/core/api';
import type { BlobKey } from '~/platform';
import { startApp } from '~tests/app';
import { toChecklistFile } from '~tests/checklist';

let app: Awaited<ReturnType<typeof startApp>>;
afterEach(() => app.stop());

it.each([403, 404, 410])(
  'brings the questions of all checklists that have some, if the store answers %i for the others',
  async status => {
    const ids = Array.from({ length: 40 }, (_, index) => `${index}`);
    const records = { CheckList: ids.map(CheckListId => ({ CheckListId })) };
    app = await startApp({ records, cloud: { records, blobs: ids.map(id => toChecklistFile(id, '{}')) } });
    const { cloud } = app.device;
    const { line } = cloud;
    // Ids 0 to 35 get the bare status, although the cloud holds all 40 files; 36 to 39 still go
    // through the saved handler, hence the 4 files expected below.
    cloud.line = async (request, ...rest) =>
      request.path === 'blob' && Number((request.body as BlobKey).filename) < 36
        ? { status }
        : line(request, ...rest);
    await app.store.dispatch.checklist.getChecklistBlobs();
    const files = await Promise.all(ids.map(id => Api.getBlob(toChecklistFile(id, ''), false)));
    expect(files.filter(Boolean)).toHaveLength(4);
  },
);
