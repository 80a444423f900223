#pragma once

#include <cstdint>

// A source or target of bytes made by the reader library: a file, an internet resource, memory or another reader.
// The caller owns it and deletes it. One thread uses it at a time; only Close and Abort may come from another one.
// Texts handed out belong to the caller, who frees them with the tools library's allocator.
class IKxReader
{
public:
    virtual ~IKxReader() = default;   // closes

    // Opens for writing; a file is created, or cut to length 0.
    virtual bool Create() = 0;

    // Never creates. A file starts at position 0 and takes Write too where that is permitted. An internet resource is
    // requested with the items, body and time-out set before, and GetInfo answers even when this fails.
    virtual bool Open() = 0;

    // Ends a Read or Open that is running in another thread.
    virtual void Close() = 0;
    virtual void Reserved5() = 0;

    // Bytes read: fewer than asked for only at the end, after an error or when closed. Where nothing is left, 0 is the
    // end and a negative answer a transfer that broke off. Bytes come as they were sent.
    virtual int Read(void* pData, int nBytes) = 0;
    virtual int Write(const void* pData, int nBytes) = 0;

    // A file's length of this moment. For an internet resource the bytes from the start position on, negative when
    // the server did not tell.
    virtual int64_t GetLength() = 0;
    virtual void Reserved9() = 0;
    virtual int64_t GetPosition() = 0;

    // Origin: 0 start, 1 current position, 2 end. Returns the new position, or -1 and stays where it is.
    virtual int64_t Seek(int64_t nOffset, int nOrigin) = 0;

    // Cuts at the current position.
    virtual bool Truncate() = 0;
    virtual void Reserved13() = 0;
    virtual void Reserved14() = 0;
    virtual void Reserved15() = 0;
    virtual bool IsOpen() = 0;

    // "Location" (the final address), "AllHeaders" (a line feed after each line), "StatusCode", "ContentEncoding",
    // "ContentType", "ContentLength". Null when unknown.
    virtual wchar_t* GetInfo(const wchar_t* pName) = 0;

    // For connecting and for each wait for data; 0 waits as long as it takes.
    virtual void SetTimeout(int nMilliseconds) = 0;

    // The request body, borrowed until the transfer ends.
    virtual void SetPostData(const void* pData, int64_t nBytes) = 0;

    // Replaces all items: names and values in turn, joined by "|". Known are "HTTPREQUEST_TYPE" ("POST", "PUT",
    // "HEAD"), "INFO_HEADERS" (more header lines), "RANGE_START" (offset of the first byte; a server that
    // sends everything instead answers 200, not 206), "USE_CACHE" and "SUCCEED_ON_ERROR" ("1": a status from 400 on
    // opens too).
    virtual void SetRequestItems(const wchar_t* pItems) = 0;
    virtual void SetRequestItem(const wchar_t* pName, const wchar_t* pValue) = 0;

    // Ends what is running without waiting for it, and for good: an aborted reader delivers nothing more and does not
    // open again. False: not supported, the caller calls Close.
    virtual bool Abort() = 0;

    // The socket reader's answer: the machine's hardware addresses, "aa-bb-cc-dd-ee-ff", joined by "|".
    virtual wchar_t* GetAddressList() = 0;
};
