#pragma once

// Lets another library read and rewrite a caller's string for the length of one call.
class IKxDllString
{
public:
    virtual const wchar_t* GetText() = 0;
    virtual void SetText(const wchar_t* pText, int nLength) = 0;   // a negative length: up to the terminator
    virtual void Empty() = 0;
    virtual wchar_t* GetBuffer(int nMinChars, bool bKeepText) = 0;
    virtual int ReleaseBuffer(int nNewLength) = 0;

protected:
    ~IKxDllString() = default;
};
