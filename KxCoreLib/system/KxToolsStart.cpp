#include "KxCoreLib/system/KxTools.h"
#include "KxCoreLib/files/KxFileSystem.h"
#include "KxCoreLib/text/KxEncoding.h"
#include "interfaces/IKxProductInfo.h"

#include <cstdio>
#include <cstdlib>

namespace
{
// The library may put another text in its place.
struct ErrorText
{
    wchar_t* m_pText = DllStrDup(L"");
    ~ErrorText() { DllFree(m_pText); }
};

// Empty on success.
KxString LoadProductInfo(IKxTools* pTools, const KxString& folder, bool bForce, intptr_t nContext)
{
    ErrorText error;
    IKxProductInfo* pProduct = pTools->GetProductInfo(true);
    if (pProduct && pProduct->Load(folder, &error.m_pText, bForce, nContext))
        return KxString();
    const KxString text(error.m_pText);
    return text.IsEmpty() ? L"Unknown error loading product information" : text;
}
}   // namespace

bool KxTools::LoadToolsLibrary(const KxString& folder, bool bShowError, bool bExitOnFailure, bool bForce,
                               intptr_t nContext, int nStartupValue)
{
    if (!bForce && GetProductInfo(false))
        return true;
    IKxTools* pTools = GetTools(true);
    const KxString reason =
        pTools ? LoadProductInfo(pTools, folder, bForce, nContext) : KxString(L"Failed to load KxTools");
    if (reason.IsEmpty())
    {
        pTools->OnStarted(nStartupValue);
        return true;
    }
    if (bShowError)
    {
        const KxString message =
            FormatString(L"The following module has failed to load:\r\n%s\r\n\r\nIt has reported the following "
                         L"error:\r\n\r\n%s\r\n\r\nPlease reinstall the latest version of the program.",
                         KxFileSystem::GetModuleFilename(), reason);
        fprintf(stderr, "%s\n", KxStringUTF8(message).GetText());
    }
    if (bExitOnFailure)
        exit(1);
    return false;
}
