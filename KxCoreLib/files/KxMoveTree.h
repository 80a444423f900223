#pragma once

// Moves a folder with everything in it, or a thing that is no file, to another disk. There it has a name of its own
// until it is whole, and the source goes last. False when something of the source stays.
bool MoveTreeToOtherDisk(const char* pSource, const char* pTarget, bool bReplace);
