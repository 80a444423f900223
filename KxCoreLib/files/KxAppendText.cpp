#include "KxCoreLib/files/KxAppendText.h"

#include "KxCoreLib/files/KxCopyFile.h"
#include "KxCoreLib/files/KxFilename.h"
#include "KxCoreLib/files/KxNativePath.h"
#include "KxCoreLib/text/KxEncoding.h"

#include <cstring>

bool AppendTextToFile(const wchar_t* pFileName, const wchar_t* pText)
{
    // The system finds the end, so that programs which write at the same time keep each other's text.
    const KxNativePath path(KxFilename::FromPath(pFileName).GetLocalPath());
    KxDescriptor file(open(path, O_WRONLY | O_APPEND | O_CREAT | O_CLOEXEC, 0644));
    const KxStringNarrow text(pText, 0);
    return file != -1 && WriteAll(file, text, int64_t(strlen(text))) && file.Close();
}
