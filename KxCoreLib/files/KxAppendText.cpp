#include "KxCoreLib/files/KxAppendText.h"

#include "KxCoreLib/files/KxFile.h"
#include "KxCoreLib/text/KxEncoding.h"

#include <cstring>

bool AppendTextToFile(const wchar_t* pFileName, const wchar_t* pText)
{
    KxFile file(KxFilename(pFileName), KxFile::WRITE, KxFile::SHARE_READ | KxFile::SHARE_WRITE, KxFile::OPEN_ALWAYS);
    if (!file.Open())
        return false;
    file.Seek(0, 2);
    const KxStringNarrow text(pText, 0);
    return file.Write(text, uint32_t(strlen(text)));
}
