#pragma once

class KxString;

// Opens a link in the browser. Where there is none, a box tells so, and the answer is false.
bool OpenLink(const KxString& url);
