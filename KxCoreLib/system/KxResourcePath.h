#pragma once

#include "KxCoreLib/text/KxString.h"

// Where a resource is looked for. A user's own copy in a custom folder wins over the one that came with the program.
enum KxResourceKind
{
    RESOURCE = 0,
    DEFAULT_RESOURCE = 1,
    CUSTOM_RESOURCE = 2,
    ART = 3,
    DEFAULT_ART = 4,
    CUSTOM_ART = 5,
    WEBPAGE = 6,
    DEFAULT_WEBPAGE = 7,
    CUSTOM_WEBPAGE = 8
};

// The full path of a file, or an empty text. Pictures may be named without their extension, and may exist for single
// languages ("logo - German.png"). Each call asks the disk for many names: callers keep the answer.
KxString GetResourceFilePath(const KxString& name, int nKind);
