#include "KxCoreLib/files/KxFilename.h"
#include "KxCoreLib/system/KxLog.h"
#include "KxCoreLib/system/KxReaderLibrary.h"
#include "KxCoreLib/system/KxTools.h"
#include "KxCoreLib/text/KxBuffer.h"
#include "interfaces/IKxFileTypeService.h"
#include "interfaces/IKxReader.h"

#include <memory>

static const wchar_t* const FILE_TYPE = L"FileType";
static const wchar_t* const POST_EXTENSION_DATA = L"PostExtensionData";
static const wchar_t* const PLAYBACK_INFO = L"PlaybackInfo";

static bool IsOneOf(const KxString& text, std::initializer_list<const wchar_t*> choices)
{
    for (const wchar_t* pChoice : choices)
        if (TextEqualsNoCase(text, pChoice))
            return true;
    return false;
}

void KxFilename::SetFileType(const KxString& type)
{
    m_properties.SetString(FILE_TYPE, type, true);
}

KxString KxFilename::GetExtension(bool bUseFileType) const
{
    const KxString type = bUseFileType ? GetProperty(FILE_TYPE) : KxString();
    return type.IsEmpty() ? SplitPath().m_extension : type;
}

KxString KxFilename::GetExtensionOf(const KxString& text)
{
    return KxFilename(text).GetExtension();
}

bool KxFilename::IsTVRecording() const
{
    return IsOneOf(GetExtension(), {L"xtv", L"xts", L"kxtv"});
}

bool KxFilename::IsLongURLWithoutMediaExtension() const
{
    return GetIsURL() && m_name.GetLength() > 250 &&
           !IsOneOf(GetExtension(), {L"m4a", L"mp4", L"ra", L"rm", L"ram", L"flv", L"mkv"});
}

KxString KxFilename::GetPostExtensionData() const
{
    return GetProperty(POST_EXTENSION_DATA);
}

void KxFilename::AppendPostExtensionData(KxString& text) const
{
    const KxString data = GetPostExtensionData();
    if (!data.IsEmpty())
        text += L";" + data;
}

bool KxFilename::GetPlaybackInfo(KxPropertyMap& info) const
{
    info.FromTokenList(GetProperty(PLAYBACK_INFO));
    return info.GetCount() > 0;
}

void KxFilename::SetPlaybackInfo(const KxPropertyMap& info)
{
    KxString text;
    info.ToTokenList(text, true);
    SetProperty(PLAYBACK_INFO, text);
}

bool KxFilename::IsIndexedHLS(bool bSkipPlaybackInfo) const
{
    KxPropertyMap info;
    if (!bSkipPlaybackInfo && GetPlaybackInfo(info) && info.GetString(L"IndexedHLS").ToBool())
        return true;
    return IsLocalFilename() && !GetIndexedHLSDescription(true).IsEmpty();
}

KxString KxFilename::GetIndexedHLSDescription(bool bOnlyWhenItExists) const
{
    const KxString description = m_name + L".xhli";
    return bOnlyWhenItExists && !FromPath(description).GetFileExists() ? KxString() : description;
}

KxString KxFilename::GetSidecarFilename() const
{
    return GetNameWithoutExtension() + L"_" + GetExtension() + L"_KxSidecar.xml";
}

bool KxFilename::ConvertM01PScheme()
{
    if (m_name.StartsWith(L"m01p://", true))
        m_name = L"http://" + m_name.MidToEnd(7);
    else if (m_name.StartsWith(L"m01ps://", true))
        m_name = L"https://" + m_name.MidToEnd(8);
    else
        return false;
    return true;
}

KxString KxFilename::GetReaderName() const
{
    KxString name = m_name;
    MakeInstallDriveRelative(name, true);
    const KxString channel = GetProperty(L"TVChannel");
    const KxString userAgent = GetProperty(L"UserAgent");
    if (channel.IsEmpty() && userAgent.IsEmpty())
    {
        AppendPostExtensionData(name);
        return name;
    }
    KxFilename withItems = FromPath(name);
    if (!channel.IsEmpty())
        withItems.SetProperty(L"TVChannel", channel);
    if (!userAgent.IsEmpty())
        withItems.SetProperty(L"UserAgent", userAgent);
    return withItems.GetXMLFN();
}

static void ParseQuery(KxPropertyMap& fields, const KxString& query, bool bDecode)
{
    KxStringArray pieces;
    pieces.Split(query, L"&");
    for (const KxString& piece : pieces)
    {
        if (piece.IsEmpty())
            continue;
        const int nEquals = piece.FindChar(L'=');
        KxString key = nEquals < 0 ? piece : piece.Left(nEquals);
        KxString value = nEquals < 0 ? KxString() : piece.MidToEnd(nEquals + 1);
        if (bDecode)
        {
            key.URLDecodePath();
            value.URLDecode();
        }
        fields.SetString(key, value);
    }
}

// The fields of a multipart form; its first line is the boundary.
static void ParseForm(KxPropertyMap& fields, const KxString& body)
{
    KxStringArray pieces;
    pieces.Split(body, body.LeftOfFirstOf(L"\r\n"));
    for (const KxString& piece : pieces)
    {
        KxString disposition = piece.GetBetween(L"Content-Disposition:", L";", true);
        disposition.Trim();
        int nStart = 0;
        int nEnd = 0;
        if (!TextEqualsNoCase(disposition, L"form-data") || !piece.FindBetween(nStart, nEnd, L"name=\"", L"\"", true))
            continue;
        KxString value = piece.MidToEnd(nEnd + 1);
        value.TrimChars(L"\r\n");
        fields.SetString(piece.Mid(nStart, nEnd - nStart), value);
    }
}

void KxFilename::ParseRequestFields(KxPropertyMap& fields, const KxString& url, const KxString& body, bool bDecode)
{
    fields.RemoveAll();
    const int nQuery = url.FindChar(L'?');
    if (nQuery >= 0)
        ParseQuery(fields, url.MidToEnd(nQuery + 1), bDecode);
    if (!body.IsEmpty())
        ParseForm(fields, body);
}

namespace
{

// What a server tells about a stream whose name does not show its type.
class CTypeProbe
{
public:
    explicit CTypeProbe(const KxFilename& name) : m_pReader(CreateInternetReader(name.GetXMLFN())) {}

    bool Open()
    {
        if (!m_pReader)
            return false;
        m_pReader->SetTimeout(5000);
        return m_pReader->Open();
    }

    KxString GetInfo(const wchar_t* pName) const
    {
        return m_pReader ? TakeDllText(m_pReader->GetInfo(pName)) : KxString();
    }

    KxString GetMimeType()
    {
        KxString type = GetInfo(L"ContentType");
        if (type.IsEmpty())
            type = ReadMimeTypeLine();
        LogFormat(1, L"KxFilename::SetFileTypeFromURLMimeType", L"Content-Type: %s", type);
        return type.IsEmpty() ? KxString(L"audio/mpeg") : type;
    }

    // Up to 64 KB of a body that may be a playlist; empty when it is longer.
    KxBuffer ReadPlaylist()
    {
        constexpr int MAX_PLAYLIST = 65536;
        KxBuffer body;
        if (GetInfo(L"ContentLength").ToInt64() < MAX_PLAYLIST)
            Read(body, MAX_PLAYLIST);
        return body;
    }

private:
    void Read(KxBuffer& buffer, int nBytes)
    {
        if (uint8_t* pData = buffer.Extend(nBytes, false, 0, false))
            buffer.Extend(m_pReader->Read(pData, nBytes));
    }

    // Some servers of streams send their header lines as part of the body.
    KxString ReadMimeTypeLine()
    {
        static constexpr char HEADER[] = "content-type:";
        KxBuffer start;
        Read(start, 512);
        const int64_t nHeader = start.FindText(HEADER, 0, false);
        if (nHeader < 0)
            return KxString();
        const int64_t nValue = nHeader + int64_t(sizeof(HEADER)) - 1;
        const int64_t nEnd = start.Find("\n", 1, nValue, 1);
        KxString type = start.ToString(nValue, (nEnd < 0 ? start.GetSize() : nEnd) - nValue, false);
        type.Trim();
        return type;
    }

    std::unique_ptr<IKxReader> m_pReader;
};

// The extension that belongs to a MIME type; empty when nobody knows.
KxString GetExtensionOfMimeType(const KxString& type)
{
    IKxFileTypeService* pService = KxTools::GetFileTypeService(true);
    return pService ? TakeDllText(pService->GetExtension(type)) : KxString();
}

// The address in a body that holds nothing but one link.
KxString GetSingleLink(const KxBuffer& body)
{
    KxString text = body.ToString(0, body.GetSize(), false);
    const bool bLink = text.StartsWith(L"http://", false) || text.StartsWith(L"mms://", false);
    if (!bLink || text.Find(L"://", 7) >= 0)
        return KxString();
    text = text.LeftOfFirstOf(L"\r\n");
    text.Trim();
    return text;
}

}   // namespace

bool KxFilename::SetFileTypeFromScheme()
{
    const wchar_t* pType = m_name.StartsWith(L"mms://", true)         ? L"asf"
                           : m_name.StartsWith(L"audiotest://", true) ? L"audiotest"
                           : IsRTMPURL()                              ? L"rtmp"
                                                                      : nullptr;
    if (pType)
        SetFileType(pType);
    return pType != nullptr;
}

bool KxFilename::SetFileTypeFromURLMimeType(bool bFollowPlaylists, bool bAskServer)
{
    constexpr int MAX_LINKS = 5;   // playlists may link to each other
    for (int nLink = 0; GetIsURL(); nLink++)
    {
        if (SetFileTypeFromScheme())
            return true;
        if (!bAskServer)
            return false;
        CTypeProbe probe(*this);
        if (!probe.Open())
        {
            KxFilename location(probe.GetInfo(L"Location"));
            if (!location.SetFileTypeFromScheme())
                return false;
            SetFileType(location.GetExtension());
            return true;
        }

        KxString extension = GetExtensionOfMimeType(probe.GetMimeType());
        if (IsOneOf(extension, {L"asf", L"wmv", L"wma", L"htm"}))
        {
            const KxBuffer body = probe.ReadPlaylist();
            const KxString link = bFollowPlaylists && nLink < MAX_LINKS ? GetSingleLink(body) : KxString();
            if (body.FindText("<asx", 0, false) >= 0)
                extension = L"asx";
            else if (!link.IsEmpty() && !TextEqualsNoCase(link, m_name))
            {
                SetFilename(link, false);
                continue;
            }
        }
        if (!extension.IsEmpty())
            SetFileType(extension);
        return true;
    }
    return false;
}
