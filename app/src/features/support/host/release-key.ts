// The public half of the key that signs releases: nothing is installed without its signature. A maker who builds
// releases puts the own one here, see tools/release.ts.

export const RELEASE_KEY = `-----BEGIN PUBLIC KEY-----
MCowBQYDK2VwAyEAUyOvBPNLskEnblFjcNVBbYJM86iR9ltybHwrOOl/k1w=
-----END PUBLIC KEY-----
`
