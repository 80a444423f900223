#pragma once

// Moves a file, a folder with everything in it or anything else to another disk. There it has a name of its own until
// it is whole. Then what was copied goes from the source. False when something of the source stays.
bool MoveToOtherDisk(const char* pSource, const char* pTarget, bool bReplace);
