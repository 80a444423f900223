#pragma once

class KxMenuInfoEx;
class KxMenuItem;

// What the owner of a menu hears while it is open.
class IKxMenuCallback
{
public:
    // A level is about to be shown for the first time and may be filled now. The answer is not used.
    virtual bool OnMenuOpening(KxMenuInfoEx& info) = 0;
    virtual bool OnKeepOpenItem(KxMenuItem* pItem) = 0;   // an item with KXMI_KEEP_OPEN was chosen

protected:
    ~IKxMenuCallback() = default;
};
