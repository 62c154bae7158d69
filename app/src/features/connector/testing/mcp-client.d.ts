// What the tests use of the protocol's own client, for checkouts that do not have the package yet.
declare module '@modelcontextprotocol/client' {
  export class Client {
    constructor(about: { name: string; version: string })
    connect(transport: object): Promise<void>
    close(): Promise<void>
    onclose?: () => void
    listTools(): Promise<{ tools: { name: string }[] }>
    callTool(call: {
      name: string
      arguments: Record<string, unknown>
    }): Promise<{ structuredContent?: unknown; isError?: boolean; content: unknown }>
  }
  export class StreamableHTTPClientTransport {
    constructor(address: URL, options: { requestInit: { headers: Record<string, string> } })
  }
}

declare module '@modelcontextprotocol/client/stdio' {
  export class StdioClientTransport {
    constructor(server: { command: string; args: string[]; env: Record<string, string>; cwd?: string })
  }
}
