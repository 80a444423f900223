/*
 * Runs string and array copies through several threads at once, to show that a change to one copy
 * stays out of the others. The first test lets four threads read one array that nobody changes
 * after setup; the second gives a copy to a thread while the creating thread edits and drops its
 * own.
 */
#include "KxCoreLib/text/KxStringArray.h"
#include "tests/text/PrintKxString.h"

#include <thread>
#include <vector>

// Texts shared by all threads are copied, edited and freed by each, small blocks and cached ones alike.
TEST(StringThreads, ShareTextsAndKeepTheirOwnChanges)
{
    KxStringArray shared;
    for (const int nLength : {0, 5, 300, 900, 2000})
        shared.Add(KxString(L"text") + KxString(nLength, 1, 10, 0));
    // The number is read back from index 4, so "text300" gets 300 dots in front.
    for (int n = 0; n < shared.GetCount(); n++)
        shared[n].PrependChars(L'.', shared[n].Mid(4, 4).ToInt());
    const KxStringArray expected(shared);

    std::vector<std::thread> threads;
    for (int nThread = 0; nThread < 4; nThread++)
        threads.emplace_back(
            [&shared, nThread]
            {
                KxStringArray own(shared);
                for (int nRound = 0; nRound < 500; nRound++)
                {
                    const KxString& source = shared[nRound % shared.GetCount()];
                    KxString copy(source);
                    copy += KxString(nThread, 3, 10, 0);
                    EXPECT_EQ(copy.Left(source.GetLength()), source);
                    EXPECT_EQ(copy.Right(3).ToInt(), nThread);
                    // Replace runs before the choice, so the stored copy already has its capital
                    // T.
                    own[(nRound + nThread) % own.GetCount()] = copy.Replace(L"t", L"T") ? copy : source;
                }
            });
    for (std::thread& thread : threads)
        thread.join();
    EXPECT_TRUE(shared == expected);
}

// The last owner frees the block, whichever thread that is.
TEST(StringThreads, HandTextsOver)
{
    for (int nRound = 0; nRound < 200; nRound++)
    {
        KxString text(L"handed over");
        text.PrependChars(L'-', nRound * 5);
        // The capture copies the text before "!" is added, so the reader counts 11 characters plus
        // the dashes.
        std::thread reader([copy = text, nRound] { EXPECT_EQ(copy.GetLength(), 11 + nRound * 5); });
        text.AppendChar(L'!');
        text = KxString();
        reader.join();
    }
}
