/** Public keys and sealed secrets. Nothing here opens a message without a device or the Message PIN. */
export const keyTables = `
  CREATE TABLE messageIdentity (
    userId TEXT NOT NULL REFERENCES user ON DELETE CASCADE,
    epoch INTEGER NOT NULL,
    boxKey TEXT NOT NULL,
    signKey TEXT NOT NULL,
    signature TEXT,
    createdAt TEXT NOT NULL,
    PRIMARY KEY (userId, epoch)
  ) WITHOUT ROWID;
  CREATE TABLE keyHolder (
    userId TEXT NOT NULL REFERENCES user ON DELETE CASCADE,
    publicKey TEXT NOT NULL,
    vouch TEXT NOT NULL,
    PRIMARY KEY (userId, publicKey)
  ) WITHOUT ROWID;
  CREATE TABLE keyParcel (
    userId TEXT NOT NULL,
    publicKey TEXT NOT NULL,
    epoch INTEGER NOT NULL,
    sealed TEXT NOT NULL,
    PRIMARY KEY (userId, publicKey, epoch),
    FOREIGN KEY (userId, publicKey) REFERENCES keyHolder ON DELETE CASCADE
  ) WITHOUT ROWID;
  CREATE TABLE messageDevice (
    userId TEXT NOT NULL,
    publicKey TEXT NOT NULL,
    passHash TEXT NOT NULL,
    label TEXT NOT NULL,
    addedAt TEXT NOT NULL,
    lastSeenAt TEXT NOT NULL,
    trialEndsAt TEXT,
    mark TEXT,
    PRIMARY KEY (userId, publicKey),
    FOREIGN KEY (userId, publicKey) REFERENCES keyHolder ON DELETE CASCADE
  ) WITHOUT ROWID;
  CREATE TABLE keyBackup (
    userId TEXT PRIMARY KEY,
    publicKey TEXT NOT NULL,
    salt TEXT NOT NULL,
    cost INTEGER NOT NULL,
    proofHash TEXT NOT NULL,
    half TEXT NOT NULL,
    sealedKey TEXT NOT NULL,
    wrongTries INTEGER NOT NULL DEFAULT 0,
    pausedUntil TEXT,
    trialEndsAt TEXT,
    FOREIGN KEY (userId, publicKey) REFERENCES keyHolder ON DELETE CASCADE
  ) WITHOUT ROWID;
  CREATE TABLE guessedPin (userId TEXT PRIMARY KEY REFERENCES user ON DELETE CASCADE) WITHOUT ROWID;
`;
