#pragma once

#include "KxCoreLib/formats/CFileLoader.h"
#include "KxCoreLib/system/KxThread.h"

class CFileLoaderThread;

class ILoaderThreadCallback
{
public:
    virtual void OnLoaderThreadDone(CFileLoaderThread* pThread) = 0;   // on the main thread

protected:
    ~ILoaderThreadCallback() = default;
};

// A thread with a loader whose work ends with the request to stop.
class CFileLoaderThreadBase : public KxThread
{
public:
    explicit CFileLoaderThreadBase(bool bStart) : KxThread(bStart) { m_loader.SetCancelFlag(&m_cancelFlag); }
    ~CFileLoaderThreadBase() override { End(); }

    bool SetStopRequested(bool bStop) override
    {
        m_loader.SetCancel(bStop);
        return KxThread::SetStopRequested(bStop);
    }

protected:
    // For destructors: the body uses the members, so whatever limit the owner has set does not count. The cancelled
    // loader ends at once.
    void End()
    {
        SetStopTimeout(-1);
        Stop(-1);
    }

    CFileLoader::CCancelFlag m_cancelFlag;   // shared, so that a request made before the load starts counts too
    CFileLoader m_loader;
};

// Downloads one resource into a temporary file and tells its owner on the main thread. A stopped one tells nothing.
class CFileLoaderThread : public CFileLoaderThreadBase
{
public:
    CFileLoaderThread(const KxFilename& source, ILoaderThreadCallback* pCallback, bool bStart);
    ~CFileLoaderThread() override { End(); }

    const KxFilename& GetSource() const { return m_source; }
    const KxFilename& GetDownloadedFile() const { return m_result; }   // once done; empty after a failure

protected:
    bool Run() override;
    int OnMessage(uint32_t nMessage, int64_t nParameter) override;

private:
    static constexpr uint32_t MESSAGE_DONE = 1;

    KxFilename m_source;
    KxFilename m_result;
    ILoaderThreadCallback* m_pCallback;
};
