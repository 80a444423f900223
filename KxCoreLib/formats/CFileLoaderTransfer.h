#pragma once

#include "KxCoreLib/files/KxStagedFile.h"
#include "KxCoreLib/formats/CFileLoader.h"

#include <memory>

// One transfer of a loader: from its reader into a buffer or a target.
class CFileLoader::CTransfer
{
public:
    CTransfer(CFileLoader& loader, const KxFilename& name, KxBuffer* pBuffer, CTarget& target, bool bCreate,
              IKxWaitMessage* pMessage);
    bool Run();

private:
    bool OpenSource();
    bool OpenReader();
    void SendRequest();
    KxString TakeInfo(const wchar_t* pName);
    KxDate GetLastModified() const;
    void KeepVersion();
    bool IsRestOfTarget() const;
    bool IsEndOfTarget() const;
    bool IsTargetOutdated() const;
    bool IsStoredCopyCurrent();
    bool PrepareTarget();
    bool PrepareDecoding();
    bool SkipToStart();
    bool SetLimit();
    bool ReadAll();
    int GetChunkSize() const;
    int ReadToBuffer(int nBytes);
    int ReadToTarget(int nBytes);
    bool IsAtEnd();
    bool CheckContent(bool bComplete);
    bool HasMarker() const;
    void UpdateMessage();
    void ReportProgress();
    bool DecodeContent();

    CFileLoader& m_loader;
    const KxFilename& m_name;
    KxBuffer* m_pBuffer;
    CTarget& m_target;
    const bool m_bCreate;
    IKxWaitMessage* m_pMessage;
    const bool m_bURL;
    IKxReader* m_pReader = nullptr;   // the loader's; other threads may close it, only this one ends it
    bool m_bCompressed = false;
    std::unique_ptr<KxStagedFile> m_pPacked;   // the compressed bytes of a target, as long as this transfer lives
    int64_t m_nResumeAt = 0;                   // bytes of the resource that the target holds already
    bool m_bTargetWhole = false;               // nothing is missing of them
    bool m_bStartsOver = false;                // they are of no use
    int64_t m_nLength = -1;                    // -1: not told
    int64_t m_nLimit = 0;
    int64_t m_nReceived = 0;
    bool m_bContentChecked = false;
    KxBuffer m_scratch;
    float m_fReported = 0;
    int64_t m_nReportedNs = 0;   // 0: not yet
};
