export type ContentSection = 'announcements' | 'roadmap';

export interface ContentEntry {
  id: string;
  title?: string;
  body: string;
  authorName?: string;
  /** How far an item of the roadmap is. */
  status?: string;
  createdAt: string;
}

export interface ContentFeed {
  entries: ContentEntry[];
}
