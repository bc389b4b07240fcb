/** Returns lines for the log that tell the people who run the feed what is wrong with it. */
export function describeFailure(error: unknown, feed: string, channel: string, manifest: string): string {
  const { message, cause } = error as Error;
  const reason = cause instanceof Error ? `${message}: ${cause.message}` : message;
  const lines = [
    '❌ Auto-updater error:',
    `  Message: ${reason}`,
    `  Feed URL: ${feed}`,
    `  Channel: ${channel}`,
    `  Expected manifest: ${manifest}`,
  ];
  if (/404|Not Found/.test(reason))
    lines.push('  💡 Hint: Manifest file not found. Check S3 bucket path and file existence.');
  else if (/ENOTFOUND|getaddrinfo/.test(reason))
    lines.push('  💡 Hint: DNS resolution failed. Check network connection and S3 URL.');
  return lines.join('\n');
}
