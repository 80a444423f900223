#pragma once

class IKxImageApp;

double GetScreenScale();   // 1 without a display

// Loads the image library, which lies beside this one, at the first call. Null when it is missing.
IKxImageApp* GetImageLibrary();

int GetTextHeight();   // of a line in the default font, in device pixels
