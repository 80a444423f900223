#pragma once

#include "KxCoreLib/text/KxString.h"

// Where the values of an options tree are kept, by number.
class IKxOptionsStore
{
public:
    virtual void Reserved0() {}
    virtual void Reserved1() {}
    virtual KxString GetString(int nId, int nSecond, const KxString& defaultText) = 0;
    virtual int GetInt(int nId, int nDefault) = 0;
    virtual void SetString(int nId, const KxString& text, int nThird, const KxString& fourth) = 0;
    virtual void SetInt(int nId, int nValue, int nThird) = 0;

protected:
    ~IKxOptionsStore() = default;
};
