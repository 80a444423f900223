#pragma once

#include "KxCoreLib/formats/KxPropertyMap.h"

#include <cstdint>

// The name of anything that can be opened: a path, a file URL, an internet URL or a special name that is no file at
// all, with named items (properties) that travel with it. A value type; one thread uses an object at a time.
//
// Texts from users, hosts and settings go through the parsing constructors. Names that the file system delivered must
// not, since any character may stand in them: they are made with FromPath.
class KxFilename
{
public:
    KxFilename() = default;
    KxFilename(const wchar_t* pText) : m_name(pText) { ParseFilename(false); }
    KxFilename(const KxString& text) : m_name(text) { ParseFilename(false); }
    KxFilename(const KxFilename& src);
    KxFilename& operator=(const KxFilename& src);
    static KxFilename FromPath(const KxString& path);   // taken as it is
    // Taken as it is when something has that path, else parsed: a name may end like one with a track number.
    static KxFilename Find(const KxString& text);

    void SetFilename(const KxString& name, bool bClearProperties = true, bool bLowerCaseExtension = true);
    void SetLowerCaseExtension(bool bLowerCase) { m_bLowerCaseExtension = bLowerCase; }
    void EnsureTrailingSeparator() { m_name.EnsureTrailingChar(L'/'); }
    void Empty();
    void Clear(bool bClearName);
    bool IsEmpty() const { return m_name.IsEmpty(); }
    bool operator==(const KxFilename& other) const;
    const KxString& GetFilename() const { return m_name; }   // without properties

    // Properties; the keys that mean something are in KxFilenameType.cpp.
    bool HasProperties() const { return m_properties.GetCount() > 0; }
    const KxPropertyMap& GetProperties() const { return m_properties; }
    KxString GetProperty(const wchar_t* pKey, const wchar_t* pDefault = nullptr) const;
    int GetPropertyInt(const wchar_t* pKey, int nDefault) const;
    bool HasProperty(const wchar_t* pKey) const;
    void SetProperty(const wchar_t* pKey, const KxString& value);
    void SetPropertyInt(const wchar_t* pKey, int nValue);
    void RemoveProperty(const wchar_t* pKey);

    // What kind of name it is
    bool GetIsURL() const;
    bool GetIsFileRemote() const;
    static bool GetIsFileRemote(const KxString& text);
    bool IsRTMPURL() const;
    bool IsWebServiceURL() const;
    bool IsWebServiceConversionURL() const;
    static bool IsPathSeparator(const wchar_t* pText) { return pText && *pText == L'/'; }
    static bool IsSpecialName(const KxString& text);
    static bool IsLocalFilename(const wchar_t* pText, bool bAllowEmpty = false, bool bSkipAddressTest = false,
                                bool bAllowURLs = false, bool bAllowSpecialNames = false);
    bool IsLocalFilename(bool bAllowEmpty = false, bool bSkipAddressTest = false, bool bAllowURLs = false,
                         bool bAllowSpecialNames = false) const;
    bool Contains(const KxString& part, bool bResultWhenEmpty) const;   // '/' and '\' count as the same
    bool ContainsText(const KxString& text, bool bCaseSensitive) const;

    // Separator conventions of a text: 1 and 3 use '\', 2 and 4 '/', 5 is a file URL, 0 undetermined.
    static int GetNativeForm() { return 4; }
    static int DetectForm(const KxString& text);
    static void ConvertForm(KxString& text, unsigned nFrom, unsigned nTo);
    static bool StripFileURL(KxString& text);

    // The path for the operating system: file URLs decoded, "(Install Drive):" replaced by the program's drive.
    KxString GetLocalPath() const;
    static KxString GetRealPath(const KxString& path);                              // empty when it cannot be resolved
    bool GetFileExists(bool bUseService = true, bool bServiceMode = false) const;   // false for folders
    static bool ExpandInstallDrive(KxString& text);
    bool ExpandInstallDriveInName();
    static void MakeInstallDriveRelative(KxString& text, bool bCheckProcessRecord);

    // One text for name and properties: XML when there are properties, else the plain name.
    KxString GetXMLFN(bool bLongNamesAsLocalPaths = false) const;
    void ParseFilename(bool bClearProperties);

    // The parts of a name; any of them may be empty.
    struct CParts
    {
        KxString m_base;   // "http://", "/dev/sr0", "D:"; empty for ordinary paths
        KxString m_folder;
        KxString m_name;   // without the extension
        KxString m_extension;
        KxString m_query;
        KxString m_user;
        KxString m_password;
        KxString m_host;
        KxString m_path;   // a URL's folders after the host
        int m_nPort = 0;
        bool m_bURL = false;
    };
    CParts SplitPath() const;
    void GetBase(KxString& out) const { out = GetBase(); }
    KxString GetBase() const;
    static KxString GetBaseOf(const KxString& text);
    KxString GetScheme() const;
    unsigned GetProtocol(KxString& scheme) const;   // 4 https, 3 http, 1 ftp, else 0
    void GetFolder(KxString& out) const { out = GetFolder(); }
    KxString GetFolder() const;
    KxString GetParentFolder(bool bKeepSeparator = false) const;
    void GetPath(KxString& out) const { out += GetPath(); }
    KxString GetPath() const;   // base and folder
    static KxString GetPathOf(const KxString& text);
    KxString GetNameWithoutExtension() const;   // with its folder
    static KxString GetNameWithoutExtension(const KxString& text);
    KxString GetName(bool bWithPostExtensionData = false) const;   // with the extension, without the folder
    static KxString GetNameOf(const KxString& text);
    KxString GetTitle() const;
    static KxString GetTitleOf(const KxString& text);
    KxString GetFolderAndName() const;
    KxString GetHost() const;
    uint16_t GetPort(bool bUseDefault) const;
    KxString GetHostAndPort(bool bUseDefault) const;
    bool GetUserAndPassword(KxString& user, KxString& password) const;
    KxString GetURLPathAndName(bool bWithQuery) const;
    KxString GetURLFolder() const;
    KxString GetQuery(bool bWithQuestionMark) const;
    void SetFromParts(const KxString& base, const KxString& folder, const KxString& name, const KxString& extension,
                      const KxString& query);
    void SetScheme(const KxString& scheme);
    void SetPort(uint16_t nPort);
    void SetURLPath(const KxString& path);

    // File types and what else the properties tell (KxFilenameType.cpp)
    void SetFileType(const KxString& type);
    KxString GetExtension(bool bUseFileType = true) const;
    static KxString GetExtensionOf(const KxString& text);
    bool SetFileTypeFromURLMimeType(bool bFollowPlaylists, bool bAskServer);
    bool IsTVRecording() const;
    bool IsLongURLWithoutMediaExtension() const;
    KxString GetPostExtensionData() const;
    void AppendPostExtensionData(KxString& text) const;
    bool GetPlaybackInfo(KxPropertyMap& info) const;
    void SetPlaybackInfo(const KxPropertyMap& info);
    bool IsIndexedHLS(bool bSkipPlaybackInfo) const;
    KxString GetIndexedHLSDescription(bool bOnlyWhenItExists) const;
    KxString GetSidecarFilename() const;
    bool ConvertM01PScheme();
    KxString GetReaderName() const;
    static void ParseRequestFields(KxPropertyMap& fields, const KxString& url, const KxString& body, bool bDecode);

    // Composition (KxFilenameCompose.cpp)
    void AppendQueryParameter(const KxString& parameter);
    static KxString CombinePath(const KxString& relative, const KxString& base);
    static bool ResolveURL(KxString& reference, KxString& base);
    static bool SplitURL(const KxString& url, KxString& prefix, KxString& path, KxString& query);
    void EncodeQuery();
    void DecodeQuery();
    bool IsValidURL() const;
    static bool IsValidURLText(KxString& text);   // consumes the text
    bool MakeRelative(const KxString& base, bool bLeadingDot, bool bAllowUnrelated);
    static bool MakeAbsolute(KxString& relative, const KxString& base);
    bool LimitLength(bool bMakeUnique, int nReserved, int nMinExtension, int nMinFolder, unsigned nMargin);
    static void DeleteFilesInDirectory(const KxString& folder, const KxStringArray& extensions);

    // Size and free names (KxFilenameSize.cpp)
    int64_t GetFileSize(bool bAllowURLs) const;   // -1 when it cannot be told
    bool MakeUnique();
    bool MakeFolderUnique();

    // The bodies of the string's members of the same names
    static void EnsureTrailingChar(KxString& text, wchar_t ch, bool bKeepDouble);
    static void AppendPath(KxString& text, const KxString& part);
    static void IncrementFileTitleNumber(KxString& name, bool bRestartAboveOne);

private:
    bool SetFileTypeFromScheme();
    void ParseXMLFN();
    void SplitPostExtensionData();
    static void SplitURLName(const KxString& url, CParts& parts);
    static void SplitLocalName(const KxString& path, CParts& parts);

    KxString m_name;
    KxPropertyMap m_properties;
    bool m_bLowerCaseExtension = true;   // the split of a local name answers the extension in lower case
};
