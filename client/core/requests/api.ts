import { endpoints } from '../../../contract/endpoints.ts';
import { makeApi } from './makeApi.ts';
import { sessionCalls } from './sessionCalls.ts';
import { uploadFile } from './upload.ts';

/** The server's REST interface: one method for each endpoint, named after what it does. */
export const api = { ...makeApi(endpoints), ...sessionCalls, upload: uploadFile };
