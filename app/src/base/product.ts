// The product's own names and addresses: settings of the maker, to be set before a release.

export const PRODUCT = 'Tolvex ZOD'
export const WEB_SITE = 'https://tolvex.example'
export const SUPPORT_MAIL = 'support@tolvex.example'
/** Where the app asks for updates, and sends what users write to support. */
export const UPDATE_SERVICE = 'https://service.tolvex.example/'
/** Where clients rate a job, and users this program. While it is empty, nothing offers it. */
export const RATING_PAGE: string = ''
/** The page of the phone app for the field, which opens what a QR code names. */
export const FIELD_APP = 'https://field.tolvex.example/'
