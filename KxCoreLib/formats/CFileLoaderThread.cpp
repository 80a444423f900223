#include "KxCoreLib/formats/CFileLoaderThread.h"

CFileLoaderThread::CFileLoaderThread(const KxFilename& source, ILoaderThreadCallback* pCallback, bool bStart)
    : CFileLoaderThreadBase(false), m_source(source), m_pCallback(pCallback)
{
    if (bStart)
        Start(-2);
}

bool CFileLoaderThread::Run()
{
    m_result = m_loader.DownloadToTemporaryFile(m_source, L"dat");
    PostMainThreadMessage(MESSAGE_DONE, 0);
    return true;
}

int CFileLoaderThread::OnMessage(uint32_t nMessage, int64_t /*nParameter*/)
{
    if (nMessage == MESSAGE_DONE && m_pCallback && !IsStopRequested())
        m_pCallback->OnLoaderThreadDone(this);
    return 1;
}
