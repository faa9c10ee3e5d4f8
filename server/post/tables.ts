/** Comments themselves stand with the timeline, whose rows preview them. A subject is a post or one of its comments. */
export const tables = `
  CREATE TABLE commentLike (
    commentId TEXT NOT NULL REFERENCES comment ON DELETE CASCADE,
    userId TEXT NOT NULL REFERENCES user ON DELETE CASCADE,
    PRIMARY KEY (commentId, userId)
  ) WITHOUT ROWID;

  CREATE TABLE vote (
    postId TEXT NOT NULL REFERENCES post ON DELETE CASCADE,
    subjectId TEXT NOT NULL,
    userId TEXT NOT NULL REFERENCES user ON DELETE CASCADE,
    value INTEGER NOT NULL,
    PRIMARY KEY (postId, subjectId, userId)
  ) WITHOUT ROWID;

  CREATE TABLE pollAnswer (
    postId TEXT NOT NULL REFERENCES post ON DELETE CASCADE,
    userId TEXT NOT NULL REFERENCES user ON DELETE CASCADE,
    choice INTEGER NOT NULL,
    createdAt TEXT NOT NULL,
    PRIMARY KEY (postId, userId)
  ) WITHOUT ROWID;

  CREATE TABLE postReport (
    postId TEXT NOT NULL REFERENCES post ON DELETE CASCADE,
    subjectId TEXT NOT NULL,
    reporterId TEXT NOT NULL REFERENCES user ON DELETE CASCADE,
    reason TEXT NOT NULL,
    words TEXT NOT NULL,
    createdAt TEXT NOT NULL,
    PRIMARY KEY (postId, subjectId, reporterId)
  ) WITHOUT ROWID;
  -- A comment's row goes only with its post or its writer's account, which takes along what was kept of their words.
  CREATE TRIGGER reportedIsGone AFTER DELETE ON comment
    BEGIN DELETE FROM postReport WHERE postId = old.postId AND subjectId = old.id; END;
`;
