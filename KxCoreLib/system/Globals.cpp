// The core's objects with constructors or destructors at file scope, together so that their order is fixed: destructors
// run from the last to the first. The application object, in its own library, is constructed before all of them.

#include "KxCoreLib/UI/KxToolkitState.h"
#include "KxCoreLib/system/CProcessInfo.h"
#include "KxCoreLib/system/KxGlobalInstance.h"
#include "KxCoreLib/system/KxLibraryLoader.h"
#include "KxCoreLib/system/KxSystemInfo.h"

// Goes after the locks: closing the libraries may neither log nor ask for the process record.
static constinit KxLibraryLoader s_libraryLoader;

KxLibraryLoader& KxLibraryLoader::GetInstance()
{
    return s_libraryLoader;
}

// Made here, while there is one thread: several could otherwise make the first string together.
[[maybe_unused]] static KxStringGlobals* const s_pStrings = KxStringGlobals::GetInstance();

static const struct CProcessRecordName
{
    ~CProcessRecordName() { CProcessInfo::Leave(); }
} s_processRecordName;
KxGlobalInstance<KxOSInfo> g_osInfo;
KxGlobalInstance<KxToolkitState> g_toolkitState;
