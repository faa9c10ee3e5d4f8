-- Data as the first server with a timeline kept it. The update test opens it with the server of today.
CREATE TABLE "user" ("id" text not null primary key, "name" text not null, "email" text not null unique, "emailVerified" integer not null, "image" text, "createdAt" date not null, "updatedAt" date not null, "username" text unique, "displayUsername" text, "twoFactorEnabled" integer, "displayName" text, "coverUrl" text, "gender" text, "birthDate" text, "locale" text, "homeCity" text, "cityConfirmed" integer not null, "travelCity" text, "signupDevice" text, "isPrivate" integer not null, "isAdmin" integer not null, "isPrime" integer not null, "restricted" integer not null, "allowsRezemb" integer not null, "cardUsername" integer not null, "verifiedManagement" integer not null, "verifiedIT" integer not null, "verifiedInvestor" integer not null, "donorTier" text, "flock" text);
CREATE TABLE "session" ("id" text not null primary key, "expiresAt" date not null, "token" text not null unique, "createdAt" date not null, "updatedAt" date not null, "ipAddress" text, "userAgent" text, "userId" text not null references "user" ("id") on delete cascade);
CREATE TABLE "account" ("id" text not null primary key, "accountId" text not null, "providerId" text not null, "userId" text not null references "user" ("id") on delete cascade, "accessToken" text, "refreshToken" text, "idToken" text, "accessTokenExpiresAt" date, "refreshTokenExpiresAt" date, "scope" text, "password" text, "createdAt" date not null, "updatedAt" date not null);
CREATE TABLE "verification" ("id" text not null primary key, "identifier" text not null, "value" text not null, "expiresAt" date not null, "createdAt" date not null, "updatedAt" date not null);
CREATE TABLE "twoFactor" ("id" text not null primary key, "secret" text not null, "backupCodes" text not null, "userId" text not null references "user" ("id") on delete cascade, "verified" integer, "failedVerificationCount" integer, "lockedUntil" date);
CREATE TABLE "jwks" ("id" text not null primary key, "publicKey" text not null, "privateKey" text not null, "createdAt" date not null, "expiresAt" date, "alg" text, "crv" text);
CREATE INDEX "session_userId_idx" on "session" ("userId");
CREATE INDEX "account_userId_idx" on "account" ("userId");
CREATE INDEX "verification_identifier_idx" on "verification" ("identifier");
CREATE INDEX "twoFactor_secret_idx" on "twoFactor" ("secret");
CREATE INDEX "twoFactor_userId_idx" on "twoFactor" ("userId");
CREATE TABLE friendship (
    userId TEXT NOT NULL,
    friendId TEXT NOT NULL,
    innerCircle INTEGER NOT NULL DEFAULT 0,
    since TEXT NOT NULL,
    PRIMARY KEY (userId, friendId)
  ) WITHOUT ROWID;
CREATE INDEX circleMembers ON friendship (userId) WHERE innerCircle = 1;
CREATE INDEX circlesOf ON friendship (friendId) WHERE innerCircle = 1;
CREATE TABLE block (
    userId TEXT NOT NULL,
    blockedId TEXT NOT NULL,
    PRIMARY KEY (userId, blockedId)
  ) WITHOUT ROWID;
CREATE INDEX blockOf ON block (blockedId);
CREATE TABLE invitation (code TEXT PRIMARY KEY, createdAt TEXT NOT NULL);
CREATE TABLE feature (
    name TEXT NOT NULL,
    userId TEXT NOT NULL DEFAULT '',
    enabled INTEGER NOT NULL,
    PRIMARY KEY (name, userId)
  ) WITHOUT ROWID;
CREATE TABLE preference (
    userId TEXT NOT NULL,
    name TEXT NOT NULL,
    value TEXT NOT NULL,
    PRIMARY KEY (userId, name)
  ) WITHOUT ROWID;
CREATE TABLE reminder (
    id TEXT PRIMARY KEY,
    title TEXT NOT NULL,
    body TEXT NOT NULL,
    dismissLabel TEXT NOT NULL,
    titleAr TEXT NOT NULL,
    bodyAr TEXT NOT NULL,
    dismissLabelAr TEXT NOT NULL
  );
CREATE TABLE pushInstallation (
    installation TEXT PRIMARY KEY,
    userId TEXT NOT NULL,
    endpoint TEXT NOT NULL,
    p256dh TEXT NOT NULL,
    auth TEXT NOT NULL,
    appVersion TEXT
  );
CREATE TABLE pushToken (
    token TEXT PRIMARY KEY,
    userId TEXT NOT NULL,
    appVersion TEXT
  );
CREATE TABLE publication (id INTEGER PRIMARY KEY CHECK (id = 1), body TEXT NOT NULL);
CREATE TABLE pageAnswer (
    id TEXT PRIMARY KEY,
    userId TEXT NOT NULL,
    page TEXT NOT NULL,
    form TEXT NOT NULL,
    answers TEXT NOT NULL,
    createdAt TEXT NOT NULL
  );
CREATE TABLE appeal (
    id TEXT PRIMARY KEY,
    username TEXT NOT NULL,
    message TEXT NOT NULL,
    createdAt TEXT NOT NULL
  );
CREATE TABLE post (
    id TEXT PRIMARY KEY,
    authorId TEXT NOT NULL,
    kind TEXT NOT NULL,
    audience TEXT NOT NULL,
    body TEXT NOT NULL,
    createdAt TEXT NOT NULL,
    chainId TEXT NOT NULL,
    rezembOf TEXT,
    hidden INTEGER NOT NULL DEFAULT 0,
    isBroadcast INTEGER NOT NULL DEFAULT 0,
    timelinePinned INTEGER NOT NULL DEFAULT 0,
    profilePinned INTEGER NOT NULL DEFAULT 0,
    commentsDisabled INTEGER NOT NULL DEFAULT 0,
    editedAt TEXT,
    deletedAt TEXT,
    idempotencyKey TEXT,
    words TEXT NOT NULL,
    details TEXT NOT NULL
  );
CREATE INDEX postByTime ON post (createdAt, id) WHERE id = chainId AND deletedAt IS NULL;
CREATE INDEX postByAuthor ON post (authorId, createdAt);
CREATE INDEX postByChain ON post (chainId, createdAt);
CREATE INDEX postPinned ON post (createdAt) WHERE timelinePinned = 1;
CREATE UNIQUE INDEX postOnce ON post (authorId, idempotencyKey);
CREATE TABLE postRecipient (
    chainId TEXT NOT NULL,
    userId TEXT NOT NULL,
    PRIMARY KEY (chainId, userId)
  ) WITHOUT ROWID;
CREATE TABLE reaction (
    postId TEXT NOT NULL,
    userId TEXT NOT NULL,
    kind TEXT NOT NULL,
    isBlack INTEGER NOT NULL DEFAULT 0,
    createdAt TEXT NOT NULL,
    PRIMARY KEY (postId, userId)
  ) WITHOUT ROWID;
CREATE TABLE seen (
    postId TEXT NOT NULL,
    userId TEXT NOT NULL,
    at TEXT NOT NULL,
    captured INTEGER NOT NULL DEFAULT 0,
    PRIMARY KEY (postId, userId)
  ) WITHOUT ROWID;
CREATE TABLE comment (
    id TEXT PRIMARY KEY,
    postId TEXT NOT NULL,
    userId TEXT NOT NULL,
    body TEXT NOT NULL,
    createdAt TEXT NOT NULL,
    parentCommentId TEXT,
    replyToCommentId TEXT,
    deletedAt TEXT,
    details TEXT NOT NULL DEFAULT '{}'
  );
CREATE INDEX commentByPost ON comment (postId, createdAt) WHERE deletedAt IS NULL;
CREATE TABLE stickerPack (
    userId TEXT NOT NULL,
    packId TEXT NOT NULL,
    PRIMARY KEY (userId, packId)
  ) WITHOUT ROWID;
INSERT INTO "user" (id, name, email, emailVerified, image, createdAt, updatedAt, username, displayUsername, twoFactorEnabled, displayName, coverUrl, gender, birthDate, locale, homeCity, cityConfirmed, travelCity, signupDevice, isPrivate, isAdmin, isPrime, restricted, allowsRezemb, cardUsername, verifiedManagement, verifiedIT, verifiedInvestor, donorTier, flock) VALUES
  ('ali', 'ali_first', 'ali@home.example', 1, NULL, '2026-12-26T22:40:13.494Z', '2026-12-26T22:40:13.494Z', 'ali_first', 'ali_first', 0, 'Ali', NULL, 'male', '1996-04-12', 'en', NULL, 1, NULL, NULL, 0, 0, 0, 0, 1, 1, 0, 0, 0, NULL, NULL),
  ('noura', 'noura_two', 'noura@home.example', 1, NULL, '2026-12-26T22:40:14.403Z', '2026-12-26T22:40:14.403Z', 'noura_two', 'noura_two', 0, 'نورة', NULL, 'female', '1996-04-12', 'ar-SA', NULL, 1, NULL, NULL, 0, 0, 0, 0, 1, 1, 0, 0, 0, NULL, NULL),
  ('shut', 'shut_out', 'shut@home.example', 1, NULL, '2026-12-26T22:40:14.808Z', '2026-12-26T22:40:14.808Z', 'shut_out', 'shut_out', 0, NULL, NULL, 'female', '1996-04-12', 'en', NULL, 1, NULL, NULL, 0, 0, 0, 0, 1, 1, 0, 0, 0, NULL, NULL);
INSERT INTO "account" (id, accountId, providerId, userId, accessToken, refreshToken, idToken, accessTokenExpiresAt, refreshTokenExpiresAt, scope, password, createdAt, updatedAt) VALUES
  ('account-1', 'ali', 'credential', 'ali', NULL, NULL, NULL, NULL, NULL, NULL, '0b46207e610210f1563c4bcbb14109bb:be09cf17260a0fffebff07e9f95ec45284072ceb7e883b304c6eb4078e916c7de3738d6b458cceaef8c7a6e8d95ad12490d9d555b82d322e55197848e377a602', '2026-12-26T22:40:13.494Z', '2026-12-26T22:40:13.494Z'),
  ('account-2', 'noura', 'credential', 'noura', NULL, NULL, NULL, NULL, NULL, NULL, '0b46207e610210f1563c4bcbb14109bb:be09cf17260a0fffebff07e9f95ec45284072ceb7e883b304c6eb4078e916c7de3738d6b458cceaef8c7a6e8d95ad12490d9d555b82d322e55197848e377a602', '2026-12-26T22:40:14.403Z', '2026-12-26T22:40:14.403Z'),
  ('account-3', 'shut', 'credential', 'shut', NULL, NULL, NULL, NULL, NULL, NULL, '0b46207e610210f1563c4bcbb14109bb:be09cf17260a0fffebff07e9f95ec45284072ceb7e883b304c6eb4078e916c7de3738d6b458cceaef8c7a6e8d95ad12490d9d555b82d322e55197848e377a602', '2026-12-26T22:40:14.808Z', '2026-12-26T22:40:14.808Z');
INSERT INTO "friendship" (userId, friendId, innerCircle, since) VALUES
  ('ali', 'noura', 0, '2026-12-26T22:40:15.147Z'),
  ('noura', 'ali', 0, '2026-12-26T22:40:15.147Z');
INSERT INTO "block" (userId, blockedId) VALUES
  ('ali', 'shut');
INSERT INTO "invitation" (code, createdAt) VALUES
  ('WELCOME', '2026-12-26T22:40:15.420Z');
INSERT INTO "feature" (name, userId, enabled) VALUES
  ('polls', '', 1);
INSERT INTO "preference" (userId, name, value) VALUES
  ('noura', 'locale', '"ar-SA"');
INSERT INTO "pushInstallation" (installation, userId, endpoint, p256dh, auth, appVersion) VALUES
  ('one', 'ali', 'https://push.example/1', 'a', 'b', NULL);
INSERT INTO "pushToken" (token, userId, appVersion) VALUES
  ('device-token', 'ali', NULL);
INSERT INTO "pageAnswer" (id, userId, page, form, answers, createdAt) VALUES
  ('a1', 'ali', 'ideas', 'idea', '{}', '2026-12-26T22:40:15.420Z');
INSERT INTO "appeal" (id, username, message, createdAt) VALUES
  ('shut', 'shut_out', 'Please look again', '2026-12-26T22:40:15.415Z');
INSERT INTO "post" (id, authorId, kind, audience, body, createdAt, chainId, rezembOf, hidden, isBroadcast, timelinePinned, profilePinned, commentsDisabled, editedAt, deletedAt, idempotencyKey, words, details) VALUES
  ('first', 'ali', 'post', 'friends', 'The first words of all', '2026-12-26T22:40:15.167Z', 'first', NULL, 0, 0, 0, 0, 0, NULL, NULL, 'k0', 'the first words of all  ', '{"spoiler":false,"extraImageUrls":[],"taggedUserIds":[]}'),
  ('more', 'ali', 'post', 'friends', 'And more of them', '2026-12-26T22:40:15.173Z', 'first', NULL, 0, 0, 0, 0, 0, NULL, NULL, 'k1', 'and more of them  ', '{"spoiler":false,"extraImageUrls":[],"taggedUserIds":[]}'),
  ('secret', 'ali', 'post', 'lock', 'For Noura alone', '2026-12-26T22:40:15.177Z', 'secret', NULL, 0, 0, 0, 0, 0, NULL, NULL, 'k2', 'for noura alone  ', '{"spoiler":false,"extraImageUrls":[],"taggedUserIds":[]}'),
  ('sea', 'ali', 'photo', 'friends', 'The sea', '2026-12-26T22:40:15.181Z', 'sea', NULL, 0, 0, 0, 0, 0, NULL, NULL, 'k3', 'the sea photo picture صوره ', '{"spoiler":false,"imageUrl":"/uploads/demo/posts/sea.webp","extraImageUrls":[],"taggedUserIds":[]}'),
  ('film', 'noura', 'post', 'friends', '', '2026-12-26T22:40:15.186Z', 'film', NULL, 0, 0, 0, 0, 0, NULL, NULL, 'k4', 'the last lighthouse  movie film watching فيلم', '{"spoiler":false,"extraImageUrls":[],"targetType":"movie","targetId":"101","targetTitle":"The Last Lighthouse","targetReleaseDate":"2021","targetPosterPath":"/101.webp","taggedUserIds":[]}'),
  ('coffee', 'noura', 'post', 'friends', 'قهوة', '2026-12-26T22:40:15.197Z', 'coffee', NULL, 0, 0, 0, 0, 0, NULL, NULL, 'k5', 'قهوه old harbour  ', '{"spoiler":false,"extraImageUrls":[],"location":"Old harbour","locationIsCheckin":true,"place":{"place":"Old harbour"},"taggedUserIds":[]}'),
  ('copy', 'noura', 'post', 'friends', '', '2026-12-26T22:40:15.220Z', 'copy', 'first', 0, 0, 0, 0, 0, NULL, NULL, 'rezemb-first-0', ' ', '{"rezemb":{"name":"Ali","username":"ali_first","text":"The first words of all","createdAt":"2026-12-26T22:40:15.167Z","artworkUrl":null}}'),
  ('asleep', 'ali', 'sleep_start', 'friends', '', '2026-12-26T22:40:15.363Z', 'asleep', NULL, 0, 0, 0, 0, 0, NULL, NULL, 'sleep-after-undefined', 'sleep نوم ', '{"location":null,"title":null}');
INSERT INTO "postRecipient" (chainId, userId) VALUES
  ('secret', 'noura');
INSERT INTO "reaction" (postId, userId, kind, isBlack, createdAt) VALUES
  ('first', 'noura', 'heart', 0, '2026-12-26T22:40:15.208Z');
INSERT INTO "seen" (postId, userId, at, captured) VALUES
  ('first', 'noura', '2026-12-26T22:40:15.232Z', 0),
  ('secret', 'noura', '2026-12-26T22:40:15.232Z', 0),
  ('sea', 'noura', '2026-12-26T22:40:15.232Z', 0);
INSERT INTO "comment" (id, postId, userId, body, createdAt, parentCommentId, replyToCommentId, deletedAt, details) VALUES
  ('c1', 'first', 'noura', 'أول تعليق', '2026-12-26T22:40:15.221Z', NULL, NULL, NULL, '{}'),
  ('c2', 'first', 'ali', 'And its answer', '2026-12-26T22:40:15.222Z', 'c1', 'c1', NULL, '{}');
INSERT INTO "stickerPack" (userId, packId) VALUES
  ('ali', 'desert');
