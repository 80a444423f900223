#pragma once

// Ends the wait of the event queue from any thread, when a timer or a message of another thread is due.
void WakeEventQueue();

int GetWakeUpFile();   // readable after WakeEventQueue
void ClearWakeUp();
