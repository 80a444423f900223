#pragma once

#include "KxCoreLib/text/KxString.h"

void CreateGUID(GUID& guid);   // a random one

// "{12345678-ABCD-0001-0102-030405060708}"
KxString GUIDToString(const GUID& guid);
// The bytes as they lie in memory, two digits each.
KxString GUIDToHex(const GUID& guid);
// Reads the form with braces and the one without, letters in either case. Any other text gives zeros.
void StringToGUID(GUID& guid, const KxString& text);
