/*
 * Stores uploaded files inside the project row itself, bytes included, and serves or removes them
 * from there. Uploading and removing need an open project and leave a line in its history;
 * downloading does neither.
 */
import type { Company } from '../company';
import { type Ctx, done, find, need, now, type Row, refuse } from '../kit';
import { projectBook } from './book';

/**
 * A file of exactly this size, 26,214,400 bytes, still passes.
 */
const LARGEST = 25 * 1024 * 1024;

/** The papers and photos of a project. */
export function projectFiles(company: Company, one: (c: Ctx) => Row) {
  const { app, tables } = company;
  const book = projectBook(company);
  app.post('/projects/:id/files/upload', async (c) => {
    const me = need(c);
    const project = find(tables.projects, c.req.param('id')); // also for who only reports an issue
    book.mustBeOpen(project);
    const { file, kind, migration_item_id } = await c.req.parseBody();
    // A form field can also arrive as plain text, which is not a File and is refused like an empty
    // file.
    if (!(file instanceof File) || file.size === 0) return refuse(422, 'file_missing', 'Fayl seçilməyib.');
    if (file.size > LARGEST) return refuse(413, 'file_too_large', 'Fayl çox böyükdür.');
    const row: Row = {
      ...{ id: crypto.randomUUID(), filename: file.name, kind, migration_item_id: migration_item_id ?? null },
      ...{ size_bytes: file.size, uploaded_at: now(), mime_type: file.type || null },
    };
    // Only the stored copy gets the bytes; row goes back to the client without them. They are read
    // before unshift runs, so a failed read leaves no entry.
    project.files.unshift({ ...row, data: new Uint8Array(await file.arrayBuffer()) });
    const item = project.migration.find(({ id }: Row) => id === migration_item_id);
    // Only a waiting item moves on, so a later file can't set an imported one back.
    if (item?.status === 'waiting_file') item.status = 'file_received';
    book.note(project, me, 'file', file.name);
    return c.json(row, 201);
  });
  app.get('/projects/:id/files/:file/download', (c) => {
    const file = find(one(c).files as Row[], c.req.param('file'));
    return c.body(file.data, 200, { 'Content-Type': file.mime_type ?? 'application/octet-stream' });
  });
  app.delete('/projects/:id/files/:file/remove', (c) => {
    const me = need(c, 'projects.manage');
    const project = one(c);
    book.mustBeOpen(project);
    const file = find(project.files as Row[], c.req.param('file'));
    // indexOf compares by identity, so find must return the very row of this list; with -1, splice
    // would remove the last file.
    project.files.splice(project.files.indexOf(file), 1);
    book.note(project, me, 'file', file.filename, { action: 'delete' });
    return done(c);
  });
}
