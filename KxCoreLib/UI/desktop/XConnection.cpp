#include "KxCoreLib/UI/desktop/XConnection.h"

#include "KxCoreLib/UI/desktop/Xlib.h"
#include "KxCoreLib/system/KxTools.h"
#include "KxCoreLib/text/KxBuffer.h"
#include "KxCoreLib/text/KxOwnedPtr.h"
#include "interfaces/IKxDisplayService.h"

#include <algorithm>
#include <cstring>
#include <memory>

namespace
{
class CXFree
{
public:
    void operator()(void* pData) const { XFree(pData); }
};
using CPropertyData = std::unique_ptr<unsigned char, CXFree>;
}   // namespace

Display* XConnection::GetDisplay()
{
    IKxDisplayService* pService = KxTools::GetDisplayService();
    return pService ? pService->GetDisplay(0) : nullptr;
}

unsigned long XConnection::GetRootWindow()
{
    Display* pDisplay = GetDisplay();
    return pDisplay ? DefaultRootWindow(pDisplay) : 0;
}

unsigned long XConnection::GetAtom(const char* pName)
{
    Display* pDisplay = GetDisplay();
    return pDisplay ? XInternAtom(pDisplay, pName, false) : 0;
}

bool XConnection::GetFamily(unsigned long nWindow, unsigned long& nParent, KxNumberArray<unsigned long>& children)
{
    nParent = 0;
    children.RemoveAll();
    Display* pDisplay = nWindow ? GetDisplay() : nullptr;
    Window nRoot = 0;
    Window* pChildren = nullptr;
    unsigned nCount = 0;
    if (!pDisplay || !XQueryTree(pDisplay, nWindow, &nRoot, &nParent, &pChildren, &nCount))
        return false;
    const std::unique_ptr<Window, CXFree> freeChildren(pChildren);
    for (unsigned n = 0; n < nCount; n++)
        children.Add(pChildren[n]);
    return true;
}

KxString XConnection::MakeReadable(KxString text)
{
    for (int n = 0; n < text.GetLength(); n++)
        if (const auto nCode = uint32_t(text[n]); (nCode >= 0xD800 && nCode < 0xE000) || nCode > 0x10FFFF)
            text.SetAt(n, 0xFFFD);
    return text;
}

void XConnection::SetTextProperty(unsigned long nWindow, const char* pProperty, const KxString& text)
{
    Display* pDisplay = nWindow ? GetDisplay() : nullptr;
    if (!pDisplay)
        return;
    KxOwnedPtr<char> bytes;
    MakeReadable(text).ToUTF8(bytes);
    XChangeProperty(pDisplay, nWindow, GetAtom(pProperty), GetAtom("UTF8_STRING"), 8, PropModeReplace,
                    reinterpret_cast<const unsigned char*>(bytes.Get()), int(strlen(bytes)));
}

void XConnection::SetNameProperty(unsigned long nWindow, const char* pProperty, unsigned long nOldProperty,
                                  const KxString& name)
{
    SetTextProperty(nWindow, pProperty, name);
    Display* pDisplay = nWindow ? GetDisplay() : nullptr;
    KxOwnedPtr<char> bytes;
    MakeReadable(name).ToUTF8(bytes);
    char* pBytes = bytes;
    XTextProperty property{};
    if (!pDisplay || Xutf8TextListToTextProperty(pDisplay, &pBytes, 1, XStdICCTextStyle, &property) < 0)
        return;
    XSetTextProperty(pDisplay, nWindow, &property, nOldProperty);
    XFree(property.value);
}

void XConnection::SetProperty(unsigned long nWindow, const char* pProperty, unsigned long nType,
                              const unsigned long* pItems, int nCount)
{
    Display* pDisplay = nWindow ? GetDisplay() : nullptr;
    if (pDisplay)
        XChangeProperty(pDisplay, nWindow, GetAtom(pProperty), nType, 32, PropModeReplace,
                        reinterpret_cast<const unsigned char*>(pItems), nCount);
}

// The whole property when it has the type and format, else null.
static CPropertyData ReadProperty(unsigned long nWindow, const char* pProperty, unsigned long nType, int nFormat,
                                  unsigned long& nCount)
{
    nCount = 0;
    Display* pDisplay = nWindow ? XConnection::GetDisplay() : nullptr;
    Atom nRealType = 0;
    int nRealFormat = 0;
    unsigned long nRest = 0;
    unsigned char* pData = nullptr;
    constexpr long ALL = 0x4000000;   // in units of 4 bytes
    if (!pDisplay || XGetWindowProperty(pDisplay, nWindow, XConnection::GetAtom(pProperty), 0, ALL, false, nType,
                                        &nRealType, &nRealFormat, &nCount, &nRest, &pData) != 0)
        return nullptr;
    CPropertyData data(pData);
    if (nRealType == nType && nRealFormat == nFormat)
        return data;
    nCount = 0;
    return nullptr;
}

KxRect XConnection::GetWorkArea()
{
    unsigned long nCount = 0;
    const CPropertyData data = ReadProperty(GetRootWindow(), "_NET_WORKAREA", XA_CARDINAL, 32, nCount);
    const auto* pArea = reinterpret_cast<const unsigned long*>(data.get());   // of the first desktop
    return nCount < 4 ? KxRect{} : KxRect::At({int(pArea[0]), int(pArea[1])}, {int(pArea[2]), int(pArea[3])});
}

void XConnection::GetAtomsProperty(unsigned long nWindow, const char* pProperty, KxNumberArray<unsigned long>& atoms)
{
    atoms.RemoveAll();
    unsigned long nCount = 0;
    const CPropertyData data = ReadProperty(nWindow, pProperty, XA_ATOM, 32, nCount);
    const auto* pAtoms = reinterpret_cast<const unsigned long*>(data.get());
    for (unsigned long n = 0; n < nCount; n++)
        atoms.Add(pAtoms[n]);
}

bool XConnection::GetBytesProperty(unsigned long nWindow, const char* pProperty, const char* pType, KxBuffer& data)
{
    unsigned long nSize = 0;
    const CPropertyData bytes = ReadProperty(nWindow, pProperty, GetAtom(pType), 8, nSize);
    return bytes && nSize > 0 && data.Set(bytes.get(), int64_t(nSize));
}

KxString XConnection::GetTextProperty(unsigned long nWindow, const char* pProperty)
{
    unsigned long nLength = 0;
    const CPropertyData data = ReadProperty(nWindow, pProperty, GetAtom("UTF8_STRING"), 8, nLength);
    KxString text;
    if (data)
        text.SetUTF8(reinterpret_cast<const char*>(data.get()));   // Xlib ends it with a zero
    return text;
}

static bool SendMessage(unsigned long nReceiver, unsigned long nWindow, const char* pMessage, long nMask,
                        std::initializer_list<unsigned long> items)
{
    Display* pDisplay = nWindow ? XConnection::GetDisplay() : nullptr;
    if (!pDisplay)
        return false;
    XEvent event{};
    event.xclient.type = ClientMessage;
    event.xclient.window = nWindow;
    event.xclient.message_type = XConnection::GetAtom(pMessage);
    event.xclient.format = 32;
    std::copy(items.begin(), items.end(), event.xclient.data.l);
    return XSendEvent(pDisplay, nReceiver, false, nMask, &event) != 0;
}

void XConnection::SendToWindow(unsigned long nWindow, const char* pMessage, std::initializer_list<unsigned long> items)
{
    SendMessage(nWindow, nWindow, pMessage, NoEventMask, items);
    if (Display* pDisplay = GetDisplay())
        XFlush(pDisplay);
}

bool XConnection::AskWindowManager(unsigned long nWindow, const char* pRequest,
                                   std::initializer_list<unsigned long> items)
{
    return SendMessage(GetRootWindow(), nWindow, pRequest, SubstructureRedirectMask | SubstructureNotifyMask, items);
}
