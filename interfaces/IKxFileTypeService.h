#pragma once

// MIME types and the extensions of files. Returned texts come from the shared allocator, belong to the caller and are
// empty when there is no answer.
class IKxFileTypeService
{
public:
    virtual void Reserved0() {}
    virtual void Reserved1() {}
    virtual void Reserved2() {}
    virtual void Reserved3() {}
    virtual void Reserved4() {}
    virtual void Reserved5() {}
    virtual void Reserved6() {}
    virtual void Reserved7() {}
    virtual void Reserved8() {}
    virtual void Reserved9() {}
    virtual void Reserved10() {}
    virtual void Reserved11() {}
    virtual void Reserved12() {}
    virtual wchar_t* GetExtension(const wchar_t* pMimeType) = 0;   // without the dot
    virtual wchar_t* GetMimeType(const wchar_t* pExtension, int nSecond, int nThird) = 0;

protected:
    ~IKxFileTypeService() = default;
};
