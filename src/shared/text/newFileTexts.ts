/** What new files hold that aren't notes. */

/** A base that lists every note. */
export const newBaseText = `views:
  - type: table
    name: All notes
    order:
      - file.name
      - file.mtime
`;

/** The text of an empty board. It goes through the host, which writes boards in its own way. */
export const emptyBoard = '{"nodes":[],"edges":[]}';

export const newSheetText = '\n';
