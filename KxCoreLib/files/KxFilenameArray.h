#pragma once

#include "KxCoreLib/text/KxStringArray.h"

struct KxFolderChain;

// Takes the text of a step while files are gathered.
class IKxGatherProgress
{
public:
    virtual void Reserved0() {}
    virtual void Reserved1() {}
    virtual void SetText(const KxString& text) = 0;

protected:
    ~IKxGatherProgress() = default;
};

// A list of file names; each may carry properties in its text.
class KxFilenameArray : public KxStringArray
{
public:
    // The list as one text: names separated by '|', or in double quotes with a blank between them.
    int SetFromText(const wchar_t* pText);
    KxString GetText() const { return JoinWithChar(L'|', false); }

    // Appends every file of a selection of files and folders. pFolders and pRelatives, which may be null, receive the
    // sub-folders and, for each file, its folder, both relative to the selected folder's parent.
    bool GatherFiles(const KxStringArray& selection, IKxGatherProgress* pProgress, KxStringArray* pFolders,
                     KxStringArray* pRelatives);
    void GatherFolder(const KxString& folder, KxString& relative, IKxGatherProgress* pProgress, KxStringArray* pFolders,
                      KxStringArray* pRelatives);
    bool RemoveMissingFiles();

private:
    struct CGathering;
    void GatherFolder(const CGathering& gathering, KxString folder, const KxString& relative,
                      const KxFolderChain* pParent);
};
