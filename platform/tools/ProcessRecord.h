#pragma once

// Whether the caller is the thread that the process record names, or, before there is a record, the first one.
bool IsMainThread();
