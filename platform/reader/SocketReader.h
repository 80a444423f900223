#pragma once

#include "platform/reader/BasicReader.h"

// Tells the hardware addresses of this machine's network interfaces. It opens no connection.
class SocketReader final : public BasicReader
{
public:
    bool Open() override { return false; }
    void Close() override {}
    int Read(void*, int) override { return 0; }
    int64_t GetLength() override { return -1; }
    int64_t GetPosition() override { return 0; }
    int64_t Seek(int64_t, int) override { return -1; }
    bool IsOpen() override { return false; }
    wchar_t* GetAddressList() override;
};
