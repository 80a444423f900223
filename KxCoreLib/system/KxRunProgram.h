#pragma once

class KxString;
class KxStringArray;

// Other programs are started directly, never through a shell, and get none of this process's files but the standard
// ones. Any thread may call these.

// Detached: true once the program runs; *pResult receives its process id. Blocking: waits for its end, appends what it
// printed to *pOutput and is true when it ended with status 0; *pResult receives the raw wait status. *pResult is -1
// when nothing was started. Words that are not taken literally are split as a shell would split them, quotes included.
bool RunProgram(const KxString& program, const KxStringArray* pArguments, bool bBlocking, int* pResult = nullptr,
                KxString* pOutput = nullptr, bool bLiteralArguments = true, bool bLiteralProgram = true);

// The blocking form for arguments that stand in one text.
bool RunProgramCommandLine(const KxString& program, const KxString& commandLine, int* pResult = nullptr,
                           KxString* pOutput = nullptr);

// Opens a document with an application, or with the one that the desktop has for it. *pResult is 0 on success.
bool OpenDocument(const KxString& application, const KxString& document, int* pResult = nullptr);

// The program is the first word, or what stands in quotes at the start; the rest stays one text. Always true.
bool SplitCommandLine(const KxString& commandLine, KxString& program, KxString& arguments);

// There is no such tool on this platform: always false.
bool RunProgramFolderTool(const KxString& argument, bool bBlocking);
