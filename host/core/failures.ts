/** Failures as callers know them: they tell kinds apart by how the text begins, and people read the rest. */

export function failure(text: string): Error {
  return new Error(`ORVU_ERROR: ${text}`);
}

export function notFound(path: string): Error {
  return new Error(`ORVU_NOT_FOUND: there is no ${path}`);
}

export function conflict(text: string): Error {
  return new Error(`ORVU_CONFLICT: ${text}`);
}

/** A frontmatter block that can't be edited key by key. The reason completes a sentence. */
export function uneditable(path: string, reason: string): Error {
  return new Error(`ORVU_FM_UNSUPPORTED: cannot safely edit frontmatter of ${path}: ${reason}`);
}
