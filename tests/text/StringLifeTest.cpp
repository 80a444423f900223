/*
 * Checks when string blocks are shared, copied, locked and freed. A KxString is a single pointer
 * to its characters, and GetBlock goes from there to the header with the reference count, the
 * capacity and the manager. GetBuffer opens a block for writing and ReleaseBuffer closes it and
 * settles the length, so the two come in pairs. OtherManager plays a second library that counts
 * its live blocks, and the last test writes through the interface that KxDllString puts around a
 * string.
 */
#include "KxCoreLib/text/KxDllString.h"
#include "tests/text/PrintKxString.h"

#include <algorithm>

static KxStringData* GetBlock(const KxString& text)
{
    return KxStringData::FromText(text);
}

TEST(StringLife, CopiesShareUntilOneWrites)
{
    KxString text(L"abcdef");
    const KxString copy(text);
    EXPECT_EQ(copy.GetText(), text.GetText());
    EXPECT_EQ(GetBlock(text)->GetReferenceCount(), 2);
    // The block is shared, so asking to write must first give text one of its own. That one holds
    // only 3 characters, which cuts the text to abc.
    text.GetBuffer(3);
    EXPECT_EQ(text.ReleaseBuffer(), 1);
    EXPECT_EQ(text, L"abc");
    EXPECT_EQ(copy, L"abcdef");

    text = copy;
    text.Empty();
    // Empty strings point to one common text and keep no block for themselves.
    EXPECT_EQ(text.GetText(), KxString().GetText());
    EXPECT_EQ(copy, L"abcdef");
    KxString moved(std::move(text = copy));
    EXPECT_EQ(moved, copy);
}

TEST(StringLife, BuffersStayPrivateWhileTheyAreWritten)
{
    KxString text(L"abc");
    wchar_t* pBuffer = text.GetBuffer(20);
    // A block open for writing cannot be shared, so the copy takes the characters of this moment
    // and the later writes do not show in it.
    const KxString copy(text);
    EXPECT_NE(copy.GetText(), pBuffer);
    // The sixth character is the closing zero, from which ReleaseBuffer without an argument finds
    // the length.
    std::copy_n(L"xyz12", 6, pBuffer);
    EXPECT_EQ(text.ReleaseBuffer(), 1);
    EXPECT_EQ(text, L"xyz12");
    EXPECT_EQ(copy, L"abc");

    text.GetBuffer();
    text = copy;   // stays a buffer, with a copy of its own
    EXPECT_EQ(GetBlock(text)->GetReferenceCount(), KxStringData::LOCKED);
    EXPECT_NE(text.GetText(), copy.GetText());
    text.ReleaseBuffer(INT32_MAX);   // never beyond the block
    EXPECT_LT(text.GetLength(), GetBlock(text)->m_nCapacity);
}

TEST(StringLife, GivesUnusedRoomBack)
{
    KxString text(L"abc");
    text.GetBuffer(5000);
    text.ReleaseBuffer();
    text.FreeExtra(1);
    // The capacity counts the closing zero: three letters and one more.
    EXPECT_EQ(GetBlock(text)->m_nCapacity, 4);
    text.Empty();
    text.FreeExtra(1);
    EXPECT_EQ(text.GetText(), KxString().GetText());
}

// The strings of another library: its blocks are made and freed by its own manager only.
class OtherManager final : public IKxStringManager
{
public:
    // One allocation holds the header and, right behind it, the characters with room for the
    // closing zero. The block starts with one reference and names this manager, through which it
    // has to be freed.
    KxStringData* Allocate(int nChars, bool /*bUseCache*/) override
    {
        m_nBlocks++;
        auto* pData = static_cast<KxStringData*>(malloc(sizeof(KxStringData) + size_t(nChars + 1) * sizeof(wchar_t)));
        *pData = KxStringData{this, nChars, nChars + 1, 1, 0};
        return pData;
    }
    void Free(KxStringData* pData) override
    {
        m_nBlocks--;
        free(pData);
    }
    wchar_t* CreateString(const wchar_t* pText, int nLength, int nCapacity, bool, bool, bool) override
    {
        KxStringData* pData = Allocate(std::max(nLength, nCapacity), false);
        pData->m_nLength = nLength;
        std::copy_n(pText, nLength, pData->GetText());
        pData->GetText()[nLength] = 0;
        return pData->GetText();
    }
    wchar_t* CreateFromNarrow(const char*) override { return AllocateEmpty(); }
    wchar_t* AllocateZeroed(int) override { return AllocateEmpty(); }
    wchar_t* AllocateEmpty() override { return CreateString(L"", 0, 0, true, true, false); }
    wchar_t* GetNilString() override { return AllocateEmpty(); }

    // Blocks made and not yet freed; 0 at the end means that none leaked and none was freed by
    // another manager.
    int m_nBlocks = 0;
};

TEST(StringLife, LeavesBlocksToTheirOwnManager)
{
    OtherManager manager;
    {
        // A string is one pointer to its text, whichever library made it.
        wchar_t* pText = manager.CreateString(L"theirs", 6, 6, false, true, false);
        KxString theirs;
        // Puts the foreign block into theirs, whose destructor now owns it; pText gets the empty
        // text in return.
        std::swap(reinterpret_cast<wchar_t*&>(theirs), pText);
        const KxString ours(theirs);
        EXPECT_EQ(ours, L"theirs");
        // A foreign block is copied and not shared, so ours does not depend on the other manager.
        EXPECT_NE(GetBlock(ours)->m_pManager, &manager);
        // Growing needs a new block, which must come from the same manager while the old one goes
        // back to it; the count therefore stays at 1.
        theirs += L" and more than fits into the block";
        theirs = ours;
        // Even a move only copies the characters, because taking over the block would bring one of
        // our manager into their string.
        theirs = KxString(L"moved");
        EXPECT_EQ(GetBlock(theirs)->m_pManager, &manager);
        EXPECT_EQ(manager.m_nBlocks, 1);
    }
    EXPECT_EQ(manager.m_nBlocks, 0);
}

TEST(StringLife, LetsAnotherLibraryWrite)
{
    KxString text(L"before");
    KxDllString wrapped(text);
    IKxDllString& dll = wrapped;
    EXPECT_STREQ(dll.GetText(), L"before");
    dll.SetText(L"after it", 5);
    EXPECT_EQ(text, L"after");
    // Eight characters, the closing zero included, since the -1 below has the length taken from
    // it.
    std::copy_n(L"written", 8, dll.GetBuffer(20, false));
    dll.ReleaseBuffer(-1);
    EXPECT_EQ(text, L"written");
    dll.SetText(nullptr, -1);
    EXPECT_TRUE(text.IsEmpty());
}
