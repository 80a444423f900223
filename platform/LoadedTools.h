#pragma once

class IKxTools;

// The tools library that the process has loaded already, wherever it came from; null without one. It is never loaded
// from here: a second copy would have an allocator and a display of its own.
IKxTools* GetLoadedTools();
