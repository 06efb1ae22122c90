import { past, uuid } from './kit';

// The smallest picture: one grey point.
const PICTURE = Buffer.from('R0lGODlhAQABAIAAAMzMzAAAACwAAAAAAQABAAACAkQBADs=', 'base64');

/** A picture that somebody has added to a document. */
export const exampleFile = (key: string, name: string, daysAgo = 0) => ({
  id: uuid(key),
  filename: `${name}.gif`,
  mime_type: 'image/gif',
  size_bytes: PICTURE.length,
  uploaded_at: past(-daysAgo, '10:05'),
  data: PICTURE,
});
