/*
 * Exchanges text and images with other programs through the CLIPBOARD selection of X11. Offer
 * stores the bytes as a property of the program's own window, announces their type and then claims
 * the selection. Read takes them straight from that property while this program is the owner, and
 * otherwise asks through CSelectionReader. Text travels as UTF-8 and images as uncompressed bitmap
 * files, which are built and parsed here. An offer names one type, and its bytes replace those of
 * the offer before.
 */
#include "KxCoreLib/UI/desktop/CClipboardHelper.h"

#include "KxCoreLib/UI/desktop/CSelectionReader.h"
#include "KxCoreLib/UI/desktop/XConnection.h"
#include "KxCoreLib/UI/desktop/Xlib.h"
#include "KxCoreLib/system/KxLog.h"
#include "KxCoreLib/system/KxTools.h"
#include "KxCoreLib/text/KxOwnedPtr.h"
#include "interfaces/IKxDisplayService.h"
#include "interfaces/IKxImage.h"

#include <algorithm>
#include <cstring>

static constexpr const char* TYPE_TEXT = "UTF8_STRING";
static constexpr const char* TYPE_IMAGE = "image/bmp";
// In bytes, 256 MiB, for text and images alike.
static constexpr int64_t LARGEST = 0x10000000;

// The window that keeps what the program offers, 0 before there is one.
static unsigned long GetSelectionWindow()
{
    return XConnection::GetDisplay() ? KxTools::GetDisplayService()->GetFirstWindow() : 0;
}

// Puts the data where the display service finds it when other programs ask.
static bool Offer(const char* pType, const uint8_t* pData, int64_t nSize)
{
    const unsigned long nWindow = GetSelectionWindow();
    if (!nWindow)
        return false;
    Display* pDisplay = XConnection::GetDisplay();
    const Atom nSelection = XConnection::GetAtom("CLIPBOARD");
    const Atom nType = XConnection::GetAtom(pType);
    KxTools::SetClipboardTargets(FormatString(L"TARGETS\n%s\n", pType));
    const long nExtended = XExtendedMaxRequestSize(pDisplay);
    // X counts request sizes in units of four bytes. A limit of 65535 units gives pieces of 262076
    // bytes; the extended limit is 0 where the server lacks the extension.
    const int64_t nPiece =
        int64_t(nExtended > 0 ? nExtended : XMaxRequestSize(pDisplay)) * 4 - 64;   // without its head
    // The first pass runs even for a size of 0, which is how the property gets emptied. With
    // pieces of 262076, 600000 bytes go out in three requests, the last of 75848; the first
    // replaces the old content and the others append.
    for (int64_t nSent = 0; nSent == 0 || nSent < nSize; nSent += nPiece)
        XChangeProperty(pDisplay, nWindow, nSelection, nType, 8, nSent == 0 ? PropModeReplace : PropModeAppend,
                        pData + nSent, int(std::min(nPiece, nSize - nSent)));
    // Claimed after the data is written, so that a new owner is not announced before it has
    // something to give.
    XSetSelectionOwner(pDisplay, nSelection, nWindow, CurrentTime);
    // Xlib buffers requests; this sends them now instead of at some later call.
    XFlush(pDisplay);
    return true;
}

// What this program offers itself is read where it lies: nobody answers requests while this one waits.
static bool Read(const char* pType, KxBuffer& data)
{
    Display* pDisplay = XConnection::GetDisplay();
    const unsigned long nWindow = GetSelectionWindow();
    if (!pDisplay || !nWindow || XGetSelectionOwner(pDisplay, XConnection::GetAtom("CLIPBOARD")) != nWindow)
        return CSelectionReader().Read("CLIPBOARD", XConnection::GetAtom(pType), data);
    return XConnection::GetBytesProperty(nWindow, "CLIPBOARD", pType, data);
}

bool CClipboardHelper::StringToClipboard(const KxString& text, bool bKeep)
{
    KxLogScope log(1, L"CClipboardHelper::StringToClipboard", true);
    // UTF-8 needs at most four bytes for a character, so this bounds the size before converting.
    // Up to 67108864 characters pass.
    if (int64_t(text.GetLength()) * 4 > LARGEST)
        return false;
    if (!bKeep)
        System_EmptyClipboard();
    KxOwnedPtr<char> bytes;
    XConnection::MakeReadable(text).ToUTF8(bytes);
    // The length stops at the first zero byte, and the terminator is not offered.
    return Offer(TYPE_TEXT, reinterpret_cast<const uint8_t*>(bytes.Get()), int64_t(strlen(bytes)));
}

bool CClipboardHelper::StringFromClipboard(KxString& text)
{
    KxLogScope log(1, L"CClipboardHelper::StringFromClipboard", true);
    text.Empty();
    KxBuffer data;
    if (Read(TYPE_TEXT, data))
        text.SetUTF8WithLength(reinterpret_cast<const char*>(data.GetData()), int(data.GetSize()));
    log.LogFormat(L"Got string, Length = %d", text.GetLength());
    // True even if nothing was read; the caller can tell only by the empty text.
    return true;
}

bool CClipboardHelper::System_EmptyClipboard()
{
    KxLogScope log(1, L"CClipboardHelper::System_EmptyClipboard - Clearing the Clipboard.", true);
    // The selection is not given up: the window becomes the owner of an empty text.
    return Offer(TYPE_TEXT, nullptr, 0);
}

namespace
{
// The heads of a bitmap file, little-endian as all our machines are.
#pragma pack(push, 1)
struct CBitmapHead
{
    // Without the packing, two bytes of padding would follow these and shift all later fields.
    char m_aMagic[2] = {'B', 'M'};
    uint32_t m_nFileSize = 0;
    uint32_t m_nReserved = 0;
    // The 14 bytes of the file's head and the 40 of the next one; the pixels follow at once.
    uint32_t m_nPixelOffset = 54;
    uint32_t m_nHeadSize = 40;
    int32_t m_nWidth = 0;
    int32_t m_nHeight = 0;   // positive: the bottom row comes first
    uint16_t m_nPlanes = 1;
    uint16_t m_nBits = 24;
    uint8_t m_aRest[24] = {};
};
#pragma pack(pop)
static_assert(sizeof(CBitmapHead) == 54);
}   // namespace

static int64_t GetStride(int nWidth, int nBits)
{
    // Rows are padded to a multiple of four bytes: 5 pixels of 24 bits need 15 bytes and take 16.
    return (int64_t(nWidth) * nBits + 31) / 32 * 4;
}

bool CClipboardHelper::CopyLinuxImage(IKxImage* pImage)
{
    KxLogScope log(1, L"CClipboardHelper::CopyLinuxImage", true);
    CBitmapHead head;
    head.m_nWidth = pImage->GetWidth();
    head.m_nHeight = pImage->GetHeight();
    const int64_t nStride = GetStride(head.m_nWidth, head.m_nBits);
    const int64_t nLength = int64_t(sizeof(head)) + nStride * head.m_nHeight;
    KxBuffer data;
    // Too large an image and a failed allocation both end as null and are handled together below.
    uint8_t* pData = nLength <= LARGEST ? data.Extend(nLength, true) : nullptr;
    if (!pData)
    {
        log.LogFormat(L"Failed to put an Image to the clipboard, length = %d, max allowed = %ld", nLength, LARGEST);
        return false;
    }
    head.m_nFileSize = uint32_t(nLength);
    memcpy(pData, &head, sizeof(head));
    for (int y = 0; y < head.m_nHeight; y++)
    {
        // The image's top row goes to the end of the data, as the positive height demands.
        uint8_t* pRow = pData + sizeof(head) + nStride * (head.m_nHeight - 1 - y);
        for (int x = 0; x < head.m_nWidth; x++)
        {
            const uint32_t nPixel = pImage->GetPixel(x, y);
            // The three low bytes in memory order; alpha is dropped. 0xFF112233 is stored as 33 22
            // 11.
            memcpy(pRow + 3 * x, &nPixel, 3);   // blue, green, red
        }
    }
    log.LogFormat(L"Sucessfully put an Image to the clipboard, length = %d, max allowed = %ld", nLength, LARGEST);
    return Offer(TYPE_IMAGE, pData, nLength);
}

bool CClipboardHelper::PasteLinuxImage(IKxImage* pImage)
{
    KxLogScope log(1, L"CClipboardHelper::PasteLinuxImage", true);
    KxBuffer data;
    Read(TYPE_IMAGE, data);
    log.LogFormat(L"Tried to get an Image from the clipboard, length = %d", data.GetSize());
    CBitmapHead head;
    if (!data.CopyTo(&head, sizeof(head)) || data.GetSize() <= int64_t(sizeof(head)))
        return false;
    constexpr int LARGEST_SIDE = 8192;
    const int nWidth = head.m_nWidth;
    // A negative height means that the top row comes first. The bound is tested before std::abs,
    // which is undefined for the smallest int; what lies below it becomes 0 and is refused.
    const int nHeight = head.m_nHeight >= -LARGEST_SIDE ? std::abs(head.m_nHeight) : 0;
    const int64_t nStride = GetStride(nWidth, head.m_nBits);
    // The rows must lie wholly within the data, since the loops below do not check. Create comes
    // last, so a refused file leaves the image as it was.
    if (nWidth < 1 || nWidth > LARGEST_SIDE || nHeight < 1 || nHeight > LARGEST_SIDE ||
        (head.m_nBits != 24 && head.m_nBits != 32) || head.m_nPixelOffset < sizeof(head) ||
        head.m_nPixelOffset + nStride * nHeight > data.GetSize() || !pImage->Create(nWidth, nHeight, {}, 0))
        return false;
    for (int y = 0; y < nHeight; y++)
    {
        // Of 10 rows stored bottom first, the top one is row 9 in the data.
        const int nRow = head.m_nHeight > 0 ? nHeight - 1 - y : y;
        const uint8_t* pPixel = data.GetData() + head.m_nPixelOffset + nStride * nRow;
        // Steps by 3 or 4 bytes. The fourth byte of a 32-bit pixel is ignored and each pixel
        // becomes opaque.
        for (int x = 0; x < nWidth; x++, pPixel += head.m_nBits / 8)
            pImage->SetPixel(x, y, 0xFF000000 | uint32_t(pPixel[2]) << 16 | uint32_t(pPixel[1]) << 8 | pPixel[0]);
    }
    return true;
}

bool CClipboardHelper::GetClipboardContainsImage()
{
    KxBuffer data;
    // Fetches the whole image just to answer, so asking can cost as much as the transfer for a
    // paste.
    return Read(TYPE_IMAGE, data);
}

// Mark-up is not offered: other programs get the plain text that callers copy with it.
bool CClipboardHelper::HTMLToClipboard(const KxString& /*fragment*/, bool bKeep)
{
    // Plain text must be copied after this call, not before it, or it is emptied here unless bKeep
    // is set.
    if (!bKeep)
        System_EmptyClipboard();
    return false;
}

bool CClipboardHelper::HTMLFromClipboard(KxString& text)
{
    text.Empty();
    return false;
}
