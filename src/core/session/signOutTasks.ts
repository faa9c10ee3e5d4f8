const tasks = new Set<() => void>();

/** Has a feature forget what it holds for the signed-in user at the moment of every sign-out. */
export function onSignOut(task: () => void): () => void {
  tasks.add(task);
  return () => {
    tasks.delete(task);
  };
}

export function runSignOutTasks(): void {
  for (const task of tasks) task();
}
