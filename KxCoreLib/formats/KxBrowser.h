#pragma once

class KxString;

// Opens a link in the user's browser: the program ".browsercmd" in the user's data folder, or the desktop's own choice.
bool OpenURLInBrowser(KxString url);

// There is no cookie store on this platform: false, with an empty cookie.
bool GetInternetCookie(const KxString& url, KxString& cookie);
bool SetInternetCookie(const KxString& url, const KxString& name, const KxString& cookie, int nDays);
